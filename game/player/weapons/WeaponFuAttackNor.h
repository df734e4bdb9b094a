#pragma once

#include "engine/physics/Physics.h"
#include "engine/render/Trail.h"
#include "framework/core/IPoolObject.h"
#include "game/player/weapons/Weapon.h"

// A thrown talisman on its way. It costs the player's energy when it leaves the hand.
class WeaponFuAttackNor : public Component, public IPoolObject {
    LAMPLIT_OBJECT(WeaponFuAttackNor, (Component), speed, trailRenderers, hitEffectName)

public:
    float speed = 10;  // metres a second
    std::vector<Ref<Trail>> trailRenderers;
    std::string hitEffectName;

    void Fire(const Vector3& target, const Ref<Weapon>& weapon);
    void OnAfterFrame() override;
    void ReturnToPool() override { flying = false; }

private:
    bool Strike(const RaycastHit& hit);  // false: it flies on

    Ref<Weapon> weapon;
    bool flying = false;
    float attackRange = 10;
    Vector3 lastPositon, startPostion;
};
