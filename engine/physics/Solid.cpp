/*
 * Keeps Bullet's world and the scene's objects in step. A Solid is one Bullet body, made of a
 * single collider or of all the solid parts of a free RigidBody; Enter puts it into the world and
 * the list, Remove takes it out of both. FollowObjects carries what objects did to Bullet,
 * WriteBack carries a body's place to its object, and the change count in seen keeps one from
 * answering the other. A Solid whose object changed size is built anew, since its shapes have the
 * scale worked in.
 */
#include "engine/physics/Solid.h"

#include <algorithm>

#include "engine/object/Log.h"
#include "engine/physics/CharacterController.h"

namespace Engine {

namespace {

// Layers are compared at every step, as an object's layer may change while it touches something.
struct Dispatcher : btCollisionDispatcher {
    using btCollisionDispatcher::btCollisionDispatcher;
    // Overlap's probe has no user pointer, so there is no Solid to compare and it has to be let
    // through first. Limbs of one puppet pass through each other, as only their joints should hold
    // them.
    static bool Meet(const btCollisionObject* a, const btCollisionObject* b) {
        bool isQuestion = !a->getUserPointer() || !b->getUserPointer();  // which has its own mask
        if (isQuestion) return true;
        const Solid &one = Solid::Of(*a), &other = Solid::Of(*b);
        return LayersMeet(one, other) && (!one.puppet || one.puppet != other.puppet);
    }
    bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override {
        return Meet(a, b) && btCollisionDispatcher::needsCollision(a, b);
    }
    bool needsResponse(const btCollisionObject* a, const btCollisionObject* b) override {
        return Meet(a, b) && btCollisionDispatcher::needsResponse(a, b);
    }
};

// Left to itself, Bullet takes four megabytes for meetings that never come. Those beyond these still find
// room.
btDefaultCollisionConstructionInfo FewMeetings() {
    btDefaultCollisionConstructionInfo info;
    info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 512;
    return info;
}

// The order matters: the world refers to all the members above it, so it is made last and
// destroyed first.
struct Everything {
    btDefaultCollisionConfiguration configuration{FewMeetings()};
    Dispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
};
std::unique_ptr<Everything> everything;
// Owns nothing: Enter adds a Solid and Remove takes it out, so each one here has its Bullet body.
std::vector<Solid*> solids;

// Allows a difference of one percent of the length, so that rounding in a turned hierarchy
// rebuilds nothing. From (1, 1, 1), a z of 1.01 gives 0.0001 against 0.0003 and passes; 1.02 gives
// 0.0004 and does not.
bool SameSize(const Vector3& a, const Vector3& b) {
    return (a - b).SquaredLength() <= 1e-4f * a.SquaredLength();
}

}  // namespace

const std::vector<Solid*>& Solid::all() {
    return solids;
}

btDiscreteDynamicsWorld& Solid::world() {
    if (!everything) {
        everything = std::make_unique<Everything>();
        everything->world.setGravity({0, -9.81f, 0});
        // Bullet then renews the bounds of active bodies only, which is why Follow renews those of
        // what it moves.
        everything->world.setForceUpdateAllAabbs(false);
    }
    return everything->world;
}

// Solids may outlive the world; Remove then only lets go of their bodies.
void Solid::EndWorld() {
    everything.reset();
}

Solid::Solid(Collider& collider) : carrier(collider.carrier()), owner(&collider.sceneObject()) {
    isTrigger = collider.isTrigger;
    scale = owner->transform().lossyScale();
    middle = collider.center;
    colliders.emplace_back(&collider);
    btCollisionShape* shape = collider.MakeShape(scale, isTrigger);
    if (!shape) {
        Log::Error(owner->Path(), ": its ", collider.ClassName(), " has no form, a small sphere stands in");
        shape = new btSphereShape(0.1f);
    }
    // Bullet's body only points to its shape, so the Solid keeps it alive.
    shapes.emplace_back(shape);
    Enter(*shape, 0);
}

Solid::Solid(RigidBody& body, const std::vector<Collider*>& parts)
    : isFree(true), carrier(&body), owner(&body.sceneObject()) {
    Transform& outer = owner->transform();
    scale = outer.lossyScale();
    // A search tree over the parts is made only for more than four.
    auto whole = std::make_unique<btCompoundShape>(parts.size() > 4);
    Quaternion back = outer.rotation().Inverse();
    for (Collider* part : parts) {
        btCollisionShape* shape = part->MakeShape(part->transform().lossyScale(), true);
        // A part without form is left out of both lists and of the compound, so that child i still
        // belongs to colliders[i].
        if (!shape) continue;
        shapes.emplace_back(shape);
        colliders.emplace_back(part);
        // The place relative to the object, with its turn undone but in world lengths, as the
        // scale is already in the shapes.
        Vector3 at = back * (part->transform().TransformPoint(part->center) - outer.position());
        whole->addChildShape(PlaceAt(at, back * part->transform().rotation()), shape);
    }
    if (colliders.empty()) {
        Log::Error(owner->Path(), ": its colliders have no form, a small sphere stands in");
        // RigidBody::Rebuild never comes with an empty list, so there is a first part.
        colliders.emplace_back(parts[0]);
        shapes.emplace_back(new btSphereShape(0.1f));
        whole->addChildShape(btTransform::getIdentity(), shapes.back().get());
    }
    // It turns around the middle of its form, wherever its object's own point is.
    btVector3 low, high;
    // Bullet turns a body around its origin, so the children are shifted until their common middle
    // lies there. For a box from 0 to 2 in height the middle is 1, and its child moves from 1 down
    // to 0. Place and WherePutDown add and take away this shift.
    whole->getAabb(btTransform::getIdentity(), low, high);
    middle = FromBullet((low + high) / 2);
    for (int i = 0; i < whole->getNumChildShapes(); i++) {
        btTransform child = whole->getChildTransform(i);
        child.getOrigin() -= ToBullet(middle);
        // False puts off the bounds, which are worked out once after the loop.
        whole->updateChildTransform(i, child, false);
    }
    whole->recalculateLocalAabb();
    btCollisionShape& shape = *shapes.emplace_back(std::move(whole));
    // A mass of 0 would mean to Bullet that it never moves.
    Enter(shape, std::max(body.mass, 0.001f));

    bullet->setFriction(body.friction);
    bullet->setRestitution(body.bounce);
    bullet->setDamping(body.drag, body.drag);
    if (!body.gravity) {
        // Entering the world has already given it gravity, so that is set to 0; the flag keeps a
        // later change of the world's gravity from bringing it back.
        bullet->setFlags(bullet->getFlags() | BT_DISABLE_WORLD_GRAVITY);
        bullet->setGravity({0, 0, 0});
    }
}

Solid::~Solid() {
    Remove();
}

btTransform Solid::Place() const {
    Transform& at = owner->transform();
    // A free body's middle was measured with the scale in it and only needs turning. A lone
    // collider's centre is in its object's own units: at scale 2, a centre 1 up lies 2 up.
    if (isFree) return PlaceAt(at.position() + at.rotation() * middle, at.rotation());
    return PlaceAt(at.TransformPoint(middle), at.rotation());
}

void Solid::Enter(btCollisionShape& shape, float mass) {
    btVector3 inertia(0, 0, 0);
    if (mass > 0) shape.calculateLocalInertia(mass, inertia);
    // Without a motion state Bullet tells nobody where the body goes; WherePutDown reads it from
    // the body.
    btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, &shape, inertia);
    info.m_startWorldTransform = Place();
    bullet = std::make_unique<btRigidBody>(info);
    // This is how Solid::Of finds its way back from a Bullet object.
    bullet->setUserPointer(this);
    for (auto& collider : colliders) built.push_back(collider->measures());
    seen = owner->transform().changes();

