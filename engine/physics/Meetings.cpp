/*
 * Finds after a physics step which triggers hold something and which solids touch, and tells the
 * components on both sides. Each search fills a new Round, which replaces the one of the step
 * before; comparing the two yields beginnings and ends. Triggers are tested here pair by pair,
 * while contacts are read from what Bullet's step left behind. Listeners may destroy things while
 * they are told, so destruction is asked about again before each call.
 */
#include "engine/physics/Meetings.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <algorithm>
#include <optional>

#include "engine/object/Log.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Solid.h"

namespace Engine {

namespace {

// For a trigger, `a` is the trigger and `b` what is in it, and point, normal and impulse stay
// zero.
struct Meeting {
    Pin<Collider> a, b;
    Vector3 point, normal;
    float impulse = 0;
};

// Those of one step in the order in which they were found, so that a run can be repeated, and a way to look
// one up.
class Round {
public:
    void Add(Meeting meeting) { list.push_back(std::move(meeting)); }
    void Forget(const Meeting& meeting) {
        // Leaves `known` as it is: ends are read from the list of the round before, so being gone
        // from there is enough to silence them.
        std::erase_if(list, [&](auto& one) { return Key(one) == Key(meeting); });
    }
    void Clear() { list.clear(), known.clear(); }
    // Becomes the next round; returns the one before.
    Round Replace(Round next) {
        // `known` is filled and sorted only here. Has relies on that order, and on a round that
        // never went through Replace it finds nothing.
        for (auto& meeting : next.list) next.known.push_back(Key(meeting));
        std::sort(next.known.begin(), next.known.end());
        return std::exchange(*this, std::move(next));
    }
    bool Has(const Meeting& meeting) const {
        return std::binary_search(known.begin(), known.end(), Key(meeting));
    }
    std::vector<Meeting> Without(const Round& before) const {
        std::vector<Meeting> rest;
        for (auto& meeting : list)
            if (!before.Has(meeting)) rest.push_back(meeting);
        return rest;
    }

