#pragma once

#include "engine/physics/Physics.h"
#include "engine/render/Trail.h"
#include "game/player/weapons/WeaponFuAttack.h"

// A thrown talisman on its way. It may follow a monster.
class WeaponFuAttackNor : public WeaponFuAttack {
    LAMPLIT_OBJECT(WeaponFuAttackNor, (WeaponFuAttack), speed, nearDis, trailRenderers, hitEffectName)

public:
    float speed = 10;      // metres a second
    float nearDis = 0.5f;  // how sharply it turns
    std::vector<Ref<Trail>> trailRenderers;
    std::string hitEffectName;
    bool isTrack = false;  // these two by the weapon, before it is fired
    float trackDot = 0;

    WeaponFuAttackNor() { cost = 1; }
    void Fire(const Vector3& target, const Ref<Weapon>& thrower) override;
    void OnAfterFrame() override;
    void ReturnToPool() override;

private:
    Ref<IMonster> NearestVisible() const;
    void Turn(float seconds);
    bool Passes(const Vector3& here);  // true: what it met on the way there ends it
    bool Meet(const RaycastHit& hit);  // false: it flies on

    Ref<IMonster> trackMonster;
    bool flying = false;
    float attackRange = 10;
    Vector3 lastPositon, startPostion;
};