    using Flags = btCollisionObject;
    if (isTrigger) {  // looked for by Meetings::Find, touches nothing itself
        bullet->setCollisionFlags(bullet->getCollisionFlags() | Flags::CF_NO_CONTACT_RESPONSE);
        bullet->setActivationState(DISABLE_DEACTIVATION);  // else sleepers seem to have left it
        // Mask 0 means that it is paired with nothing. The queries still find it, as they ask
        // Wanted instead of Bullet's masks.
        world().addRigidBody(bullet.get(), btBroadphaseProxy::SensorTrigger, 0);
    } else {
        if (mass > 0) {  // small quick things don't pass through walls
            bullet->setCcdMotionThreshold(0.15f);
            bullet->setCcdSweptSphereRadius(0.05f);
        } else if (carrier) {
            // Without mass but carried, it moves with its object: Bullet works out its speed to
            // push others and must not let it sleep. With no carrier it stays static.
            bullet->setCollisionFlags(bullet->getCollisionFlags() | Flags::CF_KINEMATIC_OBJECT);
            bullet->setActivationState(DISABLE_DEACTIVATION);
        }
        world().addRigidBody(bullet.get());
    }
    static unsigned count = 0;
    number = ++count;
    solids.push_back(this);
}

void Solid::Remove() {
    // A second call does nothing, so the destructor may follow an earlier Remove.
    if (!bullet) return;
    if (everything) {
        // Comes first, as it needs the bounds the body has in the world.
        WakeNeighbours();
        // Taking a joint out of the world also strikes it from the body's list, so the loop comes
        // to an end.
        while (bullet->getNumConstraintRefs()) {
            btTypedConstraint* joint = bullet->getConstraintRef(0);
            world().removeConstraint(joint);
            joint->setEnabled(false);  // tells its owner
        }
        world().removeRigidBody(bullet.get());
    }
    std::erase(solids, this);
    bullet.reset();
}

