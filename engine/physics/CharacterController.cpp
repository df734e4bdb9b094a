/*
 * Moves an upright capsule through the Bullet world by sweeps, without leaving it to the solver.
 * Move first frees the capsule from what it stands in, then goes over the ground in parts, then up
 * or down, and writes the object's place once at the end. Sweep is the base of it all: Slide
 * repeats it along walls, and Advance, Rise and Sink build steps, jumps and falls from it. Rise
 * and Sink set `grounded`, which the next Move and SimpleMove read, so the result of one move
 * shapes the next.
 */
#include "engine/physics/CharacterController.h"

#include <utility>

#include "engine/math/Scalar.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Solid.h"

namespace Engine {

// Its own body and its children's do not stand in its way, nor does anything on a layer that it does not
// meet.
static bool Blocks(const btBroadphaseProxy& proxy, const SceneObject& walker) {
    Solid& solid = Solid::Of(proxy);
    if (solid.isTrigger || !(LayersThatMeet(walker.layer) & (1u << solid.layer()))) return false;
    if (solid.colliders[0]->IsDestroyed()) return false;
    return !solid.object().IsPartOf(walker);
}

// Gives the part of `way` that can be gone, from 0 to 1. `met` is written only on a hit, so
// callers may read it only when the result says that something was in the way.
float CharacterController::Sweep(const Vector3& from, const Vector3& way, Met& met) const {
    float length = way.Length();
    if (length < 1e-6f) return 1;
    struct Nearest : btCollisionWorld::ClosestConvexResultCallback {
        const SceneObject& walker;
        btVector3 way;
        Nearest(const btVector3& a, const btVector3& b, const SceneObject& walker)
            : ClosestConvexResultCallback(a, b), walker(walker), way(b - a) {
            m_collisionFilterGroup = m_collisionFilterMask = -1;
        }
        bool needsCollision(btBroadphaseProxy* proxy) const override { return Blocks(*proxy, walker); }
        btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool inWorld) override {
            btVector3 n = inWorld ? result.m_hitNormalLocal
                                  : result.m_hitCollisionObject->getWorldTransform().getBasis() *
                                        result.m_hitNormalLocal;
            // A surface that the capsule moves along or away from is passed over, and the nearest
            // hit so far stays as it is. Otherwise a walker touching a wall could not get off it.
            if (n.dot(way) >= -1e-5f * way.length()) return 1;  // leaving it already
            return ClosestConvexResultCallback::addSingleResult(result, inWorld);
        }
    };
    // Bullet counts a capsule's height without its caps: radius 0.3 and height 1.7 give 1.1. A
    // height below two radii leaves a ball.
    btCapsuleShape capsule(radius, std::max(0.0f, height - 2 * radius));
    Vector3 to = from + way * ((length + skin) / length);
    btVector3 a = ToBullet(from), b = ToBullet(to);
    Nearest nearest(a, b, sceneObject());
    Solid::world().convexSweepTest(&capsule, PlaceAt(from), PlaceAt(to), nearest, 0.0001f);
    if (!nearest.hasHit()) return 1;
    met = {FromBullet(nearest.m_hitNormalWorld).Normalized(), FromBullet(nearest.m_hitPointWorld)};
    // The sweep went `skin` further than asked, and that much is taken off again. With a way of 1,
    // a skin of 0.02 and a hit at half, 0.51 - 0.02 leaves 0.49. Starting closer than the skin
    // gives a negative number, which becomes 0.
    return Clamp01((nearest.m_closestHitFraction * (length + skin) - skin) / length);
}

// Goes as far as is free, then turns the rest along the wall, four times at most. With a way of
// (1, 0, 1), a wall normal of (-1, 0, 0) and a quarter of it free, the rest is (0.75, 0, 0.75),
// and taking out its part against the wall leaves (0, 0, 0.75).
Vector3 CharacterController::Slide(Vector3 from, Vector3 way) const {
    Vector3 wanted = way;
    for (int i = 0; i < 4 && way.SquaredLength() > 1e-8f; i++) {
        Met met;
        float free = Sweep(from, way, met);
        from += way * free;
        if (free >= 1) break;
        Vector3 normal = Flat(met.normal).Normalized();  // walls turn the way, they don't lift
        // A floor or ceiling met squarely has no sideways part to turn along.
        if (normal == Vector3::zero) break;
        way = way * (1 - free);
        way -= normal * Vector3::Dot(way, normal);
        if (Vector3::Dot(way, wanted) <= 0) break;  // a corner: no trembling back and forth
    }
    return from;
}

