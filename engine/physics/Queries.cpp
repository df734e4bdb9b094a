/*
 * Answers rays, sphere sweeps and overlap questions from Bullet's world. A question first calls
 * FollowObjects, so that the solids stand where their objects are now; then the broadphase offers
 * what lies near, and Wanted sifts it, first by solid and then by the single collider that was
 * met. Rays run through RayQuery, whose Take says how much of the ray is still worth searching:
 * Nearest cuts it short at a hit, Many leaves it whole. Bullet counts along the way in parts from
 * 0 to 1, which become distances when a hit is written.
 */
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include <cmath>

#include "engine/physics/Physics.h"
#include "engine/physics/Solid.h"

namespace Engine {

namespace {

// Which colliders a question is about. What was destroyed in this frame is absent already.
struct Wanted {
    unsigned layers;
    Triggers triggers;
    bool sceneryOnly = false;

    bool Has(const Solid& solid) const {
        if (solid.isTrigger && triggers == Triggers::Pass) return false;
        if (sceneryOnly && !solid.isScenery()) return false;
        // Several colliders in one solid may lie on different layers, so it passes here and each
        // is asked when it is met. With a single one the answer is final.
        return solid.colliders.size() > 1 || Has(*solid.colliders[0]);
    }
    bool Has(const Collider& collider) const {
        // The shift needs a layer from 0 to 31.
        return (layers & (1u << collider.sceneObject().layer)) && !collider.IsDestroyed();
    }
};

// Boxes are most of the world, and Bullet's general way with them takes ten times as long.
bool MeetsBox(const btVector3& from, const btVector3& way, const btVector3& half, float& part,
              btVector3& normal) {
    // In the box's own space, each axis gives the span of the way between two opposite faces; the
    // way is inside where all spans overlap. With from -5, way 10 and half 1 on one axis, it
    // enters at (-1 + 5) / 10 = 0.4 and leaves at (1 + 5) / 10 = 0.6. The face entered last is the
    // one that is hit, and its axis gives the normal.
    float enter = -1, leave = 1;
    int axis = 0;
    for (int i = 0; i < 3; i++) {
        // Along these faces there is nothing to divide by: the way lies between them for its whole
        // length or misses the box.
        if (std::abs(way[i]) < 1e-9f) {
            if (std::abs(from[i]) > half[i]) return false;
            continue;
        }
        float side = way[i] > 0 ? half[i] : -half[i];
        float in = (-side - from[i]) / way[i];
        if (in > enter) enter = in, axis = i;
        leave = std::min(leave, (side - from[i]) / way[i]);
    }
    // Below 0 the way began inside the box or past it. As leave starts at 1, a box beyond the end
    // of the way fails here, too.
    if (enter < 0 || enter > leave) return false;
    part = enter;
    normal.setZero();
    normal[axis] = way[axis] > 0 ? -1.0f : 1.0f;
    return true;
}

// One object serves as both of Bullet's callbacks: process gets the solids whose bounds the ray
// crosses, addSingleResult the exact hits on shapes other than boxes. Both end in Take.
class RayQuery : public btCollisionWorld::RayResultCallback, btBroadphaseRayCallback {
public:
    RayQuery(const Ray& ray, float distance, Wanted wanted)
        : ray(ray),
          distance(distance),
          wanted(wanted),
          from(PlaceAt(ray.origin)),
          to(PlaceAt(ray.At(distance))) {
        // Triangles are not hit from behind, so a ray that begins inside a mesh can leave it
        // unhindered.
        m_flags |= btTriangleRaycastCallback::kF_FilterBackfaces;
    }
    // Called by the constructors of the derived classes, as their Take cannot be reached while
    // this base is still being built.
    void Run() {
        FollowObjects();
        Vector3 way = ray.direction.Normalized();
        for (int i = 0; i < 3; i++) {
            float part = i == 0 ? way.x : i == 1 ? way.y : way.z;
            // The large number stands for a division by zero on an axis along which the ray does
            // not move.
            m_rayDirectionInverse[i] = part == 0 ? float(BT_LARGE_FLOAT) : 1 / part;
            m_signs[i] = m_rayDirectionInverse[i] < 0;
        }
        // The inverse above belongs to a direction of length 1, so this has to be the true length:
        // a direction of length 2 and a distance of 3 make 6. At zero length nothing is searched
        // or hit.
        m_lambda_max = distance * ray.direction.Length();
        if (m_lambda_max > 0)
            Solid::world().getBroadphase()->rayTest(from.getOrigin(), to.getOrigin(), *this);
    }

protected:
    // Returns how far the search still has to go, as a part of the ray.
    virtual float Take(Collider& collider, float part, const btVector3& normal) = 0;
    RaycastHit Hit(Collider& collider, float part, const btVector3& normal) const {
        return {Ref<Collider>(collider), ray.At(part * distance), FromBullet(normal), part * distance};
    }

private:
    bool process(const btBroadphaseProxy* proxy) override {
        Solid& solid = Solid::Of(*proxy);
        if (!wanted.Has(solid)) return true;
        const btCollisionShape& shape = *solid.bullet->getCollisionShape();
        const btTransform& place = solid.bullet->getWorldTransform();
        if (shape.getShapeType() != BOX_SHAPE_PROXYTYPE) {
            btCollisionWorld::rayTestSingle(from, to, solid.bullet.get(), &shape, place, *this);
            return true;
        }
        // Turning and moving the ray into the box's space keeps its parts as they are; only the
        // normal has to be turned back.
        btVector3 start = place.invXform(from.getOrigin()), end = place.invXform(to.getOrigin()), normal;
        float part = 0;
        auto& box = static_cast<const btBoxShape&>(shape);
        // A free body's shape is a compound even with one part, so a bare box has a single
        // collider and Wanted has already judged it.
        if (MeetsBox(start, end - start, box.getHalfExtentsWithMargin(), part, normal) &&
            part < m_closestHitFraction)
            m_closestHitFraction = Take(*solid.colliders[0], part, place.getBasis() * normal);
        return true;
    }
    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool inWorld) override {
        // For a compound, Bullet hands over the child's index as the triangle index; a plain
        // convex shape comes without any info and counts as 0.
        Solid& solid = Solid::Of(*result.m_collisionObject);
        Collider& collider =
            solid.ColliderAt(result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : 0);
        // Handing back the old fraction lets the search go on as if nothing had been met.
        if (!wanted.Has(collider)) return m_closestHitFraction;
        btVector3 normal = result.m_hitNormalLocal;
        if (!inWorld) normal = solid.bullet->getWorldTransform().getBasis() * normal;
        return m_closestHitFraction = Take(collider, result.m_hitFraction, normal);
    }

