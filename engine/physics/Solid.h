#pragma once

// Private to this room: what the parts of the game's physics are in Bullet.

#include <btBulletDynamicsCommon.h>

#include <memory>
#include <vector>

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace Engine {

// Both count x right, y up and z forward without caring for hands, so nothing is mirrored.
inline btVector3 ToBullet(const Vector3& v) {
    return {v.x, v.y, v.z};
}
inline Vector3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
inline btQuaternion ToBullet(const Quaternion& q) {
    return {q.x, q.y, q.z, q.w};
}
inline Quaternion FromBullet(const btQuaternion& q) {
    return {q.x(), q.y(), q.z(), q.w()};
}
inline btTransform PlaceAt(const Vector3& at, const Quaternion& turn = {}) {
    return btTransform(ToBullet(turn), ToBullet(at));
}

class Ragdoll;

// One thing in Bullet's world: a collider by itself, or a free body with all of its colliders.
class Solid : public Object {
public:
    explicit Solid(Collider& collider);
    Solid(RigidBody& body, const std::vector<Collider*>& parts);
    ~Solid() override;
    void Remove();

    // Takes its object's place if that was written. False when it has to be made anew, since its size
    // changed.
    bool Follow();
    void WherePutDown(Vector3& position, Quaternion& rotation) const;  // its object's, as Bullet has it
    void WriteBack();         // gives a free body's place to its object
    bool isOutdated() const;  // its measures were written
    void Renew();

    Collider& ColliderAt(int child) const { return *colliders[colliders.size() == 1 ? 0 : size_t(child)]; }
    int layer() const { return owner->layer; }
    SceneObject& object() const { return *owner; }
    bool isScenery() const { return !carrier && !isTrigger; }

    std::unique_ptr<btRigidBody> bullet;
    // They keep their memory, so that whoever is inside a trigger when it ends can still be named.
    std::vector<Pin<Collider>> colliders;
    bool isTrigger = false, isFree = false;
    unsigned number = 0;     // in the order of their making
    Ref<Component> carrier;  // the body or walker that moves it
    // Set for a limb of a fallen puppet: its object goes its own way, and the other limbs are no obstacle.
    const Ragdoll* puppet = nullptr;

    static const std::vector<Solid*>& all();
    static btDiscreteDynamicsWorld& world();
    static void EndWorld();
    static Solid& Of(const btCollisionObject& object) {
        return *static_cast<Solid*>(object.getUserPointer());
    }
    static Solid& Of(const btBroadphaseProxy& proxy) {
        return Of(*static_cast<btCollisionObject*>(proxy.m_clientObject));
    }

private:
    void Enter(btCollisionShape& shape, float mass);
    void WakeNeighbours();
    btTransform Place() const;

    Pin<SceneObject> owner;
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    Vector3 middle;  // of its mass, seen from its object
    Vector3 scale;
    std::vector<Collider::Measures> built;
    unsigned seen = 0;
};

unsigned LayersThatMeet(int layer);
inline bool LayersMeet(const Solid& a, const Solid& b) {
    return LayersThatMeet(a.layer()) & (1u << b.layer());
}

// Brings every solid to where its object is now.
void FollowObjects();

}  // namespace Engine
