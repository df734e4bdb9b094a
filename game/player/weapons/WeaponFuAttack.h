#pragma once

#include "framework/core/loading/IPoolObject.h"
#include "framework/kit/EyeSight.h"
#include "game/flow/IMonster.h"
#include "game/player/weapons/Weapon.h"

// What leaves the hand with a talisman: it comes from a pool, is placed, fired at a point, and goes back by
// itself. It pays its own energy.
class WeaponFuAttack : public Component, public IPoolObject {
    LAMPLIT_OBJECT(WeaponFuAttack, (Component), cost)

public:
    float cost = 2;  // times what a plain throw takes

    virtual void Fire(const Vector3& target, const Ref<Weapon>& thrower);
    void OnDestroyed() override;

protected:
    bool IsOver() const;  // whoever threw it is gone
    // The body of each live monster for which the place is right takes the full charge.
    void StrikeMonsters(const std::function<bool(const IMonster&)>& isThere);

    // What flies: it sets out for a point, and meets what lies on its way, from the eyes on.
    void SetOut(const Vector3& target);
    std::vector<Ref<Collider>> Fly(float distance, const Vector3& size);

    Ref<Weapon> weapon;

private:
    Vector3 lastPlace;
};

// Fire: a ball that flies until it meets anything, and bursts.
class WeaponFuAttackHuo : public WeaponFuAttack {
    LAMPLIT_OBJECT(WeaponFuAttackHuo, (WeaponFuAttack), size, speed, lifeTime, damageRange, scaleK,
                   boomLiftTime, trailObj, effectTrans, boomAudio)

public:
    Vector3 size{1, 1, 1};
    float speed = 10, lifeTime = 10;
    float damageRange = 1;  // across
    float scaleK = 2.8f;    // how large the burst is as it was made
    float boomLiftTime = 3;
    Ref<SceneObject> trailObj;   // while it flies
    Ref<Transform> effectTrans;  // the burst
    std::string boomAudio;

    void Fire(const Vector3& target, const Ref<Weapon>& thrower) override;
    void OnAfterFrame() override;
    void ReturnToPool() override;

private:
    Method Burst();

    bool _playing = false;
    float _flyTime = 0;
};

// Ice: a cone of frost before the player.
class WeaponFuAttackBing : public WeaponFuAttack {
    LAMPLIT_OBJECT(WeaponFuAttackBing, (WeaponFuAttack), volumeNearDis, volumeFarDis, volumeAngle,
                   volumeAspect, liftTime, effectDis, effectTrans)

public:
    float volumeNearDis = 1, volumeFarDis = 5, volumeAngle = 60, volumeAspect = 2;
    float liftTime = 1;
    float effectDis = 0;  // how far ahead the effect stands
    Ref<Transform> effectTrans;

    void Fire(const Vector3& target, const Ref<Weapon>& thrower) override;

private:
    Method Freeze();
    Pin<ConicalEyeSight> attackVolume;
};

// Thunder: strikes from the sky, one after the other.
class WeaponFuAttackDian : public WeaponFuAttack {
    LAMPLIT_OBJECT(WeaponFuAttackDian, (WeaponFuAttack), points, damgeRange, liftTime, attackDelay, downDis,
                   effectPrefab)

public:
    std::vector<Vector3> points;  // seen from the player
    float damgeRange = 5;         // across
    float liftTime = 1, attackDelay = 0.5f;
    float downDis = 2;         // from above each point it looks for the ground
    std::string effectPrefab;  // name of the effect of one strike

    void Fire(const Vector3& target, const Ref<Weapon>& thrower) override;

private:
    Method Strikes();
    void AttackCheck(const Vector3& place);
    std::vector<Ref<IMonster>> hitObjs;
};

// The plain one: paper swords fill a box before the player. It belongs to the hand and stays there.
class WeaponFuPaperJian : public WeaponFuAttack {
    LAMPLIT_OBJECT(WeaponFuPaperJian, (WeaponFuAttack), damageBound, liftTime, attackEffect)

public:
    struct Box {
        LAMPLIT_DESCRIBE(Box, (), center, size)
        Vector3 center{0, 1, 2}, size{2, 2, 4};
    };
    Box damageBound;  // seen from the player
    float liftTime = 1;
    std::string attackEffect;  // name of its effect

    void Fire(const Vector3& target, const Ref<Weapon>& thrower) override;
};

// A paper that flies through monsters and bursts on whatever else it meets.
class WeaponFuPaperTS : public WeaponFuAttack {
    LAMPLIT_OBJECT(WeaponFuPaperTS, (WeaponFuAttack), hitMonsterDestory, size, speed, lifeTime, boomLiftTime,
                   trailObj, boomEffect)

public:
    bool hitMonsterDestory = false;  // bursts on monsters, too
    Vector3 size{1, 1, 1};
    float speed = 10, lifeTime = 10, boomLiftTime = 3;
    Ref<SceneObject> trailObj, boomEffect;

    WeaponFuPaperTS() { cost = 0; }
    void Fire(const Vector3& target, const Ref<Weapon>& thrower) override;
    void OnAfterFrame() override;
    void ReturnToPool() override;

private:
    bool Strike(const Collider& touched);  // true: it ends there
    Method Burst();

    bool flying = false;
    float flyTime = 0;
    std::vector<Ref<IMonster>> hitMonsters;
};