    // Only referred to: the ray must outlive the query. The temporary one in FindGround lasts to
    // the end of its statement, and so does the query.
    const Ray& ray;
    float distance;
    Wanted wanted;
    btTransform from, to;
};

// Each hit shortens the ray to its own part, so a later one can only be nearer and may overwrite
// it. Without any hit the caller's RaycastHit stays untouched.
struct Nearest : RayQuery {
    RaycastHit& hit;
    bool any = false;
    Nearest(const Ray& ray, float distance, Wanted wanted, RaycastHit& hit)
        : RayQuery(ray, distance, wanted), hit(hit) {
        Run();
    }
    float Take(Collider& collider, float part, const btVector3& normal) override {
        hit = Hit(collider, part, normal);
        any = true;
        return part;
    }
};

struct Many : RayQuery {
    RaycastHit* hits;
    int room, count = 0;
    Many(const Ray& ray, float distance, Wanted wanted, RaycastHit* hits, int room)
        : RayQuery(ray, distance, wanted), hits(hits), room(room) {
        Run();
    }
    // Returns 1 to keep the whole ray open. A mesh may report several triangles, so a known
    // collider only keeps its nearest hit. With room 2 and A at 5 and B at 3 in the list, A at 4
    // replaces the first entry, while a new C is dropped.
    float Take(Collider& collider, float part, const btVector3& normal) override {
        RaycastHit hit = Hit(collider, part, normal);
        int i = 0;
        while (i < count && hits[i].collider != hit.collider) i++;
        if (i < count ? hit.distance < hits[i].distance : i < room) hits[i] = hit;
        if (i == count && i < room) count++;
        return 1;
    }
};

// Bullet's own callback remembers the object but not which of its colliders was met, so that is
// noted here before the base class stores point, normal and fraction.
struct FirstTouched : btCollisionWorld::ClosestConvexResultCallback {
    Wanted wanted;
    Collider* collider = nullptr;
    FirstTouched(const Ray& ray, float distance, Wanted wanted)
        : ClosestConvexResultCallback(ToBullet(ray.origin), ToBullet(ray.At(distance))), wanted(wanted) {}
    bool needsCollision(btBroadphaseProxy* proxy) const override { return wanted.Has(Solid::Of(*proxy)); }
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool inWorld) override {
        auto* info = result.m_localShapeInfo;
        Collider& met = Solid::Of(*result.m_hitCollisionObject).ColliderAt(info ? info->m_triangleIndex : 0);
        if (!wanted.Has(met)) return m_closestHitFraction;
        collider = &met;
        return ClosestConvexResultCallback::addSingleResult(result, inWorld);
    }
};

