#pragma once

#include "engine/physics/RigidBody.h"
#include "game/flow/IHurtObject.h"
#include "game/flow/IMonster.h"

class AttackMonster;

// A part of a monster's body that can be hit: one collider.
class MonsterPart : public Component,
                    public IMonsterPart,
                    public IHurtObject,
                    public ITarget,
                    public IAimObject {
    LAMPLIT_OBJECT(MonsterPart, (Component), partDir, bloodParent)

public:
    Ref<AttackMonster> monster;  // above it
    MonsterDir partDir = MonsterDir::Mid;
    Ref<Transform> bloodParent;  // where it tears off, and where its marks hang

    Ref<IMonster> owner() const override;
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;
    Hurtmaterial hurtMaterial() const override;  // what no blow hurts now sounds and looks hard
    Ref<RigidBody> rig() const;  // that a fatal blow pushes: the limb, or what it was torn off
    void EditorInit(const Ref<AttackMonster>& owner) { monster = owner; }

    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return transform().position(); }
    bool isVisiable() const override { return true; }

    void OnCreated() override;
};

class HeadPart : public MonsterPart {
    LAMPLIT_OBJECT(HeadPart, (MonsterPart), force)

public:
    float force = 0;
    MonsterPartType partType() const override { return MonsterPartType::Head; }
};
class BodyPart : public MonsterPart {
    LAMPLIT_OBJECT(BodyPart, (MonsterPart))

public:
    MonsterPartType partType() const override { return MonsterPartType::Body; }
};
class ArmPart : public MonsterPart {
    LAMPLIT_OBJECT(ArmPart, (MonsterPart))

public:
    MonsterPartType partType() const override { return MonsterPartType::Arm; }
};
class LegPart : public MonsterPart {
    LAMPLIT_OBJECT(LegPart, (MonsterPart))

public:
    MonsterPartType partType() const override { return MonsterPartType::Leg; }
};
