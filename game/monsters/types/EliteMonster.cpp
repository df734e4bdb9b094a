#include "game/monsters/types/EliteMonster.h"

#include <algorithm>

#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "game/flow/BattleController.h"
#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/player/Player.h"

BossBattle::BossBattle(MT::EliteMonster& boss) : boss(&boss) {}

void BossBattle::TrySend() {
    if (!boss->isAlive() && hurtCount == 0) Announce(Events::KillBoss, boss);
    UnRegister();
}
void BossBattle::UnRegister() {
    EventCenter::UnRegister(Events::OnPlayerHurt, {this, &BossBattle::OnPlayerHurt});
}

static std::string Fewest(int missionId) {
    return "minKillBossAttackCount" + std::to_string(missionId);
}
int BossBattle::MinKillBossAttackCount(int missionId) {
    if (!LocalFileMgr::ContainKey(Fewest(missionId))) LocalFileMgr::SetInt(Fewest(missionId), 100);
    return LocalFileMgr::GetInt(Fewest(missionId));
}
void BossBattle::minKillBossAttackCount(int count) {
    LocalFileMgr::SetInt(Fewest(BattleController::missionId()), count);
}

namespace MT {

static std::string Killed(int missionId) {
    return "BossDead" + std::to_string(missionId);
}
int EliteMonster::KillEliteCount(int missionId) {
    return LocalFileMgr::GetInt(Killed(missionId));
}
void EliteMonster::killEliteCount(int count) {
    LocalFileMgr::SetInt(Killed(BattleController::missionId()), count);
}

void EliteMonster::OnBorn() {
    if (bossBattle) bossBattle->UnRegister();
    bossBattle = New<BossBattle>(*this);
    EventCenter::Register(Events::OnPlayerHurt, {bossBattle.Get(), &BossBattle::OnPlayerHurt});
}
void EliteMonster::GoOn(EliteMonster& former) {
    bossBattle = std::exchange(former.bossBattle, nullptr);
    if (bossBattle) bossBattle->boss = this;
    hurtCount = former.hurtCount;
}
void EliteMonster::OnDestroyed() {
    if (bossBattle) bossBattle->UnRegister();
    AttackMonster::OnDestroyed();
}

static bool IsPlayerThere() {
    return Player::player && Player::player->IsAlive();
}
bool EliteMonster::isSeePlayer() const {
    if (fightState() != FightState::Fight) return AttackMonster::isSeePlayer();
    return isAlive() && IsPlayerThere();
}

bool EliteMonster::SwitchFightState(FightState state, bool alarmed) {
    if (!AttackMonster::SwitchFightState(state, alarmed)) return false;
    if (state == FightState::Fight) Announce(Events::BossBattle, this);
    return true;
}

// Whom the player sees goes home on its feet, and is well again where it settles. Who was called is gone.
static bool LeavesOnFoot(AttackMonster& other) {
    bool isSeen = IsPlayerThere() && Player::player->evCamera->Sees(other.targetPoint(), 1);
    if (!isSeen || other.idleStatus() != MonsterIdleStatus::Normal || other.editorData.loadHide) return false;
    other.RemoveStation(MonsterStation::ResetToBorn);  // also who has already given up
    other.ResetToBorn(false, [self = Ref(&other)] { self->ResetValue(ResetFlag::Hp); });
    return true;
}

void EliteMonster::Chase(bool alarmed, MoveCall success) {
    bool begins = fightState() != FightState::Fight;
    AttackMonster::Chase(alarmed, [begins, success = std::move(success)](bool hunts) {
        auto all = BattleController::GetCtrl<MonsterCtrl>();
        if (begins && all)
            all->ResetMonster([](MonsterCreator& spawner) {
                auto other = spawner.monster ? spawner.monster.As<AttackMonster>() : Ref<AttackMonster>();
                return other && other->isAlive() && other->monsterType() == MonsterType::Normal &&
                       !LeavesOnFoot(*other);
            });
        if (success) success(hunts);
    });
}

bool EliteMonster::OnDead(const Ref<ITarget>& part, DeadType type, const Damage& damage) {
    if (!AttackMonster::OnDead(part, type, damage)) return false;
    if (bossBattle) {
        bossBattle->TrySend();
        onBossDead(Ref<Monster>(this));
    }
    int mission = BattleController::missionId();
    if (hurtCount < BossBattle::MinKillBossAttackCount(mission))
        BossBattle::minKillBossAttackCount(hurtCount);
    killEliteCount(KillEliteCount(mission) + 1);
    BattleController::Save();
    return true;
}

void Boss::OnCreated() {
    EliteMonster::OnCreated();
    bosses.push_back(this);
}
void Boss::OnDestroyed() {
    EliteMonster::OnDestroyed();
    std::erase(bosses, Ref<Boss>(this));
}
bool Boss::isSeePlayer() const {
    return isAlive() && IsPlayerThere();
}

// Whoever has fought that long sees it fall.
bool Boss::OnDead(const Ref<ITarget>& part, DeadType type, const Damage& damage) {
    if (!EliteMonster::OnDead(part, type, damage)) return false;
    TimeHelper::timeScale(0.2f);
    TimeHelper::SetTimeScale(1, 1.6f);
    return true;
}

void Boss::AwaitStrike(float) {
    constexpr float far = 9;
    auto nav = navMoveCtrl();
    if (!Player::player || !isOnMesh() || !nav) return;
    Vector3 there = Player::player->chasePoint();
    float away = toPlayerDistance();
    if ((away > comesTo || !HasWayToPlayer(eyeLevel)) && nav->CanMoveTo(there))
        MoveTo(away > far ? MoveStyle::Run : MoveStyle::Walk, there);
    else if (moveStyle() != MoveStyle::None)
        MoveTo(MoveStyle::Walk, transform().position());
}

bool Boss::isDead(const MonsterModelName& name) {
    auto found = std::find_if(bosses.begin(), bosses.end(),
                              [&](auto& boss) { return boss && boss->modelName() == name; });
    return found == bosses.end() || (!(*found)->isAlive() && (*found)->initStation() != InitStation::Creat);
}

}  // namespace MT
