#pragma once

#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Method.h"
#include "framework/core/loading/IPoolObject.h"
#include "game/monsters/AttackMonster.h"
#include "game/player/PlayerDamage.h"

class MonsterSkill;

// Hurts the player again and again for as long as he is inside.
class HurtZone : public Component {
    LAMPLIT_OBJECT(HurtZone, (Component), hurtInterval)

public:
    float hurtInterval = 0.3f;  // seconds
    float time = 0;             // since he was last hurt; outside it stands still
    bool hasPlayer = false;

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnFrame() override;
    void OnDisabled() override { SetInside(false); }  // nobody would tell that he left

protected:
    virtual void SetInside(bool inside) { hasPlayer = inside; }
    virtual bool CanHurt() const { return true; }
    virtual void Hurt() = 0;
};

// Fog that takes a part of the player's health.
class PrisonFog : public HurtZone {
    LAMPLIT_OBJECT(PrisonFog, (HurtZone), exitTime)

public:
    int exitTime = 1;  // so many times, and he is dead

protected:
    void SetInside(bool inside) override;
    bool CanHurt() const override;
    void Hurt() override;
};

// What is only there while the column is.
class MonkeyLookAtPlayer : public Component {
    LAMPLIT_OBJECT(MonkeyLookAtPlayer, (Component), lookatPosition)

public:
    Vector3 lookatPosition;
};

// The old monkey's column of water.
class EWWaterZhu : public HurtZone {
    LAMPLIT_OBJECT(EWWaterZhu, (HurtZone), damage, attackType, ik)

public:
    float damage = 0;
    int attackType = 0;
    Ref<MonkeyLookAtPlayer> ik;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    void Hurt() override;
};

// Strikes the player when he touches it.
class Prison : public Component {
    LAMPLIT_OBJECT(Prison, (Component), monster)

public:
    Ref<AttackMonster> monster;  // whose it is
    PlayerDamage damage;

    void OnTriggerEnter(Collider& other) override;
};

// A cage of threads that fades away after a while.
class CL2PrisonCenter : public Component, public IPoolObject {
    LAMPLIT_OBJECT(CL2PrisonCenter, (Component), renders)

public:
    std::vector<Ref<MeshRenderer>> renders;

    float percent() const { return _percent; }
    void percent(float visible);  // 1 all of it, 0 nothing
    Method StartHurt(float duationTime, MonsterSkill& skill);
    void ReturnToPool() override;

private:
    float _percent = 1;
};

// Pushes the player away; it doesn't hurt.
class HamerHurtPlayer : public Component {
    LAMPLIT_OBJECT(HamerHurtPlayer, (Component), addForce, force)

public:
    bool addForce = true;
    float force = 0;

    void OnTriggerEnter(Collider& other) override;
};

// Stops what is thrown at its bearer.
class WhiteSanDun : public Component, public IHurtObject {
    LAMPLIT_OBJECT(WhiteSanDun, (Component))

public:
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Stone; }
    Transform& transform() const override { return Component::transform(); }
    Damage& OnHurt(const Ref<ITarget>&, Damage& damage) override { return damage; }
};
