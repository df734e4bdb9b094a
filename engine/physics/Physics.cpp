#include "engine/physics/Physics.h"

#include <array>
#include <map>
#include <set>

#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Solid.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

std::array<uint32_t, 32> meets = [] {
    std::array<uint32_t, 32> all;
    all.fill(~0u);
    return all;
}();
float behind = 0;         // time that no step has covered yet
unsigned synced = 0;      // all transforms' changes when the bodies last followed

using Pair = std::pair<Solid*, Solid*>;
std::map<Pair, std::pair<Pin<Solid>, Pin<Solid>>> inside;  // triggers and who is in them
std::set<Pair> touching;

void Sync() {
    if (synced == Transform::allChanges()) return;
    for (Solid* solid : Solid::all()) solid->Follow();
    synced = Transform::allChanges();
}

bool Passes(const btCollisionObject& object, unsigned layers, Triggers triggers) {
    auto* solid = static_cast<Solid*>(object.getUserPointer());
    return solid && (layers & (1u << solid->layer())) && (triggers == Triggers::Hit || !solid->isTrigger());
}

template <class Base>
struct Filtered : Base {
    unsigned layers;
    Triggers triggers;
    template <class... Args>
    Filtered(unsigned layers, Triggers triggers, Args&&... args) : Base(std::forward<Args>(args)...), layers(layers), triggers(triggers) {
        this->m_collisionFilterGroup = this->m_collisionFilterMask = -1;
    }
    bool needsCollision(btBroadphaseProxy* proxy) const override {
        return Passes(*static_cast<btCollisionObject*>(proxy->m_clientObject), layers, triggers);
    }
};

int ChildOf(const btCollisionWorld::LocalShapeInfo* info) { return info ? info->m_triangleIndex : 0; }

struct Nearest : btCollisionWorld::ClosestRayResultCallback {
    using ClosestRayResultCallback::ClosestRayResultCallback;
    int child = 0;
    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool normalInWorld) override {
        child = ChildOf(result.m_localShapeInfo);
        return ClosestRayResultCallback::addSingleResult(result, normalInWorld);
    }
};

struct Many : btCollisionWorld::RayResultCallback {
    const Ray& ray;
    float distance;
    RaycastHit* hits;
    int room, count = 0;
    Many(const Ray& ray, float distance, RaycastHit* hits, int room) : ray(ray), distance(distance), hits(hits), room(room) {}
    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool normalInWorld) override {
        if (count < room) {
            auto* solid = static_cast<Solid*>(result.m_collisionObject->getUserPointer());
            btVector3 normal = normalInWorld ? result.m_hitNormalLocal : result.m_collisionObject->getWorldTransform().getBasis() * result.m_hitNormalLocal;
            float at = result.m_hitFraction * distance;
            hits[count++] = {Ref<Collider>(solid->ColliderAt(ChildOf(result.m_localShapeInfo))), ray.At(at), FromBullet(normal), at};
        }
        return m_closestHitFraction = 1;
    }
};

std::vector<Ref<Collider>> Overlap(btCollisionShape& shape, const btTransform& place, unsigned layers, Triggers triggers) {
    Sync();
    struct Found : btCollisionWorld::ContactResultCallback {
        const btCollisionObject* own = nullptr;
        std::vector<Ref<Collider>> colliders;
        btScalar addSingleResult(btManifoldPoint&, const btCollisionObjectWrapper* a, int, int childA, const btCollisionObjectWrapper* b, int, int childB) override {
            bool first = a->getCollisionObject() == own;
            auto* solid = static_cast<Solid*>((first ? b : a)->getCollisionObject()->getUserPointer());
            Ref<Collider> collider(solid->ColliderAt(first ? childB : childA));
            if (collider && std::find(colliders.begin(), colliders.end(), collider) == colliders.end()) colliders.push_back(collider);
            return 0;
        }
    };
    btCollisionObject probe;
    probe.setCollisionShape(&shape);
    probe.setWorldTransform(place);
    Filtered<Found> found(layers, triggers);
    found.own = &probe;
    Solid::world().contactTest(&probe, found);
    return found.colliders;
}

// Tells the components of the collider's object, and of the body it belongs to.
template <class Call>
void Tell(Collider* collider, Call call) {
    if (!collider) return;
    std::vector<Pin<Component>> listeners;
    for (SceneObject* at = &collider->sceneObject(); at; at = at->parent()) {
        for (auto& component : at->components()) listeners.push_back(component);
        if (at->GetComponent<RigidBody>() || !collider->body()) break;
    }
    for (auto& component : listeners)
        if (!component->IsDestroyed()) Guarded("contact", [&] { call(*component); });
}

