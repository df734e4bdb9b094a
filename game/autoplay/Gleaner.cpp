/*
 * Checks that finds can be picked up wherever they lie or may fall. Arrive fills waiting with
 * things that lie there, places of monsters and points of the ground; known holds their names, so
 * that none is added twice. Visit then works on one find at a time: Begin collects places to stand
 * and drops a reward if needed, and Takes tries these places until the find is taken or a fault is
 * noted.
 */
#include "game/autoplay/Gleaner.h"

#include "engine/physics/Physics.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/UIController.h"
#include "game/data/DataMgr.h"
#include "game/data/ItemTables.h"
#include "game/monsters/MonsterCreator.h"
#include "game/player/Player.h"
#include "game/progression/Commercialize.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/finds/InteractiveToBag.h"
#include "game/props/things/SimpleProps.h"
#include "game/props/things/WayProp.h"
#include "game/screens/battle/BattleScreen.h"

namespace Autoplay {

void Gleaner::AddStep() {
    State::AddStep("glean", [](auto&) {
        auto self = std::make_shared<Gleaner>();
        // self is held beside play, so the Gleaner lives as long as its step.
        return [self, play = self->Play()] { return play(); };
    });
}

void Gleaner::Arrive() {
    if (rewards.empty())
        for (auto& row : DataMgr::Instance().GetSqlService<Project::Data::DropData>().tableList())
            for (auto& id : ExtendUtil::Split(row.rewardID, '_')) rewards.push_back(ExtendUtil::ToInt(id));
    Calm();
    AddThings();
    AddMonsters();
    // Has to come last, because it takes its starting points from what the other two have put into
    // waiting.
    AddGround();
}

// Nothing begins because he stands somewhere.
void Gleaner::Calm() {
    for (auto& trigger : Everywhere<NormalTrigger>()) trigger->sceneObject().SetActive(false);
    for (auto& way : Everywhere<WayProp>()) way->enabled(false);
}

static std::string Told(const Vector3& at) {
    char text[60];
    snprintf(text, sizeof text, "%.1f %.1f %.1f", at.x, at.y, at.z);
    return text;
}

// Some are there before their ground is.
static bool HasGround(const Vector3& at) {
    Vector3 ground;
    return Navigation::FindNearest(at, 2, ground);
}

static bool CanBeUsed(const LookPoint& point) {
    return point.sceneObject().activeInHierarchy() && point.target && point.target->canInteractive();
}

void Gleaner::AddThings() {
    for (auto& point : Everywhere<LookPoint>()) {
        std::string name = point->sceneObject().Path();
        // The insert stands last on purpose: a thing that can't be used yet, or has no ground yet,
        // isn't marked as known and can be added at a later Arrive.
        if (CanBeUsed(*point) && HasGround(point->position()) && known.insert(name).second)
            waiting.push_back({name, point->position(), Lies, point});
    }
}

void Gleaner::AddMonsters() {
    for (auto& one : MonsterCreator::creatList) {
        Vector3 at = one->transform().position();
        std::string name = "what monster " + std::to_string(one->id) + " leaves at " + Told(at);
        if (HasGround(at) && known.insert(name).second) waiting.push_back({name, at, Falls});
    }
}

// Where a monster or the player gets to from any of their places.
void Gleaner::AddGround() {
    constexpr float reach = 140, depth = 6, height = 9;
    std::vector<Vector3> homes, things;
    NavPath way;
    auto isHome = [&](const Vector3& ground) {
        return std::any_of(homes.begin(), homes.end(), [&](auto& home) {
            return Navigation::FindPath(home, ground, way) && way.status == PathStatus::Complete;
        });
    };
    Vector3 here = Player::player->transform().position(), ground;
    // Keeps one home for each stretch of ground that no earlier home has a complete path to, which
    // saves path searches below.
    for (auto& find : waiting)
        if (Navigation::FindNearest(find.at, 1.5f, ground) && !isHome(ground)) homes.push_back(ground);
    for (auto& point : Everywhere<LookPoint>())
        if (CanBeUsed(*point)) things.push_back(point->position());
    // Six heights from -6 to 9, each with 281 by 281 points. Ground is named by its rounded metre,
    // 3.4 0.2 -7.6 as "3.0 0.0 -8.0", so points that end in the same metre give one find.
    for (float y = -depth; y <= height; y += 3)
        for (float x = -reach; x <= reach; x++)
            for (float z = -reach; z <= reach; z++) {
                if (!Navigation::FindNearest(here + Vector3{x, y, z}, 1.5f, ground)) continue;
                Vector3 metre{std::round(ground.x), std::round(ground.y), std::round(ground.z)};
                std::string name = "what falls around " + Told(metre);
                bool isAlone = std::none_of(things.begin(), things.end(),
                                            [&](auto& at) { return (at - ground).Length() < 1.5f; });
                if (isHome(ground) && known.insert(name).second)
                    waiting.push_back({name, ground, isAlone ? FallsAlone : Falls});
            }
}

bool Gleaner::Visit() {
    // Works from the back, so what Arrive added last comes first. Takes returns true for a find
    // that is done with, also after a fault; clearing hasBegun lets the next one Begin.
    if (!waiting.empty() && Takes(waiting.back())) waiting.pop_back(), hasBegun = false;
    return waiting.empty();
}

// Into some corners nothing walks, but he.
static bool FindGround(const Vector3& near, Vector3& ground) {
    if (Navigation::FindNearest(near, 0.5f, ground)) return true;
    RaycastHit floor;
    if (!Physics::FindGround(near + Vector3{0, 0.2f, 0}, 2, floor)) return false;
    return ground = floor.point, true;
}

void Gleaner::Begin(const Find& find) {
    Player::player->FillUp();
    // A patience of 0 makes the first Takes put him in place at once.
    patience = tries = 0, isTaken = false;
    places.clear();
    Vector3 ground;
    for (int i = 0; i < sides; i++) {
        Vector3 way = Quaternion::AngleAxis(360.0f / sides * float(i), Vector3::up) * Vector3{0, 0, 0.9f};
        if (FindGround(find.at + way, ground)) places.push_back(ground);
    }
    // Added last and therefore tried first, as Takes uses places from the back.
    if (Navigation::FindNearest(find.at, 2, ground)) places.push_back(ground);
    point = find.thing;
    if (find.kind != Lies) Leave(find.at);
}

// Souls come by themselves.
void Gleaner::Leave(const Vector3& at) {
    constexpr int always = 5;
    auto drop = New<Drop>(always);
    drop->reward = Commercialize::GetReward(rewards[left++ % rewards.size()]);
    drop->count = 1;
    auto souls = MoneyInfo::GetMoneyEntity(MoneyType::Soul);
    int before = souls->count();
    drop->GetDropBag(1, at, {}, [this](auto& one) { bag = one, point = one->lookpoint; });
    // Where no bag comes, point stays null, and the risen count is what lets Takes end.
    isTaken = souls->count() > before;
}

static Ref<UIBtnBase> Offered() {
    auto top = UIController::currentUI();
    auto screen = top ? top->viewBase().As<BattleScreen>() : Ref<BattleScreen>();
    return screen ? screen->WithinReach() : Ref<UIBtnBase>();
}

bool Gleaner::Takes(const Find& find) {
    if (!std::exchange(hasBegun, true)) Begin(find);
    // Without a point, a thing that lay there is gone. Something dropped either was picked up,
    // which isTaken tells, or its bag hasn't come yet and the wait goes on.
    if (!point) return find.kind == Lies || isTaken;
    if (find.kind == Lies && !CanBeUsed(*point)) return true;  // he has it, or another one took it along
    if (patience-- == 0) {
        bool isOver = Flat(find.at - Player::player->transform().position()).Length() < 0.4f;
        // What falls alone has to be within reach from the spot itself: if he stands within 0.4 of
        // it after a try, the other sides aren't tried. If he isn't there, they are.
        if (places.empty() || (find.kind == FallsAlone && isOver && tries > 0)) {
            faults.insert(find.name + " isn't taken");
            // A bag left behind could be offered in place of a later find.
            if (bag) AssetLoad::Destroy(bag->sceneObject());
            return true;
        }
        Vector3 way = Flat(point->position() - places.back());
        Stand(places.back(), way.Length() > 0.1f ? way : Vector3{0, 0, 1});
        places.pop_back();
        patience = 40, tries++;
    }
    Face(point->position());
    auto prompt = point->uiNode.As<UIInteractionNode>();
    if (!prompt || prompt->btn != Offered()) return false;
    // A thing that doesn't go to the bag counts as reached once its button is offered, and isn't
    // used.
    if (!bag && !point->target.As<InteractiveToBag>()) return true;
    if (prompt->failTips->sceneObject().activeInHierarchy()) return true;  // he can carry no more
    // The tap alone doesn't end the find; a later call does, when the point is gone or can't be
    // used any more.
    if (IsTime("take", 0.3f)) Tap("F"), isTaken = true;
    return false;
}

}  // namespace Autoplay
