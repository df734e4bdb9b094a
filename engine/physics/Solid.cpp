#include "engine/physics/Solid.h"

#include <BulletCollision/CollisionDispatch/btGhostObject.h>

#include "engine/math/Scalar.h"
#include "engine/object/Log.h"

namespace Engine {

namespace {

struct Everything {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
};
std::unique_ptr<Everything> everything;

}  // namespace

std::vector<Solid*>& Solid::all() {
    static std::vector<Solid*> solids;
    return solids;
}

btDiscreteDynamicsWorld& Solid::world() {
    if (!everything) {
        everything = std::make_unique<Everything>();
        everything->world.setGravity({0, -9.81f, 0});
    }
    return everything->world;
}

void Solid::EndWorld() { everything.reset(); }

Solid::Solid(Collider& collider) : owner(&collider.sceneObject()), compound(std::make_unique<btCompoundShape>()) {
    trigger = collider.isTrigger;
    scenery = true;
    scale = owner->transform().lossyScale();
    Add(collider, *compound);
    Enter(0);
}

Solid::Solid(RigidBody& body, const std::vector<Collider*>& parts) : owner(&body.sceneObject()), compound(std::make_unique<btCompoundShape>()) {
    scale = owner->transform().lossyScale();
    trigger = !parts.empty();
    for (Collider* part : parts) {
        trigger &= part->isTrigger;
        Add(*part, *compound);
    }
    Enter(body.kinematic ? 0 : std::max(body.mass, 0.001f));
    bullet->setFriction(body.friction);
    bullet->setRestitution(body.bounce);
    bullet->setDamping(body.drag, body.drag);
    if (!body.gravity) bullet->setFlags(bullet->getFlags() | BT_DISABLE_WORLD_GRAVITY), bullet->setGravity({0, 0, 0});
    if (body.kinematic) {
        bullet->setCollisionFlags(bullet->getCollisionFlags() | btCollisionObject::CF_KINEMATIC_OBJECT);
        bullet->setActivationState(DISABLE_DEACTIVATION);
    }
}

Solid::~Solid() { Remove(); }

void Solid::Add(Collider& collider, btCompoundShape& whole) {
    Vector3 size = collider.transform().lossyScale();
    size = {std::abs(size.x), std::abs(size.y), std::abs(size.z)};
    btCollisionShape* shape = collider.MakeShape({std::max(size.x, 1e-3f), std::max(size.y, 1e-3f), std::max(size.z, 1e-3f)});
    if (!shape) {
        Log::Error(collider.sceneObject().Path(), ": its collider has no form, a small box stands in");
        shape = new btBoxShape({0.1f, 0.1f, 0.1f});
    }
    shapes.emplace_back(shape);
    // Placed as it stands now, seen from the body.
    Transform &outer = owner->transform(), &inner = collider.transform();
    Quaternion back = outer.rotation().Inverse();
    Vector3 at = back * (inner.TransformPoint(collider.center) - outer.position());
    whole.addChildShape(PlaceAt(at, back * inner.rotation()), shape);
    colliders.push_back(Ref<Collider>(collider));
}

btTransform Solid::Place() const { return PlaceAt(owner->transform().position(), owner->transform().rotation()); }

int Solid::layer() const { return owner->layer; }

void Solid::Enter(float mass) {
    btVector3 inertia(0, 0, 0);
    if (mass > 0) compound->calculateLocalInertia(mass, inertia);
    btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, compound.get(), inertia);
    info.m_startWorldTransform = Place();
    bullet = std::make_unique<btRigidBody>(info);
    bullet->setUserPointer(this);
    if (trigger) bullet->setCollisionFlags(bullet->getCollisionFlags() | btCollisionObject::CF_NO_CONTACT_RESPONSE);
    if (mass > 0) {  // small quick things don't pass through walls
        bullet->setCcdMotionThreshold(0.15f);
        bullet->setCcdSweptSphereRadius(0.05f);
    }
    seen = owner->transform().changes();
    // The layer decides who meets whom; questions pass every layer's filter by their own mask.
    world().addRigidBody(bullet.get(), int(1u << layer()), int(LayersThatMeet(layer())));
    all().push_back(this);
}