void TellTrigger(Solid& a, Solid& b, bool enters) {
    Pin<Collider> first(a.ColliderAt(0)), second(b.ColliderAt(0));
    if (!first || !second) return;
    auto tell = [&](Collider& own, Collider& other) {
        Tell(&own, [&](Component& one) { enters ? one.OnTriggerEnter(other) : one.OnTriggerExit(other); });
    };
    tell(*first, *second);
    tell(*second, *first);
}

bool Moves(const Solid& solid) { return !solid.isScenery() || solid.object().GetComponent<CharacterController>(); }

void FindTriggers() {
    std::map<Pair, std::pair<Pin<Solid>, Pin<Solid>>> now;
    struct Touches : btCollisionWorld::ContactResultCallback {
        bool any = false;
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int, const btCollisionObjectWrapper*, int, int) override {
            any |= point.getDistance() <= 0;
            return 0;
        }
    };
    // Few things move, and few triggers are near any of them.
    std::vector<Solid*> triggers, movers;
    for (Solid* solid : Solid::all()) {
        if (solid->isTrigger()) triggers.push_back(solid);
        if (Moves(*solid)) movers.push_back(solid);
    }
    for (Solid* trigger : triggers) {
        btVector3 low, high, otherLow, otherHigh;
        trigger->bullet->getAabb(low, high);
        for (Solid* mover : movers) {
            if (mover == trigger || !(LayersThatMeet(trigger->layer()) & (1u << mover->layer()))) continue;
            if (mover->isTrigger() && Moves(*trigger) && mover < trigger) continue;  // told once
            mover->bullet->getAabb(otherLow, otherHigh);
            if (!TestAabbAgainstAabb2(low, high, otherLow, otherHigh)) continue;
            Touches touches;
            Solid::world().contactPairTest(trigger->bullet.get(), mover->bullet.get(), touches);
            if (touches.any) now[{trigger, mover}] = {Pin<Solid>(trigger), Pin<Solid>(mover)};
        }
    }
    auto before = std::exchange(inside, now);
    for (auto& [pair, solids] : before)
        if (!now.count(pair)) TellTrigger(*solids.first, *solids.second, false);
    for (auto& [pair, solids] : now)
        if (!before.count(pair)) TellTrigger(*solids.first, *solids.second, true);
}

void FindContacts() {
    struct New { Pin<Solid> a, b; int childA, childB; Vector3 point, normal; float impulse; };
    std::vector<New> begun;
    std::set<Pair> now;
    auto& dispatcher = *Solid::world().getDispatcher();
    for (int i = 0; i < dispatcher.getNumManifolds(); i++) {
        auto& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (!manifold.getNumContacts()) continue;
        auto *a = static_cast<Solid*>(manifold.getBody0()->getUserPointer()), *b = static_cast<Solid*>(manifold.getBody1()->getUserPointer());
        if (!a || !b || a->isTrigger() || b->isTrigger()) continue;
        now.insert({a, b});
        if (touching.count({a, b})) continue;
        auto& point = manifold.getContactPoint(0);
        begun.push_back({Pin<Solid>(a), Pin<Solid>(b), point.m_index0, point.m_index1, FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB), point.getAppliedImpulse()});
    }
    touching = std::move(now);
    for (auto& one : begun) {
        Pin<Collider> a(one.a->ColliderAt(one.childA)), b(one.b->ColliderAt(one.childB));
        if (!a || !b) continue;
        Tell(a.Get(), [&](Component& listener) { listener.OnContact({*a, *b, one.point, one.normal, one.impulse}); });
        Tell(b.Get(), [&](Component& listener) { listener.OnContact({*b, *a, one.point, -one.normal, one.impulse}); });
    }
}

}  // namespace

unsigned LayersThatMeet(int layer) { return meets[size_t(layer)]; }

void Physics::LayersMeet(int a, int b, bool meet) {
    auto set = [meet](uint32_t& mask, int layer) { mask = meet ? mask | (1u << layer) : mask & ~(1u << layer); };
    set(meets.at(size_t(a)), b);
    set(meets.at(size_t(b)), a);
}

void Physics::Gravity(const Vector3& value) { Solid::world().setGravity(ToBullet(value)); }

