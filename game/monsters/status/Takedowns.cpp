// Silent kills of who doesn't know of the player, and executions of who has lost its guard.
#include <algorithm>
#include <cmath>

#include "framework/core/EventKeys.h"
#include "framework/core/MaskLayer.h"
#include "framework/kit/PhysicsTools.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/player/Player.h"

using Flag = MonsterStation;

// How far ahead of a monster the player stands: below 0 he is behind it.
static float Ahead(const Monster& monster) {
    return Vector3::Dot(monster.transform().forward(),
                        Player::player->chasePoint() - monster.transform().position());
}

// Nothing stands between this point of the monster and his eyes.
static bool IsFree(const Ref<Transform>& from, float distance) {
    if (!from) return false;
    Vector3 start = from->position(), way = Player::player->cameraRoot->position() - start;
    RaycastHit hit;
    return PhysicsTools::Raycast(start, way, hit, distance, MaskLayer::assPointBlock) &&
           hit.collider->sceneObject().layer == MaskLayer::Playerlayer;
}

bool AttackMonster::canAssPrivate() const {
    if (!_canAss || !isAlive() || !Player::player || AnyStation(Flag::TimeLine | Flag::WakeUp) ||
        isFrozen() || idleStatus() == MonsterIdleStatus::Sleep || fightState() == FightState::Fight)
        return false;
    auto& reach = *Player::player->argConfig;
    float distance = reach.assDistance * 1.5f;
    return toPlayerDistance() <= distance && toPlayerAnger() <= reach.assAngle && Ahead(*this) < 0 &&
           IsFree(_assPoint, distance);
}

bool AttackMonster::canExcPrivate() const {
    if (!_canExc || !canHurt() || !ContainStation(Flag::Rip) || ContainStation(Flag::WakeUp) || isFrozen() ||
        idleStatus() == MonsterIdleStatus::Sleep || fightState() != FightState::Fight)
        return false;
    auto& reach = *Player::player->argConfig;
    float distance = reach.excDistance * 1.5f;
    return toPlayerDistance() <= distance && toPlayerAnger() >= 180 - reach.excAngle && Ahead(*this) > 0 &&
           IsFree(_excPoint, distance);
}

static bool Kills(const AttackMonster& monster, const Damage& damage) {
    return monster.data().assKill == 1 || monster.CanDead(damage.damage);
}
static Damage Only(float amount) {
    Damage blow;
    blow.damage = amount;
    return blow;
}
// From behind a strong one loses a part of its health, and not all of it.
static Damage SilentBlow(const AttackMonster& monster, const Damage& damage) {
    float part = DataMgr::Instance().CommonData2(33042).value;
    return Only(std::min(damage.damage, std::ceil(monster.maxHp() * part)));
}

bool AttackMonster::Ass(const Damage& damage) {
    bool kills = Kills(*this, SilentBlow(*this, damage));
    if (kills) EventCenter::Dispatch(Events::AssMonster);
    if (auto all = BattleController::GetCtrl<MonsterCtrl>()) all->TrySensorMonster(*this, data().assKillHear);
    return kills;
}

void AttackMonster::AssEnd(const Damage& damage, int type) {
    auto part = FindPart(MonsterPartType::Head);
    if (!part && !monsterParts.empty()) part = monsterParts.front();
    Damage wound = SilentBlow(*this, damage);
    if (Kills(*this, wound)) {
        OnDead(part, type == 0 ? DeadType::AssDead : DeadType::AssNoDead, {});
    } else {
        OnHurt(part, wound);
        PlayAnimation("ass_miss", 3);
    }
}

bool AttackMonster::Exc(const Damage& damage) {
    RemoveStation(Flag::Rip);
    if (Kills(*this, damage)) return true;
    if (auto guard = GetAgentCtrl<RipCtrl>()) guard->ClearValue();
    return false;
}

void AttackMonster::ExcEnd(const Damage& damage) {
    auto head = FindPart(MonsterPartType::Head);
    if (Kills(*this, damage)) {
        OnDead(head, DeadType::ExcDead, {});
    } else {
        Damage wound = Only(damage.damage);
        OnHurt(head, wound);
        WakeUp(1, [self = Ref<AttackMonster>(this)] {
            if (self) self->Roar();
        });
    }
}

void AttackMonster::WakeUp(int layer, CompleteCall callback) {
    auto stands = [self = Ref<AttackMonster>(this), callback] {
        if (!self) return;
        self->RemoveStation(Flag::WakeUp);
        if (callback) callback();
    };
    if (!isAlive()) return stands();
    // A state belongs to the layer on which it was played first, so this one has a twin on the second.
    bool plays = (layer == 1 && PlayAnimation("ExcNoDead1", 1, AnimationFlag::None, stands)) ||
                 PlayAnimation("ExcNoDead", layer, AnimationFlag::None, stands);
    if (!plays) return stands();
    AddStation(Flag::WakeUp);
}
