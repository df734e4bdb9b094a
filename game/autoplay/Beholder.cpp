/*
 * Runs the step "faces" as a machine of three states that Play moves on a little at each call.
 * Calls sets up a new monster of the kind at the front of kinds, Waits lets it settle and asks
 * CanBe whether it has the moment, and Plays looks at the picture until the moment is over. Then
 * the monster is destroyed, and after the last moment its kind is dropped. Faults gather in a map,
 * which Tell throws as one error once no kind is left and FallsAtWall is done.
 */
#include "game/autoplay/Beholder.h"

#include <cmath>
#include <cstdio>
#include <set>
#include <sstream>

#include "engine/asset/Assets.h"
#include "engine/loop/ScriptedRun.h"
#include "engine/loop/Stage.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/flow/BattleController.h"
#include "game/monsters/skills/MonsterSkill.h"
#include "game/player/Player.h"

namespace Autoplay {

// Scenes are told apart by address, so a row has to point at the member of PlayerScene itself.
// "executed" is looked at from 0.66 to 0.9 s of its scene. Each from is above 0, and Play relies
// on that while no scene runs.
const std::vector<Beholder::Moment> Beholder::moments{
    {"its guard broken", nullptr, false, 0.6, 3.4},
    {"its guard broken right before him", nullptr, false, 0.6, 3.4, 0.65f},
    {"executed", &PlayerScene::Excute, true, 0.66, 0.9},
    {"executed, and it lives", &PlayerScene::Excute, false, 0.62, 0.82},
    {"struck from behind", &PlayerScene::Ass, true, 0.66, 0.9},
    {"struck from behind, and it lives", &PlayerScene::Ass, false, 0.4, 0.7},
    {"killing", &PlayerScene::Death, true, 0.8, 1.4},
};

constexpr const char* place = "0 -9.3 0";  // where he stands in these scenes
constexpr float mostCovered = 0.3f;        // of the picture's middle

// What the world's camera shows, in halves of the picture from its middle.
struct Eyes {
    // up is half the picture's height at depth 1 and right half its width: a fieldOfView of 90 and
    // an aspect of 2 give 1 and 2. right is computed from up, so up has to stay declared before
    // it.
    explicit Eyes(const Camera& camera)
        : place(camera.transform().position()),
          turn(camera.transform().rotation()),
          up(std::tan(camera.fieldOfView * toRadians / 2)),
          right(up * camera.aspect()) {}
    Vector3 Toward(float x, float y) const { return turn * Vector3{x * right, y * up, 1}.Normalized(); }
    bool Sees(const Vector3& point) const { return (turn.Inverse() * (point - place)).z > 0; }
    // Undoes Toward: with up 1 and right 2, a way seen as (1, 0, 2) lies at 0.25 0, and 1 is the
    // picture's edge.
    Vector2 Place(const Vector3& way) const {
        Vector3 seen = turn.Inverse() * way;
        float depth = std::max(seen.z, 1e-3f);  // what is behind them lies far outside
        return {seen.x / depth / right, seen.y / depth / up};
    }

