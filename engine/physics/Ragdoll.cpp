/*
 * Turns a puppet's bodies into jointed, falling limbs and back. Fall notes how they stood, frees
 * them by Hold and links each to the next above by Join; after each frame the places Bullet found
 * are blended over the animated ones. StandUp takes the joints away, holds the limbs again and
 * restores their pose. While a limb's solid names this as its puppet, Solid::Follow leaves it
 * where Bullet has it.
 */
#include "engine/physics/Ragdoll.h"

#include <algorithm>

#include "engine/math/Scalar.h"
#include "engine/physics/Solid.h"
#include "engine/time/Time.h"

namespace Engine {

Ragdoll::Ragdoll() = default;
Ragdoll::~Ragdoll() {
    // Bullet's world holds plain pointers to the joints, so they must leave it before they are
    // freed.
    Loosen();
}

void Ragdoll::state(RagdollState value) {
    // Between Dead and Frozen neither branch below runs: the limbs keep their bodies and joints,
    // and OnAfterFrame goes by the new state.
    if (value == now) return;
    bool stood = now == RagdollState::Active;
    now = value;
    if (value == RagdollState::Active)
        StandUp();
    else if (stood)
        Fall();
}

// The body first, or its colliders would join the next one above.
static void Switch(RigidBody& body, bool on) {
    body.enabled(on);
    for (auto& component : body.sceneObject().components())
        if (auto* collider = dynamic_cast<Collider*>(component.Get())) collider->enabled(on);
}

void Ragdoll::Hold(bool kinematic) {
    for (auto& limb : limbs) {
        if (!limb.body) continue;
        // Set before the body is built anew, as Rebuild reads these fields.
        limb.body->kinematic = kinematic;
        limb.body->gravity = true;
        if (limb.isLent)
            Switch(*limb.body, !kinematic);
        else
            limb.body->Rebuild();
        // Each rebuild makes a new Solid that knows of no puppet, so it is told again.
        if (limb.body->solid) limb.body->solid->puppet = this;
    }
}

void Ragdoll::Fall() {
    rests = false;
    falling = still = 0;
    for (auto& body : sceneObject().GetComponentsInChildren<RigidBody>()) {
        Transform& at = body->transform();
        limbs.push_back(
            {body, !body->enabled(), at.localPosition(), at.localScale(), at.localRotation(), {}, {}});
    }
    // Joints need the limbs' solids, so all are freed first, and those left without a solid are
    // dropped before any Join.
    Hold(false);
    std::erase_if(limbs, [](auto& limb) {
        if (!limb.body->solid) limb.body->kinematic = true;  // nothing of it can fall
        return !limb.body->solid;
    });
    for (auto& limb : limbs) {
        limb.body->solid->bullet->setFriction(1.5f);  // on stairs, too
        Join(*limb.body);
    }
}

void Ragdoll::StandUp() {
    Loosen();
    Hold(true);
    for (auto& limb : limbs) {  // no clip moves all of it
        if (!limb.body) continue;
        Transform& transform = limb.body->transform();
        transform.localPosition(limb.stoodAt);
        transform.localRotation(limb.stood);
        transform.localScale(limb.scale);
    }
    limbs.clear();
}

void Ragdoll::Join(RigidBody& limb) {
    SceneObject* parent = limb.sceneObject().parent();
    auto above = parent ? parent->GetComponentInParent<RigidBody>() : Ref<RigidBody>();
    // The topmost limb finds no other of this puppet above it and hangs on nothing.
    if (!above || !above->solid || above->solid->puppet != this) return;
    btRigidBody &inner = *limb.solid->bullet, &outer = *above->solid->bullet;
    Vector3 at = limb.transform().position();
    // Both frames lie at the limb's own point, one turned like its parent, the other like the limb
    // itself. The joint's angles are thus the limb's local turn, and the limits count from no turn
    // at all, not from the pose at the fall.
    auto joint = std::make_unique<btGeneric6DofSpring2Constraint>(
        outer, inner, outer.getWorldTransform().inverse() * PlaceAt(at, parent->transform().rotation()),
        inner.getWorldTransform().inverse() * PlaceAt(at, limb.transform().rotation()));
    auto given = limb.sceneObject().GetComponent<Joint>();
    const Joint usual, &gives = given ? *given : usual;
    // Bullet counts them the other way round.
    joint->setAngularLowerLimit(btVector3(-gives.bend.y, -gives.twist, -gives.side) * toRadians);
    // With the sign turned, the ends of the bend change places: -10 to 120 becomes -120 to 10.
    joint->setAngularUpperLimit(btVector3(-gives.bend.x, gives.twist, gives.side) * toRadians);
    // True keeps the two linked bodies from colliding and also lists the joint with both, which is
    // how Solid::Remove finds it.
    Solid::world().addConstraint(joint.get(), true);
    // Standing straight it might stay in balance: its joints give way.
    float limp = (gives.bend.x + gives.bend.y) / 2 * toRadians * 4;
    // Four times the middle of the bend, per second: -10 to 120 gives 55 degrees, so about 3.8
    // radians a second. An even bend such as the usual one gives none.
    inner.setAngularVelocity(ToBullet(parent->transform().right() * limp));
    joints.push_back(std::move(joint));
}

void Ragdoll::Loosen() {
    for (auto& joint : joints)
        if (joint->isEnabled()) Solid::world().removeConstraint(joint.get());  // else a limb took it along
    joints.clear();
}

// Compares squares: faster than 0.2 metres or 1 radian a second.
static bool Moves(const btRigidBody& body) {
    return body.getLinearVelocity().length2() > 0.04f || body.getAngularVelocity().length2() > 1;
}

void Ragdoll::OnAfterFrame() {
    if (now == RagdollState::Active) return;
    bool moves = false;
    float weight = Clamp01(mappingWeight);
    for (auto& limb : limbs) {
        if (!limb.body) continue;
        // Once at rest there is no solid any more; the last place noted is still laid over the
        // animation below.
        if (auto& solid = limb.body->solid) {
            // Damping grows with the time fallen: after one second 0.4 for moving and 0.7 for
            // turning, after 2.5 seconds both are 1.
            solid->WherePutDown(limb.position, limb.rotation);
            // Ever less freely, or some joint might tremble for ever.
            solid->bullet->setDamping(Clamp01(falling * 0.4f), Clamp01(0.5f + falling * 0.2f));
            moves |= Moves(*solid->bullet);
        }
        Transform& transform = limb.body->transform();
        transform.localScale(Vector3::Lerp(transform.localScale(), limb.scale, weight));
        transform.position(Vector3::Lerp(transform.position(), limb.position, weight));
        transform.rotation(Quaternion::Slerp(transform.rotation(), limb.rotation, weight));
    }
    falling += Time::deltaTime();
    still = moves ? 0 : still + Time::deltaTime();
    // One quiet moment, as at the top of a bounce, is not enough: all limbs must be slow for more
    // than 0.2 seconds on end.
    if (now == RagdollState::Frozen && !rests && still > 0.2f) {
        rests = true;
        Loosen();
        Hold(true);
    }
}

}  // namespace Engine