bool Physics::Raycast(const Ray& ray, float distance, RaycastHit& hit, unsigned layers, Triggers triggers) {
    Sync();
    btVector3 from = ToBullet(ray.origin), to = ToBullet(ray.At(distance));
    Filtered<Nearest> nearest(layers, triggers, from, to);
    Solid::world().rayTest(from, to, nearest);
    if (!nearest.hasHit()) return false;
    auto* solid = static_cast<Solid*>(nearest.m_collisionObject->getUserPointer());
    hit = {Ref<Collider>(solid->ColliderAt(nearest.child)), FromBullet(nearest.m_hitPointWorld), FromBullet(nearest.m_hitNormalWorld), nearest.m_closestHitFraction * distance};
    return true;
}

int Physics::RaycastAll(const Ray& ray, float distance, RaycastHit* hits, int room, unsigned layers, Triggers triggers) {
    Sync();
    Filtered<Many> many(layers, triggers, ray, distance, hits, room);
    Solid::world().rayTest(ToBullet(ray.origin), ToBullet(ray.At(distance)), many);
    return many.count;
}

bool Physics::SphereCast(const Ray& ray, float radius, float distance, RaycastHit& hit, unsigned layers) {
    Sync();
    btVector3 from = ToBullet(ray.origin), to = ToBullet(ray.At(distance));
    btSphereShape sphere(radius);
    Filtered<btCollisionWorld::ClosestConvexResultCallback> nearest(layers, Triggers::Pass, from, to);
    Solid::world().convexSweepTest(&sphere, PlaceAt(ray.origin), PlaceAt(ray.At(distance)), nearest);
    if (!nearest.hasHit()) return false;
    auto* solid = static_cast<Solid*>(nearest.m_hitCollisionObject->getUserPointer());
    hit = {Ref<Collider>(solid->ColliderAt(0)), FromBullet(nearest.m_hitPointWorld), FromBullet(nearest.m_hitNormalWorld), nearest.m_closestHitFraction * distance};
    return true;
}

std::vector<Ref<Collider>> Physics::OverlapSphere(const Vector3& center, float radius, unsigned layers, Triggers triggers) {
    btSphereShape sphere(radius);
    return Overlap(sphere, PlaceAt(center), layers, triggers);
}

std::vector<Ref<Collider>> Physics::OverlapBox(const Vector3& center, const Vector3& size, const Quaternion& turn, unsigned layers, Triggers triggers) {
    btBoxShape box(ToBullet(size * 0.5f));
    return Overlap(box, PlaceAt(center, turn), layers, triggers);
}

std::vector<Vector3> Physics::SceneryTriangles(unsigned layers) {
    std::vector<Vector3> corners;
    for (Solid* solid : Solid::all()) {
        if (!solid->isScenery() || solid->isTrigger() || Moves(*solid) || !(layers & (1u << solid->layer()))) continue;
        for (auto& collider : solid->colliders)
            if (collider)
                for (auto& corner : collider->Triangles()) corners.push_back(collider->transform().TransformPoint(corner));
    }
    return corners;
}

std::vector<Vector3> Physics::DebugLines() {
    struct Lines : btIDebugDraw {
        std::vector<Vector3> points;
        void drawLine(const btVector3& a, const btVector3& b, const btVector3&) override { points.push_back(FromBullet(a)), points.push_back(FromBullet(b)); }
        void drawContactPoint(const btVector3&, const btVector3&, btScalar, int, const btVector3&) override {}
        void reportErrorWarning(const char* text) override { Log::Warning(text); }
        void draw3dText(const btVector3&, const char*) override {}
        void setDebugMode(int) override {}
        int getDebugMode() const override { return DBG_DrawWireframe; }
    } lines;
    auto& world = Solid::world();
    world.setDebugDrawer(&lines);
    world.debugDrawWorld();
    world.setDebugDrawer(nullptr);
    return std::move(lines.points);
}

void Physics::Update(float seconds) {
    float step = Time::physicsStep();
    if (step <= 0 || Time::timeScale() <= 0) return;
    constexpr int most = 8;  // a very slow frame loses time rather than the next frames
    behind = std::min(behind + seconds, step * most);
    for (; behind >= step; behind -= step) {
        World::RunPhysicsSteps();
        Sync();
        Solid::world().stepSimulation(step, 0);
        for (Solid* solid : Solid::all()) solid->WriteBack();
        synced = Transform::allChanges();
        FindContacts();
        FindTriggers();
    }
}

void Physics::Clear() {
    inside.clear();
    touching.clear();
    behind = 0;
    if (Solid::all().empty()) Solid::EndWorld();
}

void AddPhysicsClasses() {
    Classes::Add<BoxCollider>();
    Classes::Add<SphereCollider>();
    Classes::Add<CapsuleCollider>();
    Classes::Add<MeshCollider>();
    Classes::Add<CharacterController>();
    Classes::Add<RigidBody>();
}

}  // namespace Engine
