#include "game/autoplay/Wanderer.h"

#include <cstdlib>
#include <sstream>

#include "engine/time/Time.h"
#include "framework/ui/CommonPopup.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCreator.h"
#include "game/player/Player.h"
#include "game/progression/BagManager.h"
#include "game/props/doors/Doors.h"
#include "game/props/finds/InteractiveToBag.h"
#include "game/props/games/Cups.h"
#include "game/props/games/Turntable.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/things/Lantern.h"
#include "game/props/things/WayProp.h"

namespace Autoplay {

constexpr int killed = 137;          // the game's answer to tests/attack/levels.sh
constexpr double longestStay = 900;  // and after which nothing helps
constexpr int mostTriesAtThread = 30;

void Wanderer::AddStep() {
    State::AddStep("wander", [](auto& words) {
        auto self = std::make_shared<Wanderer>();
        self->strays = std::stof(words);
        self->tellsAll = true;
        return Listening(self, self->Play());
    });
}

ScriptedPlayer::Step Wanderer::Play() {
    State::Do("UseKeys", "");
    return [this] {
        Count();
        Check();
        auto& level = BattleController::ctrlProcedure();
        if (level && level->isResult) {
            LetGo();
            return true;
        }
        if (level) CheckStretch();
        LeaveScreens();
        MeetMonsters();
        bool isHeldBack = IsHeldBack();
        try {
            if (deed && now < deedEnd && !isHeldBack && !deed()) return false;
            bool isStuck = deed && now >= deedEnd && !breaksOff;
            LetGo();
            deed = nullptr;
            if (isStuck && Chance(0.5f))
                deed = Stumble(2);
            else
                Choose();
        } catch (const std::runtime_error& why) {  // there is no way to it, or not from here
            Note(why.what());
            deed = Stumble(2);
        }
        return false;
    };
}

// Whom he leads walks slowly, and stands still where something has to be done first.
bool Wanderer::IsHeldBack() {
    constexpr double longestRest = 8;
    auto& player = Player::player;
    bool leads = player && player->moveMul < 1;
    if (leads) deedEnd += 0.7 * Time::deltaTime();
    Vector3 at = player ? player->transform().position() : Vector3();
    bool isHeldBack = leads && now > heldSince + longestRest;
    if (!leads || isHeldBack || (at - heldAt).Length() > 0.4f) heldAt = at, heldSince = now;
    return isHeldBack;
}

// What his fingers opened while he stumbled.
void Wanderer::LeaveScreens() {
    if (BattleController::pauseList().empty()) return;
    bool isDying = Player::player && Player::player->inTimeline && !Player::player->IsAlive();
    if (isDying && IsTime("dying", 1)) Tap("Escape");
    if (CommonPopup::isPopup) return;
    if (Screen() == "BattleSettingUI" && IsTime("settings", 1)) Tap("Escape");
    if (Screen() == BattleController::screen() && IsTime("selector", 1)) Tap("Escape");
}

void Wanderer::CheckStretch() {
    auto node = BattleController::currNode();
    if (node && node != stretch) {
        stretch = node;
        since = now;
        tried.clear();
        isMerciful = Chance(0.3f);
        Note("enters " + node->name);
        if (isMerciful) Tell("runs past everybody");
        isLed = strays == 0 || Chance(0.7f);
        triesThere = 0;
    }
    if (now < since + longestStay) return;
    std::ostringstream why;
    why << "nothing leads on from " << (node ? node->name : "nowhere");
    if (Player::player) {
        Vector3 at = Player::player->transform().position();
        why << " at " << at.x << " " << at.y << " " << at.z;
    }
    Fail(why.str() + Holders());
}

// Fights are told elsewhere: who reaches him falls, one way or the other, or is passed by.
void Wanderer::MeetMonsters() {
    auto& player = Player::player;
    if (!player || !player->IsAlive() || player->inTimeline || !BattleController::pauseList().empty()) return;
    if (!IsTime("meet", 0.5f)) return;
    player->ChangeHp(player->maxHp);
    for (auto& one : IMonsterCtrl::Living()) {
        auto monster = one.As<AttackMonster>();
        if (!monster || !monster->sceneObject().activeInHierarchy()) continue;
        if (monster->toPlayerDistance() > 4 || isSparing()) continue;
        bool executes = Chance(0.5f);
        if (executes) Tell("executes");
        monster->OnDead({}, executes ? DeadType::ExcDead : DeadType::Shot, {});
    }
}

// A door has two sides, and ways hang overhead.
static bool IsReached(const Vector3& goal) {
    Vector3 from = Player::player->transform().position(), place;
    NavPath way;
    for (float down : {0.0f, 1.4f})
        for (auto& aside : {Vector3(), Vector3{1.5f, 0, 0}, Vector3{-1.5f, 0, 0}, Vector3{0, 0, 1.5f},
                            Vector3{0, 0, -1.5f}})
            if (Navigation::FindNearest(goal + aside - Vector3{0, down, 0}, 1.5f, place) &&
                Navigation::FindPath(from, place, way) && way.status == PathStatus::Complete)
                return true;
    return false;
}

void Wanderer::Choose() {
    if (now > changedAt) {
        changedAt = never;
        if (auto scenes = BattleController::GetCtrl<SceneCtrl>()) scenes->BakeNav(nullptr);
    }
    bool isPlayful = now < since + playful;
    if (!Player::player || !BattleController::ctrlProcedure()) {
        deed = Repeat("waits", 1, [] {});
    } else if (std::exchange(breaksOff, false)) {
        deed = Break();
    } else if (isPlayful && Chance(strays)) {
        deed = Stray();
    } else {
        auto map = MapCtrl::Instance();
        auto place = map && (isLed || !isPlayful) ? map->MainSignPlace() : std::nullopt;
        auto aims = place ? AimsAtThread(*place) : Aims();
        // What leads on is worth another try sooner than the rest.
        auto order = [this](const Aim& aim) { return aim.rank + (aim.rank ? 5 : 2) * tried[aim.name]; };
        std::stable_sort(aims.begin(), aims.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
        for (auto& aim : aims) {
            if (!IsReached(aim.at)) continue;
            tried[aim.name]++;
            float far = (aim.at - Player::player->transform().position()).Length();
            deed = Do(aim.name, 30 + far, aim.step);
            if (isPlayful && Chance(strays / 2))
                breaksOff = true, tried[aim.name]--, deedEnd = now + Random::Range(0.05f, 8.0f),
                Tell("breaks off");
            return;
        }
        deed = Stumble(3);
    }
}

ScriptedPlayer::Step Wanderer::Do(const std::string& name, float seconds, Step step) {
    Note(name);
    deedEnd = now + seconds;
    return Begin([=, this] { return !OpensDoor(0.6) && step(); });
}

ScriptedPlayer::Step Wanderer::WalkTo(const Vector3& place) {
    std::ostringstream words;
    words << place.x << " " << place.z << " " << place.y;
    return Walk(words.str());
}

// As near as the way leads now, until it leads further: something may go up and down there. In the end he
// goes straight on.
ScriptedPlayer::Step Wanderer::WaitBefore(const Vector3& goal) {
    return [this, goal, arrived = never]() mutable {
        Vector3 from = Player::player->transform().position(), place = goal;
        Navigation::FindNearest(goal, 3, place);
        NavPath way;
        if (!Navigation::FindPath(from, place, way) || way.corners.empty()) return true;
        if (arrived != never && now > arrived + 7) {
            Push(goal - from);
            return now > arrived + 12;
        }
        bool isThere = Travel(way.corners.back(), 0.3f);
        if (isThere != (arrived != never)) arrived = isThere ? now : never;
        if (isThere) lastMoved = never;
        return false;
    };
}

static bool IsNamed(const TaskNode& node, PredicateType predicate, int id) {
    auto names = [&](const TaskPredicate& conditions) {
        return std::any_of(
            conditions.enterPredicate.begin(), conditions.enterPredicate.end(),
            [&](auto& item) { return item.predicate == predicate && item.arg[0] == std::to_string(id); });
    };
    return std::any_of(node.nextNode.begin(), node.nextNode.end(), [&](auto& next) {
        auto task = next.template As<TaskNode>();
        auto end = next.template As<TaskEnd>();
        return (task && names(task->successPredicate)) || (end && names(end->taskPredicate));
    });
}

void Wanderer::AddThing(std::vector<Aim>& aims, const Ref<PropsBase>& thing) {
    auto& creator = *thing->creator;
    std::string id = std::to_string(creator.id);
    Vector3 at = thing->transform().position();
    auto add = [&](const std::string& what, int rank, Step step) {
        aims.push_back({what + " " + id, rank, at, std::move(step)});
    };
    bool isGame = thing.As<BeiziProp>() || thing.As<ZhuanPanProp>();
    if (auto rotten = thing.As<DoorPoJiuProp>()) {
        if (rotten->canInteractive()) add("smashes", 2, Smash(id));
    } else if (!thing->canInteractive()) {
        return;
    } else if (creator.isTrigger) {
        add("walks into", 3, WalkTo(at));
    } else if (isGame) {
        add("wins", 3, [this, thing, at] {
            if (!Travel(at, 1.8f)) return false;
            thing->MatchSuccess();
            changedAt = now + 6;  // a bridge may come up
            return true;
        });
    } else if (!thing->lookPoints.empty()) {
        bool isKey = thing.As<InteractiveToBag>() && !creator.matchInfo.empty();
        bool leadsOn = IsNamed(*stretch, PredicateType::Intaractive, creator.id) ||
                       (!isKey && BagManager::Match(thing.As<IMatch>()));
        bool isDevice = bool(thing.As<OnlyInteractive>());  // which may open something elsewhere
        add("uses", leadsOn ? 0 : isKey ? 1 : isDevice ? 2 : 4, Use(id));
    }
}

std::vector<Wanderer::Aim> Wanderer::Aims() {
    std::vector<Aim> aims;
    if (!stretch) return aims;
    Vector3 here = Player::player->transform().position();
    if (stretch->nodeParent)
        for (auto& way : stretch->nodeParent->sceneObject().GetComponentsInChildren<WayProp>())
            if (way->isActive()) {
                Vector3 at = way->transform().position();
                auto id = std::to_string(way->creatorId);
                std::string name = "way " + id + " at " + std::to_string(int(at.x));
                aims.push_back({"takes " + name, 0, at, way->lookPoint ? Use(id) : WalkTo(at)});
                aims.push_back({"waits before " + name, 3, here, WaitBefore(at)});
            }
    for (auto& creator : PropsCreator::editorList)
        if (auto& thing = creator->props; thing && thing->sceneObject().activeInHierarchy())
            AddThing(aims, thing);
    for (auto& spawner : MonsterCreator::creatList)
        if (spawner->initStation < InitStation::PreDead) {
            bool leadsOn = IsNamed(*stretch, PredicateType::KillMonster, spawner->id);
            Vector3 at =
                spawner->monster ? spawner->monster->transform().position() : spawner->transform().position();
            aims.push_back({"meets " + std::to_string(spawner->id), leadsOn ? 1 : 4, at, WalkTo(at)});
        }
    return aims;
}

// How far a place lies from his way to another one.
static float Aside(const Vector3& place, const NavPath& way) {
    float least = 1e9f;
    for (size_t i = 1; i < way.corners.size(); i++) {
        Vector3 from = way.corners[i - 1], along = way.corners[i] - from;
        float part = Vector3::Dot(place - from, along) / std::max(along.SquaredLength(), 0.01f);
        least = std::min(least, (from + along * std::clamp(part, 0.0f, 1.0f) - place).Length());
    }
    return least;
}

// What anybody would try who knows nothing but where it hangs.
std::vector<Wanderer::Aim> Wanderer::AimsAtThread(const Vector3& place) {
    constexpr float atHand = 5, passing = 3.5f;
    if ((place - thread).Length() > 1) triesThere = 0;
    thread = place;
    std::ostringstream where;
    where << "the thread at " << place.x << " " << place.y << " " << place.z;
    if (isSparing()) triesThere = 0;  // it may lead to somebody's end
    if (IsTime("thread", 4) && ++triesThere > mostTriesAtThread) Fail(where.str() + " leads to nothing");
    Vector3 ground = place;
    NavPath way;
    Navigation::FindNearest(place, 3, ground);
    Navigation::FindPath(Player::player->transform().position(), ground, way);
    auto aims = Aims();
    std::erase_if(aims, [&](auto& aim) {
        return Flat(aim.at - place).Length() > atHand && Aside(aim.at, way) > passing;
    });
    aims.push_back({"goes to " + where.str(), 1, ground, WalkTo(ground)});
    return aims;
}

void Wanderer::Tell(const std::string& detour) const {
    std::printf("detour: %s\n", detour.c_str());
}

ScriptedPlayer::Step Wanderer::Break() {
    bool isKept = BattleController::ctrlProcedure()->mode() == GameMode::Main;
    switch (Random::Range(0, 3)) {
        case 0:
            if (!isKept) break;
            Tell("leaves and goes on");
            Note("leaves");
            deedEnd = now + 60;
            return Return();
        case 1:
            Tell("kills the game");
            std::printf("%.0f s: he kills the game\n", now);
            std::fflush(stdout);
            std::_Exit(killed);
        default:
            break;
    }
    Tell("dies");
    return Repeat("dies", 1, [this] {
        bool isSafe = !Player::player || !Player::player->IsAlive() || !BattleController::pauseList().empty();
        if (!isSafe && IsTime("die", 2)) State::Do("HurtPlayer", "99999");
    });
}

// Straight ahead, until something stops him.
ScriptedPlayer::Step Wanderer::Press() {
    std::vector<Vector3> places;
    for (auto& creator : PropsCreator::editorList)
        if (creator->props.As<Door>()) places.push_back(creator->transform().position());
    if (stretch && stretch->nodeParent)
        for (auto& way : stretch->nodeParent->sceneObject().GetComponentsInChildren<WayProp>())
            places.push_back(way->transform().position());
    Vector3 from = Player::player->transform().position();
    std::erase_if(places, [&](auto& place) { return (place - from).Length() > 30; });
    if (places.empty()) return Stumble(2);
    Vector3 at = OneOf(places);
    Tell("presses against a door or way");
    return Do("presses on", 15, [this, at, begun = never]() mutable {
        if (begun == never && !Travel(at, 2.5f)) return false;
        if (begun == never) begun = now;
        Push(at - Player::player->transform().position());
        return now > begun + 2;
    });
}

// One that stands open near him, from the side on which he is.
ScriptedPlayer::Step Wanderer::ShutDoor() {
    std::vector<std::string> ids;
    for (auto& creator : PropsCreator::editorList)
        if (auto one = creator->props.As<Door>();
            one && one->canInteractive() && !one->lookPoints.empty() &&
            !one->ContainStation(PropsStation::Off) &&
            (creator->transform().position() - Player::player->transform().position()).Length() < 12)
            ids.push_back(std::to_string(creator->id));
    if (ids.empty()) return Press();
    Tell("shuts a door");
    auto& id = OneOf(ids);
    return Do("shuts " + id, 20, Use(id));
}

ScriptedPlayer::Step Wanderer::Stray() {
    switch (Random::Range(0, 11)) {
        case 0:
        case 1:
            return Press();
        case 2:
            return Break();
        case 3:
        case 4:
            return ShutDoor();
        case 5: {  // what comes later, or was done before
            auto aims = Aims();
            if (aims.empty()) break;
            auto& aim = OneOf(aims);
            Tell(tried[aim.name] ? "does it again" : "does something else first");
            return Do(aim.name + " for fun", 15, aim.step);
        }
        case 6: {
            std::vector<Ref<PlayerCreator>> places;
            for (auto& task : BattleController::GetCurMission()->editorData->TaskNodes())
                if (auto place = task->playerCreator()) places.push_back(place);
            if (places.empty()) break;
            Tell("turns back");
            return Do("turns back", 40, WalkTo(OneOf(places)->transform().position()));
        }
        case 7: {
            auto lanterns = FuHuoDengLongProp::GetAllDenglong();
            std::erase_if(lanterns, [](auto& one) { return !one->IsOpen(); });
            if (lanterns.empty()) break;
            Tell("teleports");
            FuHuoDengLongProp::Teleport(OneOf(lanterns)->creator->id);
            return Repeat("teleports", 4, [] {});
        }
        case 8:
            return Try("gather", &Wanderer::Gather, "12", 20);
        default:
            break;
    }
    Tell("presses anything");
    return Stumble(Random::Range(1.0f, 6.0f));
}

}  // namespace Autoplay