// Out of what it stands in. Who moves against it presses it aside, but never through a gap that is too
// narrow.
Vector3 CharacterController::PushOut(Vector3 at) const {
    // Gathers the deepest overlap with scenery and with bodies apart, since they are answered
    // differently below.
    struct Deepest : btCollisionWorld::ContactResultCallback {
        const SceneObject& walker;
        const btCollisionObject* own = nullptr;
        Vector3 scenery, bodies;  // the way out of each
        explicit Deepest(const SceneObject& walker) : walker(walker) {
            m_collisionFilterGroup = m_collisionFilterMask = -1;
        }
        bool needsCollision(btBroadphaseProxy* proxy) const override { return Blocks(*proxy, walker); }
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                                 const btCollisionObjectWrapper* b, int, int) override {
            bool isFirst = a->getCollisionObject() == own;
            // Bullet's normal points from the second object to the first, so it is turned round
            // when the probe is the second.
            Vector3 out = FromBullet(point.m_normalWorldOnB) * (isFirst ? 1.0f : -1.0f);
            bool isScenery = Solid::Of(*(isFirst ? b : a)->getCollisionObject()).isScenery();
            Vector3& way = isScenery ? scenery : bodies;
            float depth = -point.getDistance();
            // The length of `way` is the greatest depth so far. Only the deepest point counts, as
            // adding up several points of one wall would push too far; points still apart have a
            // negative depth and never win.
            if (depth > way.Length()) way = out * depth;
            return 0;
        }
    };
    btCapsuleShape capsule(radius, std::max(0.0f, height - 2 * radius));
    btCollisionObject probe;
    probe.setCollisionShape(&capsule);
    for (int i = 0; i < 4; i++) {
        probe.setWorldTransform(PlaceAt(at));
        Deepest deepest(sceneObject());
        deepest.own = &probe;
        Solid::world().contactTest(&probe, deepest);
        if (deepest.scenery.Length() < 0.001f && deepest.bodies.Length() < 0.001f) break;
        // Scenery moves the capsule outright, but the push of bodies goes through Slide and so
        // ends at a wall. The new place may overlap something else, hence the further rounds.
        at = Slide(at + deepest.scenery, deepest.bodies);
    }
    return at;
}

// On the edge of a step the round sole touches at a slant; what counts is the tread behind the edge.
bool CharacterController::CarriesFeet(const Met& ground) const {
    // The upward part of a normal is the cosine of the slope: at 45 degrees it has to be above
    // 0.707.
    float steepest = std::cos(slopeLimit * toRadians);
    if (ground.normal.y > steepest) return true;
    // Looks 3 cm further in, against the sideways lean of the normal. The ray starts 10 cm above
    // the touched point and ends 5 cm below it.
    Vector3 behind = Vector3{-ground.normal.x, 0, -ground.normal.z}.Normalized() * 0.03f;
    RaycastHit hit;
    return Physics::Raycast({ground.point + behind + Vector3{0, 0.1f, 0}, -Vector3::up}, 0.15f, hit,
                            LayersThatMeet(sceneObject().layer), Triggers::Pass) &&
           hit.normal.y > steepest;
}