// What lay on it or leant against it would otherwise sleep on in the air.
void Solid::WakeNeighbours() {
    if (isTrigger || isFree) return;
    struct Wake : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            // Only free bodies can fall asleep on something.
            if (Solid& near = Of(*proxy); near.isFree) near.bullet->activate();
            return true;
        }
    } wake;
    btVector3 low, high, reach(0.1f, 0.1f, 0.1f);
    bullet->getAabb(low, high);
    world().getBroadphase()->aabbTest(low - reach, high + reach, wake);
}

// Returns false if the size no longer fits, with seen left as it was, so the caller has to renew
// the Solid.
bool Solid::Follow() {
    Transform& transform = owner->transform();
    // A falling limb goes the other way: its object follows the body.
    if (seen == transform.changes() || puppet) return true;
    if (!SameSize(scale, transform.lossyScale())) return false;
    seen = transform.changes();
    btTransform place = Place();
    // Before the move, while its bounds still show what rested on it.
    if (isScenery()) WakeNeighbours();
    // Bullet takes what a kinematic one moved for its speed; a leap is no blow.
    float leap = (place.getOrigin() - bullet->getWorldTransform().getOrigin()).length2();
    // Bullet reckons a kinematic body's speed from this earlier place. Up to 1 metre the old one
    // stays and gives a push; beyond that it is set to the new one and the speed is 0.
    if (!bullet->isKinematicObject() || leap > 1) bullet->setInterpolationWorldTransform(place);
    bullet->setWorldTransform(place);
    world().updateSingleAabb(bullet.get());
    if (isFree) bullet->activate();
    return true;
}

// The reverse of Place for a free body: with a middle 1 up and no turn, a body at height 3 puts
// its object at 2.
void Solid::WherePutDown(Vector3& position, Quaternion& rotation) const {
    const btTransform& place = bullet->getWorldTransform();
    rotation = FromBullet(place.getRotation());
    position = FromBullet(place.getOrigin()) - rotation * middle;
}

void Solid::WriteBack() {
    Vector3 position;
    Quaternion rotation;
    WherePutDown(position, rotation);
    Transform& transform = owner->transform();
    transform.rotation(rotation);
    transform.position(position);
    transform.localToWorld();  // read now, so that the next change is told from this one
    seen = transform.changes();
}

// Compares with what was noted at building: the measures of each collider and, under an active
// body, that body's settings.
bool Solid::isOutdated() const {
    for (size_t i = 0; i < colliders.size(); i++)
        if (colliders[i]->measures() != built[i]) return true;
    if (auto body = carrier.As<RigidBody>(); body && body->isActiveAndEnabled())
        return body->built != body->settings();
    return false;
}

// A body has to rebuild all its colliders together; scenery and what a walker carries have just
// the one.
void Solid::Renew() {
    if (auto body = carrier.As<RigidBody>(); body && body->isActiveAndEnabled())
        body->Rebuild();
    else
        colliders[0]->Rebuild();
}

void FollowObjects() {
    static unsigned told = 0;
    // Makes a question cheap when no transform has changed since the last call, however many rays
    // a frame sends.
    if (told == Transform::allChanges()) return;
    // Renewing changes the list of solids, so it waits until the loop over them is done. The pins
    // keep alive what an earlier renewal takes out.
    std::vector<Pin<Solid>> resized;
    for (Solid* solid : solids)
        if (!solid->Follow()) resized.emplace_back(solid);
    for (auto& solid : resized)
        if (solid->bullet) solid->Renew();
    told = Transform::allChanges();
}

// One that is switched off carries nothing.
static Ref<RigidBody> BodyOf(const SceneObject& object) {
    auto body = object.GetComponent<RigidBody>();
    return body && body->enabled() ? body : Ref<RigidBody>();
}

Ref<RigidBody> Collider::body() const {
    for (SceneObject* at = &sceneObject(); at; at = at->parent())
        if (auto body = BodyOf(*at)) return body;
    return {};
}

Ref<Component> Collider::carrier() const {
    for (SceneObject* at = &sceneObject(); at; at = at->parent()) {
        // On the same object a body goes before a walker; otherwise the nearest one upwards wins.
        if (auto body = BodyOf(*at)) return body;
        if (auto walker = at->GetComponent<CharacterController>()) return walker;
    }
    return {};
}

void Collider::OnEnabled() {
    auto rigid = body();
    // A free body has to take in the new part as a whole, and its Rebuild gives a trigger a Solid
    // of its own. Scenery and parts of a kinematic body or a walker stand alone.
    if (rigid && rigid->isActiveAndEnabled() && !rigid->kinematic)
        rigid->Rebuild();
    else
        solid = New<Solid>(*this);
}

void Collider::OnDisabled() {
    // Without a Solid of its own it was part of a free body, which is built again from the
    // colliders still active.
    if (solid)
        solid->Remove();
    else if (auto rigid = body(); rigid && rigid->isActiveAndEnabled())
        rigid->Rebuild();
    solid = nullptr;
}

void Collider::Rebuild() {
    // One that is off has no Solid and gets its new one when it is switched on.
    if (!isActiveAndEnabled()) return;
    if (solid) solid->Remove();
    solid = nullptr;
    OnEnabled();
}

}  // namespace Engine
