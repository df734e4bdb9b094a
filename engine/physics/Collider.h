#pragma once

#include <array>
#include <vector>

#include "engine/asset/Mesh.h"
#include "engine/object/SceneObject.h"

class btCollisionShape;

namespace Engine {

class RigidBody;
class Solid;

// Gives its object a solid form, or one that only notices (a trigger). By itself it is scenery, which rests
// but follows its object when that is moved. With a RigidBody or a CharacterController on its object or
// above, it moves with that and pushes; only what such a one carries is noticed by triggers.
//
// Measures written while it lives hold from the next physics step on, or at once after Rebuild.
class Collider : public Component {
    LAMPLIT_OBJECT(Collider, (Component), center, isTrigger)

public:
    Vector3 center;
    bool isTrigger = false;

    Ref<RigidBody> body() const;
    Ref<Component> carrier() const;  // the body or walker that it moves with
    void Rebuild();

    // Its triangles in its own space, three corners each.
    virtual std::vector<Vector3> Triangles() const { return {}; }

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    friend class Solid;
    friend class RigidBody;
    using Measures = std::array<float, 8>;
    virtual Measures measures() const { return {center.x, center.y, center.z, float(isTrigger)}; }
    // Around its own middle. One that moves or notices has to be without dents.
    virtual btCollisionShape* MakeShape(const Vector3& scale, bool withoutDents) const { return nullptr; }

private:
    Pin<Solid> solid;  // unless it is part of a free body
};

class BoxCollider : public Collider {
    LAMPLIT_OBJECT(BoxCollider, (Collider), size)
public:
    Vector3 size{1, 1, 1};
    std::vector<Vector3> Triangles() const override;

protected:
    Measures measures() const override;
    btCollisionShape* MakeShape(const Vector3& scale, bool withoutDents) const override;
};

class SphereCollider : public Collider {
    LAMPLIT_OBJECT(SphereCollider, (Collider), radius)
public:
    float radius = 0.5f;
    std::vector<Vector3> Triangles() const override;

protected:
    Measures measures() const override;
    btCollisionShape* MakeShape(const Vector3& scale, bool withoutDents) const override;
};

// Upright; its height includes both caps.
class CapsuleCollider : public Collider {
    LAMPLIT_OBJECT(CapsuleCollider, (Collider), radius, height)
public:
    float radius = 0.3f, height = 1.7f;
    std::vector<Vector3> Triangles() const override;

protected:
    Measures measures() const override;
    btCollisionShape* MakeShape(const Vector3& scale, bool withoutDents) const override;
};

// Rays meet its triangles from the front only.
class MeshCollider : public Collider {
    LAMPLIT_OBJECT(MeshCollider, (Collider), mesh, convex)
public:
    Pin<Mesh> mesh;
    bool convex = false;  // wrapped in a skin without dents, as everything that moves freely is
    std::vector<Vector3> Triangles() const override;

protected:
    Measures measures() const override;
    btCollisionShape* MakeShape(const Vector3& scale, bool withoutDents) const override;
};

}  // namespace Engine
