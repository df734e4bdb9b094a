/*
 * Gathers a level's spawners and handles what concerns them together: the count of the dead,
 * saving, resetting, noises and the search for a boss. Entering a task node refills exitMonster
 * from MonsterCreator::creatList, and the later walks over monsters use that list rather than
 * creatList. Its entries are Refs whose spawner or monster may be gone by then, so they are tested
 * before use.
 */
#include "game/monsters/MonsterCtrl.h"

#include "framework/core/values/ExtendUtil.h"
#include "game/data/SaveStore.h"
#include "game/flow/LevelSlips.h"
#include "game/flow/TaskNode.h"
#include "game/monsters/AttackMonster.h"
#include "game/player/PlayedRun.h"
#include "game/player/Player.h"

static constexpr const char *deadGroup = "DeadMonsterCount", *deadKey = "MonsterDeadCount";

void MonsterCtrl::BattlePrepare(EnterNodeType) {
    AssetLoad::LoadAsset<MonsterConfig>("Monster/MonsterConfig.asset",
                                        [self = Ref<MonsterCtrl>(this)](auto& config) {
                                            // Should the answer come after this object is gone, it
                                            // is dropped. Until it comes, MonsterLevel finds no
                                            // levelConfig and keeps the row its spawner gave.
                                            if (self) self->levelConfig = config;
                                        });
}

void MonsterCtrl::OnRestart(EnterNodeType type) {
    if (type != EnterNodeType::FromSave) return;
    auto saved = SaveStore::ReadGroup(SaveStore::savePath, deadGroup);
    DeadMonster = saved ? ExtendUtil::ToInt(SaveStore::Read(deadKey).value_or("")) : 0;
}

void MonsterCtrl::OnNodeEnter(NodeBase& node, EnterNodeType) {
    // Cleared before the node's type is tested, so at a node that is no TaskNode the list stays
    // empty and resets reach nobody.
    exitMonster.clear();
    ChangeBoss();
    if (!dynamic_cast<TaskNode*>(&node)) return;
    // Walks a copy, so that a spawner that joins or leaves creatList during OnNodeEnter can't
    // break the loop.
    for (auto& creator : std::vector(MonsterCreator::creatList)) {
        if (!creator) continue;
        creator->OnNodeEnter(node);
        exitMonster.push_back(creator);
    }
    TellVain(node, PredicateType::KillMonster, IdsOf(exitMonster));
}

// The level may be left from here. Whoever is falling has fallen, so that what it had is not lost.
void MonsterCtrl::OnPause() {
    for (auto& creator : exitMonster)
        if (auto fighter = creator ? creator->monster.As<AttackMonster>() : nullptr) fighter->LieDead();
}

void MonsterCtrl::OnTaskResult(bool) {
    // Comes before the copy, so that whatever LieDead still adds to DeadMonster is in the result.
    OnPause();
    PlayedRun::last.kills = DeadMonster;
}

void MonsterCtrl::Save() {
    SaveStore::Write(deadKey, std::to_string(DeadMonster), deadGroup);
    for (auto& creator : exitMonster)
        if (creator && creator->save) creator->Save();
}

std::vector<Ref<IMonster>> MonsterCtrl::monsters() const {
    std::vector<Ref<IMonster>> list;
    for (auto& creator : exitMonster)
        if (creator && creator->monster) list.push_back(creator->monster);
    return list;
}

// Deals out numbers in turn, separately for each type. The bound itself is never given: Normal
// runs from 51 to 97, and after 97 comes 51 + (98 - 51) % 47 = 51 again.
int MonsterCtrl::GetMonsterProperty(MonsterType type) {
    struct Range {
        int lowest, bound;
    };
    auto [lowest, bound] = type == MonsterType::Normal  ? Range{51, 98}
                           : type == MonsterType::Elite ? Range{11, 50}
                                                        : Range{0, 10};
    // An entry that exists is left as it is, so lowest counts only at the first call. The
    // reference writes the following number back into the map.
    int& next = navProperty.try_emplace(type, lowest).first->second;
    int given = next;
    next = lowest + (given + 1 - lowest) % (bound - lowest);
    return given;
}

void MonsterCtrl::ResetMonster() {
    ResetMonster([](auto&) { return true; });
}

void MonsterCtrl::ClearStage() {
    ResetMonster([](MonsterCreator& spawner) {
        auto fighter = spawner.monster.As<AttackMonster>();
        return fighter && fighter->isAlive() && fighter->monsterType() != MonsterType::Boss &&
               fighter->fightState() != FightState::Normal;
    });
}