void Solid::Remove() {
    if (!bullet) return;
    if (everything) world().removeRigidBody(bullet.get());
    std::erase(all(), this);
    bullet.reset();
}

void Solid::Follow() {
    Transform& transform = owner->transform();
    if (seen == transform.changes()) return;
    seen = transform.changes();
    btTransform place = Place();
    bullet->setWorldTransform(place);
    bullet->setInterpolationWorldTransform(place);
    world().updateSingleAabb(bullet.get());
    if (!bullet->isStaticOrKinematicObject()) bullet->activate();
}

void Solid::WriteBack() {
    if (bullet->isStaticOrKinematicObject() || !bullet->isActive()) return;
    const btTransform& place = bullet->getWorldTransform();
    owner->transform().position(FromBullet(place.getOrigin()));
    owner->transform().rotation(FromBullet(place.getRotation()));
    owner->transform().localToWorld();  // read now, so that the next change is told from this one
    seen = owner->transform().changes();
}

Collider* Solid::ColliderAt(int child) const {
    size_t index = child >= 0 && size_t(child) < colliders.size() ? size_t(child) : 0;
    return colliders.empty() ? nullptr : colliders[index].Raw();
}

Ref<RigidBody> Collider::body() const { return sceneObject().GetComponentInParent<RigidBody>(); }

void Collider::OnEnabled() {
    auto rigid = body();
    if (rigid && rigid->isActiveAndEnabled()) rigid->Rebuild();
    else solid = New<Solid>(*this);
}

void Collider::OnDisabled() {
    if (solid) solid->Remove();
    solid = nullptr;
    if (auto rigid = body(); rigid && rigid->isActiveAndEnabled()) rigid->Rebuild();
}

void Collider::Rebuild() {
    if (!isActiveAndEnabled()) return;
    OnDisabled();
    OnEnabled();
}

void RigidBody::OnEnabled() { Rebuild(); }

void RigidBody::OnDisabled() {
    if (solid) solid->Remove();
    solid = nullptr;
    for (auto& collider : sceneObject().GetComponentsInChildren<Collider>())
        if (collider->isActiveAndEnabled() && !collider->solid) collider->solid = New<Solid>(*collider);
}

void RigidBody::Rebuild() {
    std::vector<Collider*> parts;
    for (auto& collider : sceneObject().GetComponentsInChildren<Collider>()) {
        if (!collider->isActiveAndEnabled() || collider->body().Get() != this) continue;
        if (collider->solid) collider->solid->Remove(), collider->solid = nullptr;
        parts.push_back(collider.Get());
    }
    Vector3 moving = velocity();
    if (solid) solid->Remove();
    solid = nullptr;
    if (parts.empty()) return;
    solid = New<Solid>(*this, parts);
    velocity(moving);
}

void RigidBody::Kinematic(bool value) {
    if (value == kinematic) return;
    kinematic = value;
    if (isActiveAndEnabled()) Rebuild();
}

Vector3 RigidBody::velocity() const { return solid && solid->bullet ? FromBullet(solid->bullet->getLinearVelocity()) : Vector3{}; }

void RigidBody::velocity(const Vector3& value) {
    if (!solid || kinematic) return;
    solid->bullet->setLinearVelocity(ToBullet(value));
    solid->bullet->activate();
}

void RigidBody::AddForce(const Vector3& newton) {
    if (!solid || kinematic) return;
    solid->bullet->applyCentralForce(ToBullet(newton));
    solid->bullet->activate();
}

void RigidBody::AddImpulse(const Vector3& impulse) { AddImpulse(impulse, transform().position()); }

void RigidBody::AddImpulse(const Vector3& impulse, const Vector3& at) {
    if (!solid || kinematic) return;
    solid->bullet->applyImpulse(ToBullet(impulse), ToBullet(at - transform().position()));
    solid->bullet->activate();
}

