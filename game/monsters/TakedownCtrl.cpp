/*
 * Decides when the player may take a monster down, and carries it out in two halves. Look
 * refreshes canAss and canExc; Ass or Exc opens the scene and tells whether it will kill, and
 * AssEnd or ExcEnd deals the blow. Both halves work out the kill from the damage and the monster
 * as it is at that moment, so they must be given the same damage. A silent kill needs a monster
 * that isn't fighting, an execution one that is, so one Look can't allow both.
 */
#include "game/monsters/TakedownCtrl.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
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
static bool IsFree(const Monster& monster, const Ref<Transform>& from, float distance) {
    // Where it leans against a wall, the point may lie in that.
    if (!from || !monster.HasWayToPlayer()) return false;
    // The ray must meet the player's layer first. One that meets nothing within the distance
    // counts as blocked, too.
    Vector3 start = from->position(), way = Player::player->cameraRoot->position() - start;
    RaycastHit hit;
    return PhysicsTools::Raycast(start, way, hit, distance, MaskLayer::assPointBlock) &&
           hit.collider->sceneObject().layer == MaskLayer::Playerlayer;
}

void TakedownCtrl::Look() {
    // Unscaled time, so that slow motion doesn't make the looks rarer.
    if (!looks.Comes(Time::unscaledDeltaTime())) return;
    canAss = canAssPrivate();
    canExc = canExcPrivate();
}

bool TakedownCtrl::canAssPrivate() const {
    auto& body = *monster;
    if (!body._canAss || !body.isAlive() || !Player::player ||
        body.AnyStation(Flag::TimeLine | Flag::WakeUp) || body.isFrozen() ||
        body.idleStatus() == MonsterIdleStatus::Sleep || body.fightState() == FightState::Fight)
        return false;
    auto& reach = *Player::player->argConfig;
    // Half as far again as the configured reach: an assDistance of 2 allows 3, both for the
    // distance and for the ray.
    float distance = reach.assDistance * 1.5f;
    return body.toPlayerDistance() <= distance && body.toPlayerAnger() <= reach.assAngle && Ahead(body) < 0 &&
           IsFree(body, body._assPoint, distance);
}

bool TakedownCtrl::isOpen() const {
    auto& body = *monster;
    return body._canExc && body.canHurt() && body.ContainStation(Flag::Rip) &&
           !body.ContainStation(Flag::WakeUp) && !body.isFrozen() &&
           body.idleStatus() != MonsterIdleStatus::Sleep && body.fightState() == FightState::Fight;
}

// Needs Player::player, which canExcPrivate checks beforehand; any other caller must do so itself.
// The angle grows towards 180 as the two face each other: with an excAngle of 60 it has to be 120
// or more.
bool TakedownCtrl::facesPlayer() const {
    return monster->toPlayerAnger() >= 180 - Player::player->argConfig->excAngle && Ahead(*monster) > 0;
}

bool TakedownCtrl::canExcPrivate() const {
    if (!isOpen() || !Player::player) return false;
    float distance = Player::player->argConfig->excDistance * 1.5f;
    return monster->toPlayerDistance() <= distance && facesPlayer() &&
           IsFree(*monster, monster->_excPoint, distance);
}

// With assKill 1 it dies of whatever amount; otherwise CanDead judges the blow. Executions ask
// this as well.
static bool Kills(const AttackMonster& monster, const Damage& damage) {
    return monster.data().assKill == 1 || monster.CanDead(damage);
}
static Damage Only(float amount) {
    Damage blow;
    blow.damage = amount;
    return blow;
}
// From behind a strong one loses a part of its health, and not all of it.
static Damage SilentBlow(const AttackMonster& monster, const Damage& damage) {
    // Rounded up, as a cap: with 1001 health and a part of 0.25 it is 251, so a blow of 400
    // becomes 251 and one of 200 stays 200.
    float part = DataMgr::Instance().CommonData2(33042).value;
    return Only(std::min(damage.damage, std::ceil(monster.maxHp() * part)));
}

bool TakedownCtrl::Ass(const Damage& damage) {
    bool kills = Kills(*monster, SilentBlow(*monster, damage));
    if (kills) EventCenter::Dispatch(Events::AssMonster);
    // The noise goes out whether the blow kills or not.
    if (auto all = BattleController::GetCtrl<MonsterCtrl>())
        all->TrySensorMonster(*monster, monster->data().assKillHear);
    return kills;
}

void TakedownCtrl::AssEnd(const Damage& damage, int type) {
    auto part = monster->FindPart(MonsterPartType::Head);
    // Without a head the first part takes the blow; a monster without parts leaves this empty.
    if (!part && !monster->monsterParts.empty()) part = monster->monsterParts.front();
    // The same cap as in Ass, or the end could contradict what the scene began with.
    Damage wound = SilentBlow(*monster, damage);
    if (Kills(*monster, wound)) {
        monster->OnDead(part, type == 0 ? DeadType::AssDead : DeadType::AssNoDead, {});
    } else {
        monster->OnHurt(part, wound);
        monster->PlayAnimation("ass_miss", 3);
    }
}

bool TakedownCtrl::Exc(const Damage& damage) {
    // Gone before the kill is decided, so that isOpen turns false in either case and no second
    // execution begins.
    monster->RemoveStation(Flag::Rip);
    if (Kills(*monster, damage)) return true;
    if (auto guard = monster->GetAgentCtrl<RipCtrl>()) guard->ClearValue();
    return false;
}

void TakedownCtrl::ExcEnd(const Damage& damage) {
    auto head = monster->FindPart(MonsterPartType::Head);
    if (Kills(*monster, damage)) {
        monster->OnDead(head, DeadType::ExcDead, {});
    } else {
        // Passes on the bare amount, without whatever else the damage carried. Unlike a silent
        // blow it isn't capped.
        Damage wound = Only(damage.damage);
        monster->OnHurt(head, wound);
        monster->WakeUp(1, [body = monster] {
            // Checked again, since the monster may have died or gone before the callback runs.
            if (body && body->isAlive()) body->Roar();
        });
    }
}
