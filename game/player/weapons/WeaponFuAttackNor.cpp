#include "game/player/weapons/WeaponFuAttackNor.h"

#include <cmath>

#include "engine/physics/Collider.h"
#include "framework/core/EventKeys.h"
#include "framework/core/MaskLayer.h"
#include "framework/core/ObjectPool.h"
#include "framework/core/TimeHelper.h"
#include "framework/kit/EffectPlay.h"
#include "game/player/Player.h"

void WeaponFuAttackNor::Fire(const Vector3& target, const Ref<Weapon>& thrower) {
    Player::player->ChangeEnergy(-thrower->attackExpend);
    weapon = thrower;
    attackRange = thrower->weaponAttribute.RangeRate;
    lastPositon = startPostion = transform().position();
    transform().rotation(Quaternion::LookRotation(target - startPostion));
    for (auto& trail : trailRenderers) trail->Clear();
    flying = true;
}

void WeaponFuAttackNor::OnAfterFrame() {
    if (!flying) return;
    float step = speed * TimeHelper::deltaTime();
    Vector3 forward = transform().forward(), here = transform().position() + forward * step;
    transform().position(here);
    RaycastHit hit;
    bool ends = Physics::Raycast({lastPositon, forward}, 2 * step, hit, MaskLayer::PlayerShot) && Strike(hit);
    if (ends || (here - startPostion).Length() >= attackRange) return ObjectPool::ReturnToPool(this);
    lastPositon = here;
}

bool WeaponFuAttackNor::Strike(const RaycastHit& hit) {
    auto& struck = hit.collider->sceneObject();
    auto target = struck.GetComponent<IHurtObject>();
    auto& player = Player::player;
    if (target && player && weapon) {
        Damage record = player->CreateDamage(*weapon, target, false);
        record.hitPoint = hit.point;
        record.dir = hit.point - lastPositon;
        record.damage = std::ceil(record.damage);
        target->OnHurt(player, record);
        if (record.damage <= 0) return true;
        if (struck.GetComponent<IAimObject>())
            EventCenter::Dispatch(Events::HitMonster, true, Ref<MonsterPart>());
    }
    if (!hitEffectName.empty()) {
        Vector3 outward = Quaternion::LookRotation(hit.normal).EulerAngles();
        EffectPlay::Play(hitEffectName, hit.point + hit.normal * 0.1f, outward);
    }
    return !target || target->hurtDestroy();
}