    const Vector3 place;
    const Quaternion turn;
    const float up, right;
};

// In its hand, and not the hand itself.
static bool IsHeld(const MeshRenderer& thing) {
    auto* above = thing.sceneObject().parent();
    while (above && above->name != "Hand") above = above->parent();
    return above;
}

// The share of the picture's middle that is hidden by what is close, or by what it holds.
static float Covered(const Sight& sight, const Eyes& eyes) {
    constexpr float close = 0.45f, middle = 0.6f;
    int all = 0, hidden = 0;
    // Goes from -0.6 to 0.6 in steps of 0.12, about 11 by 11 looks. all is counted along, because
    // rounding decides whether the last row and column are still in.
    for (float x = -middle; x <= middle; x += middle / 5)
        for (float y = -middle; y <= middle; y += middle / 5, all++) {
            auto hit = sight.Look({eyes.place, eyes.Toward(x, y)});
            hidden += hit.what && (hit.distance < close || IsHeld(*hit.what));
        }
    return float(hidden) / float(all);
}

void Beholder::AddStep() {
    State::AddStep("faces", [](auto& kinds) {
        // The constructor is private, so make_shared can't reach it. The returned function shares
        // self and so keeps its state between calls.
        auto self = std::shared_ptr<Beholder>(new Beholder(kinds));
        return [self] { return self->Play(); };
    });
}

Beholder::Beholder(const std::string& words) {
    std::istringstream named(words);
    kinds.assign(std::istream_iterator<std::string>(named), {});
    if (!kinds.empty()) return;
    std::set<std::string> all;
    for (auto& address : Assets::List("Monster/")) {
        auto from = address.find('/') + 1, to = address.find('/', from);
        // For "Monster/LiuSon/LiuSon.prefab" from is 8 and to is 14, and "/LiuSon.prefab" has to
        // equal "/LiuSon" with ".prefab" added. Other files of the folder drop out.
        if (to != address.npos && address.substr(to) == address.substr(from - 1, to - from + 1) + ".prefab")
            all.insert(address.substr(from, to - from));
    }
    kinds.assign(all.begin(), all.end());
}

bool Beholder::Play() {
    now += Time::deltaTime();
    auto monster = creator ? creator->monster.As<AttackMonster>() : nullptr;
    auto& moment = moments[next];
    if (act == Act::Calls) {
        if (kinds.empty()) return FallsAtWall() && Tell();
        Call();
        act = Act::Waits;
    } else if (act == Act::Waits) {
        if (!monster || !monster->isAlive() || now < since + 1) return false;
        // A moment that the kind can't have goes straight to the clean-up below, in the same call
        // and with nothing blamed.
        act = CanBe(moment) ? Act::Plays : Act::Calls;
        if (act == Act::Plays) Begin(moment);
    } else {
        auto& scene = TimelineController::current;
        // A broken guard is timed from the blow, a scene by its own clock. While no scene plays
        // the time is 0, which is before every from.
        double time = !moment.scene ? now - since : scene && scene->isPlaying() ? scene->playable->time() : 0;
        bool counts = time >= moment.from && time <= moment.to;
        if (counts && now >= lookAgain) Look(moment);
        if (moment.scene ? Player::player->inTimeline : time < moment.to) return false;
        if (moment.scene) LookAtGround(moment);
        bool falls = moment.scene == &PlayerScene::Death;  // who has no scene for it lets him fall
        if (!isSeen && !falls) Blame(Name(moment), "there is nothing to see");
        act = Act::Calls;
    }
    if (act != Act::Calls) return false;
    // The next moment needs a new monster, as this one may be dead or its guard broken. Name reads
    // kinds.front() and LookAtGround the creator, so both have to be called before this.
    World::Destroy(creator->sceneObject());
    Player::player->RemoveStation(PlayerStation::Death);
    if (++next == moments.size()) next = 0, kinds.pop_front();
    return false;
}

// The last thing that he does here: before a wall there is no room for his head.
bool Beholder::FallsAtWall() {
    constexpr double lies = 1.9;  // seconds later
    // While he lives, each call places and hurts him again and resets since, so the 1.9 s run from
    // the last call that found him alive.
    if (Player::player->IsAlive()) {
        State::Do("StandAt", "0 -12.43 180");
        State::Do("HurtPlayer", "99999");
        since = now;
    }
    if (now < since + lies) return false;
    Eyes eyes(*Player::player->evCamera);
    float covered = Covered(Sight(eyes.place, Player::player->sceneObject(), 5), eyes);
    if (covered > mostCovered) Blame("who dies at a wall", "the wall is all that he sees");
    if (Stage::hasWindow()) ScriptedRun::SavePicture("dying at a wall");
    return true;
}

bool Beholder::Tell() const {
    std::string all;
    for (auto& [where, what] : faults) all += "\n    " + where + ": " + what;
    if (!all.empty()) throw std::logic_error("not every face is seen:" + all);
    return true;
}

void Beholder::Call() {
    State::Do("StandAt", place);
    State::Do("Rest", "");
    State::Do("Monster", kinds.front() + " 0 -7.4 Idle");
    // Takes the newest entry for the monster just asked for, so nothing else may be created in
    // between.
    creator = MonsterCreator::creatList.back();
    since = now;
    isSeen = false;
}

bool Beholder::CanBe(const Moment& moment) const {
    auto& monster = *creator->monster.As<AttackMonster>();
    if (moment.scene == &PlayerScene::Death) {
        auto& skills = monster.skillCtrl()->allSkill();
        return std::any_of(skills.begin(), skills.end(), [](auto& one) {
            auto skill = one.template As<MonsterSkillBase>();
            return skill && skill->dbData && skill->dbData->excuteAnim == 1;
        });
    }
    bool isOpen = moment.scene == &PlayerScene::Ass ? monster._canAss : monster._canExc;
    // A monster whose assKill isn't 0 skips the scenes that it would survive: it gets "executed"
    // but not "executed, and it lives". A broken guard needs _canExc alone.
    return isOpen && (moment.kills || !moment.scene || monster.data().assKill == 0);
}

void Beholder::Begin(const Moment& moment) {
    auto& monster = creator->monster;
    since = now;
    if (!moment.scene) {
        monster->transform().eulerAngles({0, 180, 0});  // face to face, as scenes do by themselves
        // The monster looks along -z now, so he is put on that side of it: with the monster at z
        // -7.4 and a distance of 0.65 he stands at -8.05.
        if (moment.distance > 0)
            Player::player->transform().position(monster->transform().position() -
                                                 Vector3{0, 0, moment.distance});
        return State::Do("HurtMonster", std::to_string(creator->id) + " 1 Body Guard");
    }
    auto scene = PlayerScene::Take(*Player::player, *moment.scene, monster);
    if (!scene) throw std::runtime_error("another scene has the player");
    scene->Ask([&](auto& timelines, auto& answer) {
        if (moment.scene == &PlayerScene::Death)
            timelines.GetDeathTimeline(*monster, "", answer);
        else if (moment.scene == &PlayerScene::Ass)
            timelines.GetAssTimeline(*monster, moment.kills, answer);
        else
            timelines.GetExcuteTimeline(*monster, moment.kills, answer);
    });
}

void Beholder::Look(const Moment& moment) {
    lookAgain = now + 0.08;
    Blame(Name(moment), Fault(moment));
    if (Stage::hasWindow() && !isSeen) ScriptedRun::SavePicture(Name(moment));
    isSeen = true;
}

void Beholder::Blame(const std::string& where, const std::string& fault) {
    // try_emplace keeps the first fault under a name, so a moment of 2.8 s, looked at about 35
    // times, prints one line at most.
    if (!fault.empty() && faults.try_emplace(where, fault).second)
        std::printf("%s: %s\n", where.c_str(), fault.c_str());
}

// Whoever was lifted or leapt up is down again.
void Beholder::LookAtGround(const Moment& moment) {
    for (auto* one : {&Player::player->transform(), &creator->monster->transform()})
        if (std::abs(one->position().y) > 0.1f)
            Blame(Name(moment), one->sceneObject().name + " isn't left on the ground");
}

// Returns the first fault it finds, or "" for none. text is written ahead of each test and
// returned if that test fails, so the order of the tests decides which fault is told.
std::string Beholder::Fault(const Moment& moment) const {
    constexpr float edge = 0.7f, edgeBehind = 0.9f;  // of the picture's halves
    constexpr float mostTurned = 60;                 // degrees
    constexpr float half = 0.07f;                    // metres of a face
    constexpr int least = 6;                         // of the nine points looked for in it
    Eyes eyes(*Player::player->evCamera);
    Sight sight(eyes.place, Player::player->sceneObject(), 5);
    char text[120];
    float covered = Covered(sight, eyes);
    snprintf(text, sizeof text, "%.0f %% of the picture's middle is covered", covered * 100);
    if (covered > mostCovered) return text;
    if (!moment.scene) {
        auto& monster = *creator->monster;
        bool isOffered = monster.canExc() && eyes.Sees(monster.excPoint()->position());
        return isOffered ? "" : "no blow is offered";
    }

    // The face is what one meets who comes at the head from before it.
    bool isBehind = moment.scene == &PlayerScene::Ass;
    auto zone = creator->monster.As<AttackMonster>()->FindPart(MonsterPartType::Head);
    auto& head = *zone->sceneObject().parent();
    Vector3 ahead = head.transform().forward(), face = zone->transform().position();
    // Looks back at the head from 1 before the zone's middle: a hit at 0.85 puts the face 0.15
    // ahead of that middle. From behind, the middle itself is used.
    if (!isBehind) face += ahead * (1 - sight.Look({face + ahead, -ahead}, &head).distance);
    Vector3 way = face - eyes.place;
    Vector2 at = eyes.Place(way);
    float turned = Vector3::Angle(ahead, -way);
    snprintf(text, sizeof text, "its head is at %.2f %.2f of the picture's halves", at.x, at.y);
    // Negated, so that a NaN in at.x counts as outside too.
    if (!(std::max(std::abs(at.x), std::abs(at.y)) < (isBehind ? edgeBehind : edge))) return text;
    if (isBehind) return "";
    snprintf(text, sizeof text, "its face looks %.0f degrees aside", turned);
    if (turned > mostTurned) return text;
    int free = 0;
    // The nine points are shifted along the head's own axes, so they turn with it. One counts if
    // the look meets the head's own object, and up to three may fail.
    for (float aside : {-half, 0.0f, half})
        for (float above : {-half, 0.0f, half}) {
            Vector3 to = way + head.transform().right() * aside + head.transform().up() * above;
            auto hit = sight.Look({eyes.place, to.Normalized()});
            free += hit.what && &hit.what->sceneObject() == &head;
        }
    return free < least ? "something lies across its face" : "";
}

}  // namespace Autoplay