    std::vector<Meeting> list;

private:
    using Keys = std::pair<ObjectHandle*, ObjectHandle*>;
    // The smaller handle comes first, so a pair is the same whichever way round it was found.
    static Keys Key(const Meeting& meeting) { return std::minmax(meeting.a.Handle(), meeting.b.Handle()); }
    std::vector<Keys> known;
};

// What the last step found, kept until the next Find or Clear.
Round inside, touching;

// The components of the collider's object, and those of the body or walker that carries it.
template <class Call>
void Tell(const Pin<Collider>& own, const Pin<Collider>& other, Call call) {
    if (own->IsDestroyed()) return;
    // A list of its own, as a listener may add or remove components while it is being gone
    // through.
    std::vector<Pin<Component>> listeners = own->sceneObject().components();
    auto carrier = own->carrier();
    // A carrier on the same object is already in the list and would be told twice.
    if (carrier && &carrier->sceneObject() != &own->sceneObject())
        for (auto& component : carrier->sceneObject().components()) listeners.push_back(component);
    for (auto& component : listeners)
        if (!component->IsDestroyed()) Guarded("a meeting", [&] { call(*component, *other); });
}

void TellBoth(const Meeting& meeting, void (Component::*call)(Collider&)) {
    auto tell = [&](Component& listener, Collider& other) { (listener.*call)(other); };
    Tell(meeting.a, meeting.b, tell);
    // If the first side is destroyed while it is told, the other hears no more of a beginning, but
    // still hears of an end. Without that it would go on counting something as inside that is
    // gone.
    if (!meeting.a->IsDestroyed() || call == &Component::OnTriggerExit) Tell(meeting.b, meeting.a, tell);
}

struct Touched : btCollisionWorld::ContactResultCallback {
    const Solid& trigger;
    const Solid& other;
    Round& round;
    Touched(const Solid& trigger, const Solid& other, Round& round)
        : trigger(trigger), other(other), round(round) {}
    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int childA,
                             const btCollisionObjectWrapper*, int, int childB) override {
        // Bullet also reports points that are merely near; above zero there is still a gap.
        if (point.getDistance() > 0) return 0;
        // Bullet may hand over the two objects in either order, so the child index is taken from
        // the side that is `other`.
        int child = a->getCollisionObject() == other.bullet.get() ? childA : childB;
        Collider& met = other.ColliderAt(child);
        auto& list = round.list;
        // Looks only at what was added for this pair, from `first` on, so that a collider touched
        // at several points is listed once.
        for (size_t i = first; i < list.size(); i++)
            if (list[i].b.Get() == &met) return 0;
        if (!met.IsDestroyed()) round.Add({trigger.colliders[0], Pin<Collider>(&met), {}, {}});
        return 0;
    }
    size_t first = round.list.size();
};

// Whether two simple forms touch, without how deep and where, which takes Bullet several times as long.
// Nothing for what is made of several forms or of triangles, and for two boxes, which it compares quickly.
std::optional<bool> Touch(const btCollisionObject& a, const btCollisionObject& b) {
    auto &formA = *a.getCollisionShape(), &formB = *b.getCollisionShape();
    bool areBoxes =
        formA.getShapeType() == BOX_SHAPE_PROXYTYPE && formB.getShapeType() == BOX_SHAPE_PROXYTYPE;
    if (!formA.isConvex() || !formB.isConvex() || areBoxes) return {};
    auto &convexA = static_cast<const btConvexShape&>(formA),
         &convexB = static_cast<const btConvexShape&>(formB);
    const btTransform &at = a.getWorldTransform(), &bt = b.getWorldTransform();
    btGjkEpaSolver2::sResults results;
    // The distance is between the cores of the forms, without margins. A ball's core is its middle
    // and its margin the radius, so balls of 0.5 and 0.3 touch at a distance of 0.8 or less.
    if (btGjkEpaSolver2::Distance(&convexA, at, &convexB, bt, at.getOrigin() - bt.getOrigin(), results))
        return results.distance <= convexA.getMargin() + convexB.getMargin();
    if (results.status == btGjkEpaSolver2::sResults::Penetrating) return true;
    // The solver came to no result, which is not the same as no touch; the caller then tests the
    // slower way.
    return {};
}

void FindTriggers(Round& now) {
    // Only near things, of which one has to move.
    struct Near : btBroadphaseAabbCallback {
        const Solid* trigger = nullptr;
        std::vector<Solid*> solids;
        bool process(const btBroadphaseProxy* proxy) override {
            Solid& other = Solid::Of(*proxy);
            // Returning true only means to go on searching. Two things without a carrier both
            // rest, and below, parts of one carrier do not notice each other.
            if (&other == trigger || (!trigger->carrier && !other.carrier)) return true;
            if (trigger->carrier == other.carrier || !LayersMeet(*trigger, other)) return true;
            // Of two triggers numbered 3 and 7, only the search of 3 takes up the pair.
            if (other.isTrigger && other.number < trigger->number) return true;  // found from the other side
            solids.push_back(&other);
            return true;
        }
    } near;
    auto& world = Solid::world();
    for (Solid* trigger : Solid::all()) {
        if (!trigger->isTrigger || trigger->colliders[0]->IsDestroyed()) continue;
        btVector3 low, high;
        trigger->bullet->getAabb(low, high);
        near.trigger = trigger;
        near.solids.clear();
        world.getBroadphase()->aabbTest(low, high, near);
        for (Solid* other : near.solids) {
            // The `if` asks whether there is an answer at all, and `*touch` is the answer. Even a
            // no settles the pair; only an empty one goes on to the contact test.
            if (auto touch = Touch(*trigger->bullet, *other->bullet)) {
                if (*touch && !other->colliders[0]->IsDestroyed())
                    now.Add({trigger->colliders[0], other->colliders[0], {}, {}});
                continue;
            }
            Touched touched(*trigger, *other, now);
            world.contactPairTest(trigger->bullet.get(), other->bullet.get(), touched);
        }
    }
}

void FindContacts(Round& now) {
    auto& dispatcher = *Solid::world().getDispatcher();
    for (int i = 0; i < dispatcher.getNumManifolds(); i++) {
        auto& manifold = *dispatcher.getManifoldByIndexInternal(i);
        // Bullet keeps a manifold while two bounding boxes overlap, even if nothing touches.
        if (!manifold.getNumContacts()) continue;
        Solid &a = Solid::Of(*manifold.getBody0()), &b = Solid::Of(*manifold.getBody1());
        if (!LayersMeet(a, b)) continue;
        // The first point stands for place, normal and colliders, but the impulse is summed: a box
        // landing on four corners with 2 each reports 8.
        auto& point = manifold.getContactPoint(0);
        float impulse = 0;
        for (int k = 0; k < manifold.getNumContacts(); k++)
            impulse += manifold.getContactPoint(k).getAppliedImpulse();
        now.Add({Pin<Collider>(&a.ColliderAt(point.m_index0)), Pin<Collider>(&b.ColliderAt(point.m_index1)),
                 FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB), impulse});
    }
}

}  // namespace

void Meetings::Find() {
    Round now;
    FindTriggers(now);
    // The new round is in place before anyone is told, and ends are told before beginnings.
    auto before = inside.Replace(std::move(now));
    for (auto& meeting : before.list)
        if (!inside.Has(meeting)) TellBoth(meeting, &Component::OnTriggerExit);
    for (auto& meeting : inside.Without(before)) {
        if (!meeting.a->IsDestroyed() && !meeting.b->IsDestroyed())
            TellBoth(meeting, &Component::OnTriggerEnter);
        else
            inside.Forget(meeting);  // who was not told of a beginning hears of no end
    }

    Round contacts;
    FindContacts(contacts);
    before = touching.Replace(std::move(contacts));
    for (auto& one : touching.Without(before)) {
        // A trigger's listener above may have destroyed one of them since the contact was found.
        if (one.a->IsDestroyed() || one.b->IsDestroyed()) continue;
        Tell(one.a, one.b, [&](Component& listener, Collider& other) {
            listener.OnContact({*one.a, other, one.point, one.normal, one.impulse});
        });
        Tell(one.b, one.a, [&](Component& listener, Collider& other) {
            // The normal points from b to a, so it is reversed for b: each side gets the one that
            // leads away from the other.
            listener.OnContact({*one.b, other, one.point, -one.normal, one.impulse});
        });
    }
}

void Meetings::Clear() {
    // Drops both rounds without telling of any end.
    inside.Clear(), touching.Clear();
}

}  // namespace Engine
