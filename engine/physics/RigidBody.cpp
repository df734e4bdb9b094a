/*
 * Gathers the colliders that belong to a body into one free Solid and hands pushes on to it. A
 * kinematic body has no Solid of its own, as each of its colliders gets one, and pushes on it do
 * nothing. Pushes go through Free, which rebuilds the body first if its fields have changed.
 */
#include "engine/physics/RigidBody.h"

#include "engine/physics/Solid.h"

namespace Engine {

void RigidBody::OnEnabled() {
    Rebuild();
}

void RigidBody::OnDisabled() {
    if (solid) solid->Remove();
    solid = nullptr;
    // On an object that stays active, the colliders must find a new carrier: a body further up, or
    // none, which makes them scenery.
    if (!sceneObject().activeInHierarchy()) return;
    for (auto& collider : sceneObject().GetComponentsInChildren<Collider>()) collider->Rebuild();
}

void RigidBody::Rebuild() {
    built = settings();
    // The new Solid would start at rest, so the speed is carried over; the spin is not.
    Vector3 moving = solid ? FromBullet(solid->bullet->getLinearVelocity()) : Vector3{};
    if (solid) solid->Remove();
    solid = nullptr;
    std::vector<Collider*> parts;
    for (auto& collider : sceneObject().GetComponentsInChildren<Collider>()) {
        // Colliders below a nearer body that is switched on belong to that one.
        if (!collider->isActiveAndEnabled() || collider->body().Get() != this) continue;
        if (collider->solid) collider->solid->Remove();
        collider->solid = nullptr;
        if (kinematic || collider->isTrigger)
            collider->solid = New<Solid>(*collider);
        else
            parts.push_back(collider.Get());
    }
    if (parts.empty()) return;
    solid = New<Solid>(*this, parts);
    solid->bullet->setLinearVelocity(ToBullet(moving));
}

Solid* RigidBody::Free() {
    if (isActiveAndEnabled() && built != settings()) Rebuild();
    if (solid) solid->bullet->activate();
    return solid.Get();
}

Vector3 RigidBody::velocity() const {
    return solid ? FromBullet(solid->bullet->getLinearVelocity()) : Vector3{};
}

void RigidBody::velocity(const Vector3& value) {
    if (Solid* free = Free()) free->bullet->setLinearVelocity(ToBullet(value));
}

void RigidBody::AddForce(const Vector3& force) {
    if (Solid* free = Free()) free->bullet->applyCentralForce(ToBullet(force));
}

void RigidBody::AddForce(const Vector3& force, const Vector3& at) {
    // Bullet wants the lever from the centre of mass, not a place in the world.
    if (Solid* free = Free())
        free->bullet->applyForce(ToBullet(force), ToBullet(at) - free->bullet->getCenterOfMassPosition());
}

void RigidBody::AddExplosionForce(float force, const Vector3& from, float radius) {
    Solid* free = Free();
    if (!free) return;
    Vector3 way = FromBullet(free->bullet->getCenterOfMassPosition()) - from;
    float distance = way.Length();
    // Fades evenly to nothing at the edge: force 100 and radius 4 leave 75 at distance 1. At the
    // very centre there is no direction, so it pushes up.
    if (distance < radius)
        AddForce((distance > 1e-4f ? way / distance : Vector3::up) * (force * (1 - distance / radius)));
}

}  // namespace Engine
