#include "game/player/weapons/WeaponFuAttackNor.h"

#include <cmath>

#include "engine/physics/Collider.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/EffectPlay.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"

void WeaponFuAttackNor::Fire(const Vector3& target, const Ref<Weapon>& thrower) {
    WeaponFuAttack::Fire(target, thrower);
    attackRange = thrower->weaponAttribute.RangeRate;
    startPostion = transform().position();
    // What stands between the eyes and the hand is hit, too.
    lastPositon = Player::player->evCamera->transform().position();
    transform().rotation(Quaternion::LookRotation(target - startPostion));
    for (auto& trail : trailRenderers) trail->Clear();
    if (isTrack) trackMonster = NearestVisible();
    flying = true;
}

void WeaponFuAttackNor::ReturnToPool() {
    flying = isTrack = false;
    trackMonster = nullptr;
}

Ref<IMonster> WeaponFuAttackNor::NearestVisible() const {
    auto& body = *Player::player;
    Ref<IMonster> nearest;
    float best = attackRange;
    for (auto& monster : IMonsterCtrl::Living()) {
        if (monster->idleStatus() == MonsterIdleStatus::Sleep) continue;
        Vector3 way = monster->transform().position() - body.transform().position();
        if (way.Length() >= best || Vector3::Dot(body.transform().forward(), way.Normalized()) <= trackDot)
            continue;
        Vector3 from = monster->targetPoint(), toEyes = body.cameraRoot->position() - from;
        RaycastHit hit;
        if (!Physics::Raycast({from, toEyes.Normalized()}, 100, hit, MaskLayer::assPointBlock)) continue;
        if (hit.collider->sceneObject().layer != MaskLayer::Playerlayer) continue;
        best = way.Length();
        nearest = monster;
    }
    return nearest;
}

// The nearer, the sharper; by the same way at any frame rate.
void WeaponFuAttackNor::Turn(float seconds) {
    Vector3 way = trackMonster->targetPoint() - transform().position();
    float part = std::min(nearDis / std::max(way.Length(), 0.01f), 1.0f);
    part = 1 - std::pow(1 - part, seconds * 60);
    transform().rotation(Quaternion::Slerp(transform().rotation(), Quaternion::LookRotation(way), part));
}

void WeaponFuAttackNor::OnAfterFrame() {
    if (!flying) return;
    Vector3 hand = transform().position();  // at first the way from the eyes to it, which may lie aslant
    if (!(lastPositon == hand) && Passes(hand)) return ObjectPool::ReturnToPool(this);
    float seconds = TimeHelper::deltaTime();
    if (trackMonster) Turn(seconds);
    Vector3 here = transform().position() + transform().forward() * (speed * seconds);
    transform().position(here);
    if (Passes(here) || (here - startPostion).Length() >= attackRange) ObjectPool::ReturnToPool(this);
}

bool WeaponFuAttackNor::Passes(const Vector3& here) {
    Vector3 way = here - lastPositon;
    RaycastHit hit;
    bool ends = Physics::Raycast({lastPositon, way.Normalized()}, way.Length(), hit, MaskLayer::PlayerShot) &&
                Meet(hit);
    lastPositon = here;
    return ends;
}

bool WeaponFuAttackNor::Meet(const RaycastHit& hit) {
    if (!IsOver()) weapon->HitSomething(hit.point);
    auto target = hit.collider->sceneObject().GetComponent<IHurtObject>();
    if (target && !IsOver() && !weapon->Strike(target, hit.point, lastPositon)) return true;
    if (!hitEffectName.empty()) {
        Vector3 outward = Quaternion::LookRotation(hit.normal).EulerAngles();
        EffectPlay::Play(hitEffectName, hit.point + hit.normal * 0.1f, outward);
    }
    return !target || target->hurtDestroy();
}
