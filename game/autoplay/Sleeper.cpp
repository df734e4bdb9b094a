#include "game/autoplay/Sleeper.h"

#include <cmath>
#include <cstdio>

#include "engine/physics/Physics.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/UIController.h"
#include "game/autoplay/MapReader.h"
#include "game/autoplay/ThreadSight.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/NodeParent.h"
#include "game/monsters/MonsterCreator.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerDeath.h"
#include "game/props/doors/Door.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/things/Lantern.h"

namespace Autoplay {

constexpr double peace = 15;              // seconds
constexpr float near = 10, picture = 55;  // metres; degrees to either side

void Sleeper::AddStep() {
    State::AddStep("wakes", [](auto& level) {
        auto self = std::make_shared<Sleeper>();
        EventCenter::Register(Events::MapInteractionEvent,
                              [self](const Ref<IMapInfo>&) { self->ExpectListeners(); });
        return [self, play = self->Play(level)] { return play(); };
    });
}

static bool TellsOrHears(const PropsCreator& thing, int event) {
    for (auto& sender : thing.eventSenders)
        for (auto& sent : sender.sendEventID)
            if (sent.sendEventID == event) return true;
    return std::any_of(thing.eventRecivers.begin(), thing.eventRecivers.end(),
                       [=](auto& heard) { return heard.eventID == event; });
}

// Whoever comes there has unlocked the doors on his way. Shut again, they hide who stands behind them.
static void UnlockDoorsBefore(const TaskNode& next) {
    for (auto& errand : MapCtrl::Instance()->Errands())
        for (auto& creator : PropsCreator::editorList) {
            auto door = creator->props.As<Door>();
            if (!door || errand.until != next.name || !door->ContainStation(PropsStation::Locked) ||
                !TellsOrHears(*creator, errand.eventID))
                continue;
            door->RunLogicalOnSelf(RunLogicalName::RemoveLock);
            door->RunLogicalOnSelf(RunLogicalName::Off);
        }
}

// An execution has wires of its own.
static bool IsForPlainDeath(const EventSender& event) {
    auto& args = event.predicateArgs;
    return event.predicate == SendEventCondition::Dead && (args.empty() || args[0] != "1");
}

// Where the next stretch waits for a death, others may fall with him.
static void GoOn(const TaskNode& next) {
    UnlockDoorsBefore(next);
    for (auto& condition : next.successPredicate.enterPredicate)
        if (condition.predicate == PredicateType::KillMonster)
            for (auto& creator : MonsterCreator::creatList)
                if (std::to_string(creator->id) == condition.arg[0])
                    for (auto& event : creator->sender())
                        if (IsForPlainDeath(event)) event.Send();
    State::Do("SkipNode", "");
}

ScriptedPlayer::Step Sleeper::Play(const std::string& level) {
    for (auto& mission : Mission::missionList)
        if (mission->exists() && mission->gameMode() == GameMode::Main &&
            (level.empty() || level == std::to_string(mission->dbData.ID)))
            levels.push_back(mission->dbData.ID);
    return [this] {
        Count();
        if (!plan.empty()) {
            if (plan.front()()) plan.pop_front(), stepSince = now;
            if (now > stepSince + 120) throw std::runtime_error("it doesn't go on," + Whereabouts());
            return false;
        }
        stepSince = now;
        auto stretch = BattleController::currNode();
        bool goesOn = stretch && !stretch->nextNode.empty() && stretch->nextNode.front().As<TaskNode>();
        if (goesOn || !levels.empty()) {
            goesOn ? GoOn(*stretch->nextNode.front().As<TaskNode>()) : EnterNext();
            plan.push_back([this, stretch, since = now] {
                auto next = BattleController::currNode();
                return next && next != stretch && Screen() == BattleController::screen() && now > since + 3;
            });
            plan.push_back([this] {
                AddPlaces();
                return true;
            });
            return false;
        }
        std::string all;
        for (auto& [where, what] : faults) all += "\n    " + where + ": " + what;
        if (!all.empty()) throw std::logic_error("not all is well where one wakes:" + all);
        return true;
    };
}

void Sleeper::EnterNext() {
    BattleController::ExitBattle(OutGameStation::Break);
    plan.push_back([] { return Screen() == ScreenName::MainUI && !UIController::isBusy(); });
    plan.push_back([level = std::to_string(levels.front())] {
        State::Do("EnterMission", level);
        return true;
    });
    home = "level " + std::to_string(levels.front()) + ", where it begins";
    levels.pop_front();
}

// The stretch's own beginning is where one wakes before any lantern is lit.
void Sleeper::AddPlaces() {
    std::vector<int> places{0};
    for (auto& lantern : FuHuoDengLongProp::GetAllDenglong()) {
        auto stretch = lantern->creator->sceneObject().GetComponentInParent<NodeParent>();
        bool isReached = stretch && stretch->node && stretch->node->station != NodeStation::Locked;
        if (isReached && lantern->canInteractive()) places.push_back(lantern->creator->id);
    }
    State::Do("UseKeys", "");
    std::string stretch = BattleController::currNode()->name;
    for (int place : places) {
        std::string where = stretch + (place ? ", lantern " + std::to_string(place) : ", its beginning");
        plan.push_back(GoOnAt(where, place));  // first: what feels him does so only once
        plan.push_back(Stand(where + ", after going on"));
        plan.push_back(Die(place));
        plan.push_back(Stand(where + ", after a death"));
        plan.push_back(FollowErrands(where, place));
    }
}

ScriptedPlayer::Step Sleeper::GoOnAt(const std::string& where, int lantern) {
    return [=, this, leave = Step()]() mutable {
        if (!leave) {
            home = where;
            SaveStore::Write(FuHuoDengLongProp::reviveKey, std::to_string(lantern), "");
            leave = Return();
        }
        return leave();
    };
}

// What would feel him now would speak to nobody.
void Sleeper::ExpectListeners() {
    auto& level = BattleController::ctrlProcedure();
    if (level && !(level->isStartFight && UIController::Get(BattleController::screen())->isActive()))
        Blame(home, "something has felt him before anybody listened");
}

ScriptedPlayer::Step Sleeper::Die(int lantern) {
    return [this, lantern, isDead = false]() mutable {
        auto& player = Player::player;
        if (!isDead) {
            SaveStore::Write(FuHuoDengLongProp::reviveKey, std::to_string(lantern), "");
            State::Do("HurtPlayer", "99999");
            isDead = !player->IsAlive();
            BePatient(30);
            return false;
        }
        if (AnswersScreen()) return false;
        return player->IsAlive() && !player->inTimeline && BattleController::pauseList().empty();
    };
}

// Those that he may still have in this stretch, and the first one of the next: some begin it early.
ScriptedPlayer::Step Sleeper::FollowErrands(const std::string& place, int lantern) {
    struct Following {
        std::vector<std::string> done;
        bool isAwake = true;
        std::optional<MapReader> reader;
    };
    return [=, this, all = std::make_shared<Following>()] {
        auto& player = Player::player;
        auto map = MapCtrl::Instance();
        if (!all->isAwake || player->inTimeline) return false;
        auto* errand = map->currentShowMainSignNode();
        if (!errand) return true;
        std::string where = place + ", " + errand->boosNameKey;
        if (!all->reader) {
            LookForThread(where);
            all->reader.emplace();
        }
        if (!all->reader->IsDone([&](auto& fault) { Blame(where + " on the map", fault); })) return false;
        all->reader.reset();

        auto& next = BattleController::currNode()->nextNode;
        bool isLast = !all->done.empty() && (next.empty() || errand->until != next.front()->name);
        if (!isLast) {
            LocalFileMgr::SetInt(errand->boosNameKey, 1);
            all->done.push_back(errand->boosNameKey);
            isLast = !map->currentShowMainSignNode();
        }
        if (isLast)
            for (auto& key : all->done) LocalFileMgr::SetInt(key, 0);
        map->ShowMainLineSignEffect();
        if (isLast) return true;
        all->isAwake = false;
        SaveStore::Write(FuHuoDengLongProp::reviveKey, std::to_string(lantern), "");
        player->death->GoToStart([=] { Player::player->PlayWeakUp([=] { all->isAwake = true; }); });
        return false;
    };
}

void Sleeper::LookForThread(const std::string& where) {
    for (auto& fault : {ThreadSight::Ahead(), ThreadSight::OnTheWay(), ThreadSight::DeadEnd()})
        if (!fault.empty()) Blame(where, fault);
}

void Sleeper::Blame(const std::string& where, const std::string& what) {
    if (faults.try_emplace(where, what).second) std::printf("%s: %s\n", where.c_str(), what.c_str());
}

void Sleeper::Blame(const std::string& where, const IMonster& who, const std::string& what) {
    Vector3 at = who.transform().position();
    char text[120];
    snprintf(text, sizeof text, "monster %d at %.1f %.1f %s", who.creatorId(), at.x, at.z, what.c_str());
    Blame(where, text);
}

void Sleeper::LookBehind(const std::string& where) {
    auto& eyes = Player::player->evCamera->transform();
    for (auto& monster : IMonsterCtrl::Living()) {
        Vector3 way = monster->transform().position() + Vector3{0, 1, 0} - eyes.position();
        bool isAwake =
            monster->idleStatus() == MonsterIdleStatus::Normal && monster->sceneObject().activeInHierarchy();
        if (!isAwake || way.Length() > near || Vector3::Angle(Flat(way), Flat(eyes.forward())) < picture)
            continue;
        RaycastHit wall;
        if (!Physics::Raycast({eyes.position(), way.Normalized()}, way.Length(), wall, MaskLayer::obstacal))
            Blame(where, *monster, "stands behind his back");
    }
}

ScriptedPlayer::Step Sleeper::Stand(const std::string& where) {
    return [this, where, since = never, isLooking = false]() mutable {
        auto& player = Player::player;
        if (!player || UIController::isBusy()) return false;
        if (since == never) {
            since = now;
            LookBehind(where);
        }
        if (now > since + 2 && !std::exchange(isLooking, true)) LookForThread(where);  // he stands upright
        for (auto& monster : IMonsterCtrl::Living())
            if (monster->isFighting())
                Blame(where, *monster, "hunts him after " + std::to_string(int(now - since)) + " s");
        if (player->hp < player->maxHp - 1) Blame(where, "something hurts him");
        if (now < since + peace && player->IsAlive()) return false;
        LetGo();
        return true;
    };
}

}  // namespace Autoplay
