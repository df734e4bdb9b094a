#pragma once

#include "engine/math/Shapes.h"
#include "engine/render/Trail.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/space/LineTrack.h"
#include "framework/core/space/MaskLayer.h"
#include "game/flow/IHurtObject.h"
#include "game/player/PlayerDamage.h"

class AttackMonster;

// What a projectile asks of the skill that sent it, and keeps until it is gone.
class IRemoteSkill {
public:
    virtual ~IRemoteSkill() = default;
    virtual float flySp() const = 0;  // metres a second
    virtual const Bounds& damageBound() const = 0;
    virtual float returnTime() const = 0;  // seconds that it lives
    virtual Ref<AttackMonster> monster() const = 0;
    virtual PlayerDamage GetDamage(int index) const = 0;
};

// Something on its way to the player. It goes back to its pool once it has struck him or something solid, or
// lived long enough.
class Projectile : public Component, public IPoolObject {
    LAMPLIT_OBJECT(Projectile, (Component))

public:
    unsigned obstacal = MaskLayer::obstacal;  // layers that stop it
    float returnTime = 5;
    bool isFire = false;  // it flies
    float flyTime = 0;
    Pin<IRemoteSkill> skill;
    Bounds damageBounds;

    void OnPhysicsStep() override;
    void OnGetObjectFromPool() override { isFire = true; }
    void ReturnToPool() override;

protected:
    void Begin(const Vector3& from, IRemoteSkill& skill);  // there, and seen
    virtual void Fly(float seconds) = 0;
    virtual void Burst() {}
    bool StrikePlayer();
    bool MeetsObstacal(const Vector3& way, float distance) const;
    void End(bool bursts);
};

// Flies straight on, or along a track.
class FlyingObject : public Projectile {
    LAMPLIT_OBJECT(FlyingObject, (Projectile))

public:
    Vector3 dir;
    Pin<LineTrack> track;

    void Launch(const Vector3& from, const Vector3& way, IRemoteSkill& skill);

protected:
    virtual bool isAlive() const;  // it needs somebody to strike, and whoever sent it
    void Fly(float seconds) override;
};

// Follows something wherever it goes.
class FollowFlyingObject : public Projectile {
    LAMPLIT_OBJECT(FollowFlyingObject, (Projectile))

public:
    Ref<ITarget> target;
    Vector3 offset;  // from its middle

    void Launch(const Vector3& from, const Ref<ITarget>& target, const Vector3& offset, IRemoteSkill& skill);

protected:
    void Fly(float seconds) override;
};

// What comes out from under the woman's veil, in an arc over the point that it is aimed at.
class YiKouTan : public FlyingObject {
    LAMPLIT_OBJECT(YiKouTan, (FlyingObject))

public:
    void Launch(const Vector3& from, const Vector3& aimPoint, const Curve& height, IRemoteSkill& skill);

protected:
    bool isAlive() const override;
};

// Stays where it came to be for a while, and then goes.
class WaitingObject : public FlyingObject {
    LAMPLIT_OBJECT(WaitingObject, (FlyingObject))

public:
    float delayFireTime = 0, fireCurrTime = 0;

    void OnPhysicsStep() override;
    void OnGetObjectFromPool() override {}  // not yet
    void ReturnToPool() override;

protected:
    virtual void Wait(float seconds) {}
};

// A piece of the governor's dark. As long as it waits, it looks at the player.
class FogAttack : public WaitingObject {
    LAMPLIT_OBJECT(FogAttack, (WaitingObject))

public:
    Vector3 chaseOffset;  // from his middle to what it aims at

protected:
    void Wait(float seconds) override;
    void Burst() override;
};

namespace MT {

// The umbrella that hooks souls. It spins, faster once it is on its way.
class GouhunSan : public WaitingObject {
    LAMPLIT_OBJECT(GouhunSan, (WaitingObject), san, rotateSpeed)

public:
    Ref<Transform> san;
    float rotateSpeed = 180;  // degrees a second

    void OnPhysicsStep() override;
};

// A soul that the White one has taken. Whoever hits it sets it free.
class Ghost : public FollowFlyingObject, public IHurtObject, public IAimObject {
    LAMPLIT_OBJECT(Ghost, (FollowFlyingObject), material)

public:
    Hurtmaterial material = Hurtmaterial::Paper;

    Hurtmaterial hurtMaterial() const override { return material; }
    Transform& transform() const override { return Component::transform(); }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;

protected:
    void Burst() override;
};

}  // namespace MT

// A grudge. Each hit leaves less of it, until nothing is left.
class YuanQi : public FollowFlyingObject, public IHurtObject, public IAimObject {
    LAMPLIT_OBJECT(YuanQi, (FollowFlyingObject), material)

public:
    int remainShotCount = 3, currShotCount = 0;
    float scale = 0.5f;  // with each
    Hurtmaterial material = Hurtmaterial::Paper;

    void OnGetObjectFromPool() override;
    Hurtmaterial hurtMaterial() const override { return material; }
    Transform& transform() const override { return Component::transform(); }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;
};
