#pragma once

#include "engine/asset/Mesh.h"
#include "engine/object/SceneObject.h"

class btCollisionShape;

namespace Engine {

class RigidBody;
class Solid;

// Gives its object a solid form, or one that only notices (a trigger). Without a RigidBody on the object or above it,
// it is scenery, which rests but follows its object when that is moved.
class Collider : public Component {
    LAMPLIT_OBJECT(Collider, (Component), center, isTrigger)

public:
    Vector3 center;
    bool isTrigger = false;

    Ref<RigidBody> body() const;
    void Rebuild();  // after a change of its measures while enabled

    // Its triangles in its own space, three corners each.
    virtual std::vector<Vector3> Triangles() const { return {}; }

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    friend class Solid;
    friend class RigidBody;
    virtual btCollisionShape* MakeShape(const Vector3& scale) const { return nullptr; }

private:
    Pin<Solid> solid;
};

class BoxCollider : public Collider {
    LAMPLIT_OBJECT(BoxCollider, (Collider), size)
public:
    Vector3 size{1, 1, 1};
    std::vector<Vector3> Triangles() const override;

protected:
    btCollisionShape* MakeShape(const Vector3& scale) const override;
};

class SphereCollider : public Collider {
    LAMPLIT_OBJECT(SphereCollider, (Collider), radius)
public:
    float radius = 0.5f;

protected:
    btCollisionShape* MakeShape(const Vector3& scale) const override;
};

// Upright; its height includes both caps.
class CapsuleCollider : public Collider {
    LAMPLIT_OBJECT(CapsuleCollider, (Collider), radius, height)
public:
    float radius = 0.3f, height = 1.7f;
    std::vector<Vector3> Triangles() const override;

protected:
    btCollisionShape* MakeShape(const Vector3& scale) const override;
};

class MeshCollider : public Collider {
    LAMPLIT_OBJECT(MeshCollider, (Collider), mesh, convex)
public:
    Pin<Mesh> mesh;
    bool convex = false;  // wrapped in a skin without dents; needed for bodies that move
    std::vector<Vector3> Triangles() const override;

protected:
    btCollisionShape* MakeShape(const Vector3& scale) const override;
};

}  // namespace Engine