void RigidBody::AddExplosion(float impulse, const Vector3& center, float radius) {
    Vector3 way = transform().position() - center;
    float distance = way.Length();
    if (distance >= radius) return;
    AddImpulse((distance > 1e-4f ? way / distance : Vector3::up) * (impulse * (1 - distance / radius)));
}

btCollisionShape* BoxCollider::MakeShape(const Vector3& scale) const {
    if (size.x <= 0 || size.y <= 0 || size.z <= 0) return nullptr;
    auto* box = new btBoxShape(ToBullet(size * scale * 0.5f));
    box->setMargin(std::min({0.02f, size.x * scale.x * 0.2f, size.y * scale.y * 0.2f, size.z * scale.z * 0.2f}));
    return box;
}

btCollisionShape* SphereCollider::MakeShape(const Vector3& scale) const {
    return radius > 0 ? new btSphereShape(radius * std::max({scale.x, scale.y, scale.z})) : nullptr;
}

btCollisionShape* CapsuleCollider::MakeShape(const Vector3& scale) const {
    float r = radius * std::max(scale.x, scale.z);
    return r > 0 ? new btCapsuleShape(r, std::max(0.0f, height * scale.y - 2 * r)) : nullptr;
}

btCollisionShape* MeshCollider::MakeShape(const Vector3& scale) const {
    auto corners = Triangles();
    if (corners.size() < 3) return nullptr;
    if (convex) {
        auto* hull = new btConvexHullShape;
        for (size_t i = 0; i < corners.size(); i++) hull->addPoint(ToBullet(corners[i] * scale), false);
        hull->recalcLocalAabb();
        hull->optimizeConvexHull();
        return hull;
    }
    struct OwnMesh : btBvhTriangleMeshShape {
        std::unique_ptr<btTriangleMesh> triangles;
        OwnMesh(std::unique_ptr<btTriangleMesh> mesh) : btBvhTriangleMeshShape(mesh.get(), true), triangles(std::move(mesh)) {}
    };
    auto triangles = std::make_unique<btTriangleMesh>();
    for (size_t i = 0; i + 2 < corners.size(); i += 3) triangles->addTriangle(ToBullet(corners[i] * scale), ToBullet(corners[i + 1] * scale), ToBullet(corners[i + 2] * scale));
    return new OwnMesh(std::move(triangles));
}

std::vector<Vector3> BoxCollider::Triangles() const {
    static const int faces[6][4] = {{0, 1, 3, 2}, {4, 6, 7, 5}, {0, 4, 5, 1}, {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 5, 7, 3}};
    std::vector<Vector3> corners;
    auto corner = [&](int i) { return center + Vector3{i & 4 ? size.x : -size.x, i & 2 ? size.y : -size.y, i & 1 ? size.z : -size.z} * 0.5f; };
    for (auto& f : faces)
        for (int i : {0, 1, 2, 0, 2, 3}) corners.push_back(corner(f[i]));
    return corners;
}

std::vector<Vector3> CapsuleCollider::Triangles() const {  // as a prism of eight sides, enough to walk around
    std::vector<Vector3> corners;
    auto at = [&](int i, float y) { float a = 2 * pi * float(i) / 8; return center + Vector3{std::sin(a) * radius, y, std::cos(a) * radius}; };
    float h = height / 2;
    for (int i = 0; i < 8; i++)
        for (auto& p : {at(i, -h), at(i + 1, -h), at(i + 1, h), at(i, -h), at(i + 1, h), at(i, h), at(i, h), at(i + 1, h), center + Vector3{0, h, 0}}) corners.push_back(p);
    return corners;
}

std::vector<Vector3> MeshCollider::Triangles() const {
    std::vector<Vector3> corners;
    if (mesh)
        for (auto& section : mesh->sections)
            for (uint32_t index : section.indices) corners.push_back(center + section.vertices[index].position);
    return corners;
}

}  // namespace Engine
