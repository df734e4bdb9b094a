#pragma once

// Private to this room: what the parts of the game's physics are in Bullet.

#include <btBulletDynamicsCommon.h>

#include <memory>
#include <vector>

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace Engine {

// Both count x right, y up and z forward without caring for hands, so nothing is mirrored.
inline btVector3 ToBullet(const Vector3& v) { return {v.x, v.y, v.z}; }
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btQuaternion ToBullet(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }
inline Quaternion FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }

inline btTransform PlaceAt(const Vector3& at, const Quaternion& turn = {}) { return btTransform(ToBullet(turn), ToBullet(at)); }

// One thing in Bullet's world: a collider by itself, or a body with all of its colliders.
class Solid : public Object {
public:
    Solid(Collider& collider);
    Solid(RigidBody& body, const std::vector<Collider*>& colliders);
    ~Solid() override;

    void Remove();
    void Follow();      // takes its object's place if that was written
    void WriteBack();   // and gives it back, for bodies that move by themselves
    Collider* ColliderAt(int child) const;
    bool isTrigger() const { return trigger; }
    bool isScenery() const { return scenery; }
    int layer() const;
    SceneObject& object() const { return *owner; }

    std::unique_ptr<btRigidBody> bullet;
    std::vector<Ref<Collider>> colliders;

    static std::vector<Solid*>& all();
    static btDiscreteDynamicsWorld& world();
    static void EndWorld();

private:
    void Add(Collider& collider, btCompoundShape& whole);
    void Enter(float mass);
    btTransform Place() const;

    Pin<SceneObject> owner;
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::unique_ptr<btCompoundShape> compound;
    std::vector<std::unique_ptr<btTriangleMesh>> meshes;
    unsigned seen = 0;
    Vector3 scale;
    bool trigger = false, scenery = false;
};

unsigned LayersThatMeet(int layer);

}  // namespace Engine