void CharacterController::Move(const Vector3& displacement) {
    if (!isActiveAndEnabled()) return;
    // Brings the solids to where their objects are now, before anything is swept against them.
    FollowObjects();
    Vector3 start = transform().position() + center, at = PushOut(start);
    Vector3 along = Flat(displacement);
    // One who rises through the air does not climb steps; one who stands, falls or stays level
    // does.
    bool climbs = grounded || displacement.y <= 0;
    // A long way is gone in parts, so that a thin wall is met however slow the frame.
    int parts = std::max(1, int(std::ceil(along.Length() / (radius * 2))));
    // With a radius of 0.3, a way of 1.5 is gone in three parts of 0.5, each shorter than the
    // capsule is wide.
    for (int part = 0; part < parts; part++) at = Advance(at, along / float(parts), climbs);
    at = displacement.y > 0 ? Rise(at, displacement.y) : Sink(at, -displacement.y);
    transform().position(transform().position() + (at - start));
}

Vector3 CharacterController::Advance(const Vector3& at, const Vector3& way, bool climbs) const {
    Vector3 flat = Slide(at, way);
    // Two hundredths may be lost to the skin and to rounding before the way counts as hindered.
    bool isHindered = (flat - at).Length() < way.Length() * 0.98f;
    if (!isHindered || !climbs) return flat;
    Met met;  // perhaps it is only a step
    // Tries the same way from higher up: lift by as much as the ceiling allows, slide, then come
    // down by no more than the lift.
    float up = Sweep(at, {0, stepHeight, 0}, met) * stepHeight;
    Vector3 raised = Slide(at + Vector3{0, up, 0}, way);
    float down = Sweep(raised, {0, -up, 0}, met) * up;
    bool isFurther = (raised - at - Vector3{0, up, 0}).SquaredLength() > (flat - at).SquaredLength() + 1e-6f;
    // `down` equal to `up` means that no ground was found above the old level. `met` then does not
    // come from the way down, so this has to be asked before CarriesFeet.
    return isFurther && down < up && CarriesFeet(met) ? raised - Vector3{0, down, 0} : flat;
}

Vector3 CharacterController::Rise(const Vector3& at, float height) {
    Met met;
    grounded = false;
    return at + Vector3{0, Sweep(at, {0, height, 0}, met) * height, 0};
}

Vector3 CharacterController::Sink(const Vector3& at, float depth) {
    // Going down a slope or a stair, the feet keep to it.
    const bool wasGrounded = std::exchange(grounded, false);
    // One who stood reaches a step's height deeper: a depth of 0 and a step of 0.32 still find a
    // stair 0.2 below. One in the air looks only 2 cm further than it falls.
    float reach = depth + (wasGrounded ? stepHeight : 0.02f);
    Met met;
    float free = Sweep(at, {0, -reach, 0}, met) * reach;
    if (free >= reach) return at - Vector3{0, depth, 0};
    bool isWalkable = CarriesFeet(met);
    grounded = isWalkable && (wasGrounded || free <= depth + 0.03f);
    // On ground that carries, the feet go all the way down to it, even beyond `depth`. On a steep
    // slope they sink by no more than was asked.
    Vector3 below = at - Vector3{0, grounded ? free : std::min(free, depth), 0};
    bool isTooSteep = !isWalkable && free < depth;
    // What is left of the fall becomes a push away from the slope: a depth of 0.2 with 0.05 free
    // gives 0.15 times the flattened normal.
    return isTooSteep ? Slide(below, Flat(met.normal) * (depth - free)) : below;
}

void CharacterController::SimpleMove(const Vector3& velocity, float seconds) {
    if (seconds <= 0 || !isActiveAndEnabled()) return;
    // On the ground the fall speed is 0, and the longer reach in Sink holds the feet down instead.
    // In the air it grows by 9.81 a second up to 50, so 0.02 seconds after leaving the ground it
    // is about 0.196.
    falling = grounded ? 0 : std::min(falling + 9.81f * seconds, 50.0f);
    Move(Flat(velocity) * seconds - Vector3{0, falling * seconds, 0});
}

bool CharacterController::HasRoom(float wanted) const {
    if (wanted <= height) return true;
    FollowObjects();
    Met met;
    // Lifts the present capsule by the missing height: to grow from 1.2 to 1.7 the 0.5 above it
    // must be free, the skin included.
    return Sweep(transform().position() + center, {0, wanted - height, 0}, met) >= 1;
}

}  // namespace Engine