std::vector<Ref<Collider>> Overlap(btCollisionShape& shape, const btTransform& place, Wanted wanted) {
    struct Found : btCollisionWorld::ContactResultCallback {
        Wanted wanted;
        const btCollisionObject* probe = nullptr;
        std::vector<Ref<Collider>> colliders;
        explicit Found(Wanted wanted) : wanted(wanted) {}
        bool needsCollision(btBroadphaseProxy* proxy) const override { return wanted.Has(Solid::Of(*proxy)); }
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int childA,
                                 const btCollisionObjectWrapper* b, int, int childB) override {
            // Bullet also reports points with a small gap between the two; only those that touch
            // or overlap count.
            if (point.getDistance() > 0) return 0;
            // Bullet may hand over the two in either order, so the probe has to be told from what
            // it met.
            bool first = a->getCollisionObject() == probe;
            Collider& met =
                Solid::Of(*(first ? b : a)->getCollisionObject()).ColliderAt(first ? childB : childA);
            Ref<Collider> collider(met);
            // Two shapes can meet in several points, and each would list the collider again.
            if (wanted.Has(met) && std::find(colliders.begin(), colliders.end(), collider) == colliders.end())
                colliders.push_back(collider);
            return 0;
        }
    } found(wanted);
    FollowObjects();
    // The probe never enters the world, so nothing has to be taken out; it borrows the caller's
    // shape for this one test.
    btCollisionObject probe;
    probe.setCollisionShape(&shape);
    probe.setWorldTransform(place);
    found.probe = &probe;
    Solid::world().contactTest(&probe, found);
    return found.colliders;
}

}  // namespace

bool Physics::Raycast(const Ray& ray, float distance, RaycastHit& hit, unsigned layers, Triggers triggers) {
    return Nearest(ray, distance, {layers, triggers}, hit).any;
}

int Physics::RaycastAll(const Ray& ray, float distance, RaycastHit* hits, int room, unsigned layers,
                        Triggers triggers) {
    return Many(ray, distance, {layers, triggers}, hits, room).count;
}

bool Physics::FindGround(const Vector3& from, float reach, RaycastHit& hit, unsigned layers) {
    return Nearest({from, -Vector3::up}, reach, {layers, Triggers::Pass, true}, hit).any;
}

bool Physics::SphereCast(const Ray& ray, float radius, float distance, RaycastHit& hit, unsigned layers) {
    // RayQuery and Overlap do this for themselves; a sweep has to ask for it.
    FollowObjects();
    btSphereShape sphere(radius);
    FirstTouched first(ray, distance, {layers, Triggers::Pass});
    Solid::world().convexSweepTest(&sphere, PlaceAt(ray.origin), PlaceAt(ray.At(distance)), first);
    if (!first.collider) return false;
    // The distance is how far the sphere's centre went, not how far away the point is: a sphere of
    // radius 0.5 sent down from 2 above a floor over a distance of 3 stops at fraction 0.5, thus
    // at 1.5.
    hit = {Ref<Collider>(first.collider), FromBullet(first.m_hitPointWorld),
           FromBullet(first.m_hitNormalWorld), first.m_closestHitFraction * distance};
    return true;
}

std::vector<Ref<Collider>> Physics::OverlapSphere(const Vector3& center, float radius, unsigned layers,
                                                  Triggers triggers) {
    btSphereShape sphere(radius);
    return Overlap(sphere, PlaceAt(center), {layers, triggers});
}

std::vector<Ref<Collider>> Physics::OverlapBox(const Vector3& center, const Vector3& size,
                                               const Quaternion& turn, unsigned layers, Triggers triggers) {
    // Bullet wants half the edges: a size of 2 becomes 1 to either side.
    btBoxShape box(ToBullet(size * 0.5f));
    return Overlap(box, PlaceAt(center, turn), {layers, triggers});
}

}  // namespace Engine
