#include "engine/physics/Ragdoll.h"

#include <algorithm>

#include "engine/math/Scalar.h"
#include "engine/physics/Solid.h"
#include "engine/time/Time.h"

namespace Engine {

Ragdoll::Ragdoll() = default;
Ragdoll::~Ragdoll() {
    Loosen();
}

void Ragdoll::state(RagdollState value) {
    if (value == now) return;
    bool fell = now != RagdollState::Active;
    now = value;
    if (value == RagdollState::Active) {
        Loosen();
        Hold(true);
        limbs.clear();
    } else if (!fell) {
        Fall();
    }
}

void Ragdoll::Hold(bool kinematic) {
    for (auto& limb : limbs) {
        if (!limb.body) continue;
        limb.body->kinematic = kinematic;
        limb.body->gravity = true;
        limb.body->Rebuild();
        if (limb.body->solid) limb.body->solid->puppet = this;
    }
}

void Ragdoll::Fall() {
    rests = false;
    falling = 0;
    for (auto& body : sceneObject().GetComponentsInChildren<RigidBody>()) limbs.push_back({body, {}, {}});
    Hold(false);
    std::erase_if(limbs, [](auto& limb) {
        if (!limb.body->solid) limb.body->kinematic = true;  // nothing of it can fall
        return !limb.body->solid;
    });
    for (auto& limb : limbs) {
        SceneObject* parent = limb.body->sceneObject().parent();
        auto above = parent ? parent->GetComponentInParent<RigidBody>() : Ref<RigidBody>();
        if (!above || !above->solid || above->solid->puppet != this) continue;
        btRigidBody &inner = *limb.body->solid->bullet, &outer = *above->solid->bullet;
        btTransform joint = PlaceAt(limb.body->transform().position(), limb.body->transform().rotation());
        auto cone =
            std::make_unique<btConeTwistConstraint>(inner, outer, inner.getWorldTransform().inverse() * joint,
                                                    outer.getWorldTransform().inverse() * joint);
        cone->setLimit(swing * toRadians, swing * toRadians, twist * toRadians);
        Solid::world().addConstraint(cone.get(), true);
        joints.push_back(std::move(cone));
    }
}

void Ragdoll::Loosen() {
    for (auto& joint : joints)
        if (joint->isEnabled()) Solid::world().removeConstraint(joint.get());  // else a limb took it along
    joints.clear();
}

void Ragdoll::OnAfterFrame() {
    if (now == RagdollState::Active) return;
    bool moves = false;
    for (auto& limb : limbs) {
        if (!limb.body) continue;
        if (auto& solid = limb.body->solid) {
            solid->WherePutDown(limb.position, limb.rotation);
            moves |= solid->bullet->isActive();
        }
        float weight = Clamp01(mappingWeight);
        Transform& transform = limb.body->transform();
        transform.position(Vector3::Lerp(transform.position(), limb.position, weight));
        transform.rotation(Quaternion::Slerp(transform.rotation(), limb.rotation, weight));
    }
    constexpr float longest = 6;  // some joint may tremble for ever
    falling += Time::deltaTime();
    if (now == RagdollState::Frozen && !rests && (!moves || falling > longest)) {
        rests = true;
        Loosen();
        Hold(true);
    }
}

}  // namespace Engine