// Those that are awake go home; the others, the dead ones too, come anew. Who sleeps and is to stay as it is
// says so.
void MonsterCtrl::ResetMonster(const std::function<bool(MonsterCreator&)>& predicate) {
    for (auto& creator : std::vector(exitMonster)) {
        // The predicate is asked last, so it never gets an unloaded or gone spawner. The monster
        // itself may still be absent, which ClearStage tests.
        if (!creator || creator->initStation == InitStation::Unload ||
            creator->initStation == InitStation::Gone || !predicate(*creator))
            continue;
        auto fighter = creator->monster.As<AttackMonster>();
        // A monster that is no AttackMonster counts as not awake, so it is loaded anew instead of
        // walking home.
        bool awake = fighter && fighter->isAlive() && fighter->idleStatus() == MonsterIdleStatus::Normal;
        if (!awake && !creator->resetOnPlayerDead) continue;
        // Only ever lowers the station, and does so before the monster goes home or is replaced,
        // so that both start from Born at most.
        creator->initStation = std::min(creator->initStation, InitStation::Born);
        if (awake) {
            creator->BackToBornState();
        } else {
            creator->DestroyMonster();
            creator->LoadModel();
        }
    }
}

static Args Told(const char* message) {
    return {message};
}

void MonsterCtrl::TrySensorMonster(const Monster& sensor, float radius) {
    if (!Player::player) return;
    auto others = [&](const AgentHear& ear) { return !(sensor.ear == Ref<const AgentHear>(&ear)); };
    for (auto& ear : AgentHear::TrySensor(sensor.targetPoint(), radius, others))
        if (ear) ear->Sensor(Player::player->chasePoint(), Told("FriendFight"));
}

// Shot and Walk send the ears in the radius to the player's chase point, not to where the noise
// was. For other noises they get the point itself, and the one GetNeaMonster chose is told
// something different from the rest; if it finds none, no ear is told.
void MonsterCtrl::TrySensorMonster(SensorMonsterType type, const Vector3& point, float radius) {
    bool hunts = type == SensorMonsterType::Shot || type == SensorMonsterType::Walk;
    if (hunts && !Player::player) return;
    auto nearest = hunts ? Ref<Monster>() : GetNeaMonster(point);
    for (auto& ear : AgentHear::TrySensor(point, radius)) {
        if (!ear) continue;
        if (hunts)
            ear->Sensor(Player::player->chasePoint(), Told("Chase"));
        else if (nearest)
            ear->Sensor(point, Told(nearest->ear == ear ? "Check" : "yuandiCheck"));
    }
}

// Of those that are there and listening. Who kneels gets up only when nobody is on his feet.
Ref<Monster> MonsterCtrl::GetNeaMonster(const Vector3& point) const {
    Ref<Monster> nearest;
    std::pair<bool, float> least;
    for (auto& creator : exitMonster) {
        if (!creator || !creator->monster) continue;
        auto& monster = *creator->monster;
        if (!monster.canHear()) continue;
        // Pairs compare the flag first and the distance second: one on its feet at 9, (false, 9),
        // beats one kneeling at 2, (true, 2).
        std::pair rank(monster.idleStatus() != MonsterIdleStatus::Normal,
                       (monster.transform().position() - point).Length());
        // The test of nearest lets the first candidate in, since least starts as (false, 0), which
        // no rank can undercut. On a tie the earlier spawner stays.
        if (nearest && rank >= least) continue;
        nearest = creator->monster;
        least = rank;
    }
    return nearest;
}

std::vector<Ref<AttackMonster>> MonsterCtrl::fighters() const {
    std::vector<Ref<AttackMonster>> living;
    for (auto& creator : exitMonster)
        if (auto fighter = creator ? creator->monster.As<AttackMonster>() : nullptr;
            fighter && fighter->isAlive())
            living.push_back(fighter);
    return living;
}

// A boss once found is kept while it fights, even if another great one joins. In a new search the
// last match in the list wins.
Ref<AttackMonster> MonsterCtrl::boss() {
    if (_boss && _boss->isFighting()) return _boss;
    _boss = nullptr;
    for (auto& fighter : fighters())
        if (fighter->isFighting() && fighter->isGreat()) _boss = fighter;
    return _boss;
}
