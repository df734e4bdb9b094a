#pragma once

#include "engine/animation/Animator.h"
#include "engine/navigation/NavAgent.h"
#include "game/flow/IHurtObject.h"
#include "game/props/PropsBase.h"

LAMPLIT_DEFINE_ENUM(CrabStatus, Idle, Run, Dead)

// Where crabs wander, in the world.
class CrabBounds : public Component {
    LAMPLIT_OBJECT(CrabBounds, (Component), bounds)

public:
    Bounds bounds;
};

// Runs here and there in its box, and dies of any blow.
class Crab : public Component, public IHurtObject {
    LAMPLIT_OBJECT(Crab, (Component), crabAnim, agent, moveBounds, material)

public:
    CrabStatus status = CrabStatus::Idle;
    Ref<Animator> crabAnim;
    Ref<NavAgent> agent;
    Ref<CrabBounds> moveBounds;
    Hurtmaterial material = Hurtmaterial::Meat;
    float runtime = 0, randomTime = 4;       // seconds run, and to run
    float idleTime = 0, idleRandomTime = 2;  // and the same of its rest
    Vector3 randomStartPosition;

    void Init();  // begins a run

    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return material; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;

    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    Method Begin();
    void Run();
    Vector3 Destination();
};

// Takes off when the player comes near.
class Crow : public PropsBase {
    LAMPLIT_OBJECT(Crow, (PropsBase), flyTime, flyAngle)

public:
    float flyTime = 10;     // seconds
    float flyAngle = 0.6f;  // how steeply, for each metre ahead
    bool canInteractive() const override { return false; }
    int ActiveLayer() const override { return MaskLayer::Crow; }

    void Fly();
    void Dead();
    void Resets();  // to where it sat
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<Animator> _animator;
    Vector3 startPos;
    Quaternion startRot;
};

// The crow's body, as weapons meet it.
class CrowHurt : public Component, public IHurtObject {
    LAMPLIT_OBJECT(CrowHurt, (Component), stops, material)

public:
    bool stops = true;  // a talisman
    Hurtmaterial material = Hurtmaterial::Meat;
    bool hurtDestroy() const override { return stops; }
    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return material; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;
};
