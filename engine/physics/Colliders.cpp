/*
 * Gives each kind of collider its three forms: the numbers that tell whether it was changed, the
 * Bullet shape it collides with, and plain triangles. Shapes are made around their own middle with
 * the object's scale worked in, while triangles include `center` and leave the scale out.
 * MakeShape returns null where the measures leave no body, and otherwise a new shape that the
 * caller has to own.
 */
#include <cmath>
#include <memory>

#include "engine/math/Scalar.h"
#include "engine/physics/Solid.h"

namespace Engine {

// A mirrored object has a negative scale, but Bullet needs sizes that are not negative.
static btVector3 Size(const Vector3& v) {
    return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}

// A prism of eight sides stands for everything round: enough to walk around it.
static std::vector<Vector3> Prism(const Vector3& center, float radius, float height) {
    // Each side gives two triangles and a wedge of the top, so 72 corners in all; the bottom stays
    // open.
    std::vector<Vector3> corners;
    auto at = [&](int i, float y) {
        float angle = 2 * pi * float(i) / 8;
        return center + Vector3{std::sin(angle) * radius, y, std::cos(angle) * radius};
    };
    float h = height / 2;
    for (int i = 0; i < 8; i++)
        for (auto& p : {at(i, -h), at(i + 1, -h), at(i + 1, h), at(i, -h), at(i + 1, h), at(i, h), at(i, h),
                        at(i + 1, h), center + Vector3{0, h, 0}})
            corners.push_back(p);
    return corners;
}

Collider::Measures BoxCollider::measures() const {
    return {center.x, center.y, center.z, float(isTrigger), size.x, size.y, size.z};
}

btCollisionShape* BoxCollider::MakeShape(const Vector3& scale, bool) const {
    btVector3 half = Size(size * scale) * 0.5f;
    if (half.x() <= 0 || half.y() <= 0 || half.z() <= 0) return nullptr;
    auto* box = new btBoxShape(half);
    // Bullet keeps the margin inside the box, so it must stay below the thinnest half. A half of
    // 0.01 gets 0.004 instead of 0.02.
    box->setMargin(std::min({0.02f, half.x() * 0.4f, half.y() * 0.4f, half.z() * 0.4f}));
    return box;
}

std::vector<Vector3> BoxCollider::Triangles() const {
    // The bits of a corner's number choose its sides: 4 for x, 2 for y, 1 for z, so 5 is +x, -y,
    // +z. The order within a face makes it look outwards and has to be kept.
    static const int faces[6][4] = {{0, 1, 3, 2}, {4, 6, 7, 5}, {0, 4, 5, 1},
                                    {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 5, 7, 3}};
    std::vector<Vector3> corners;
    auto corner = [&](int i) {
        return center +
               Vector3{i & 4 ? size.x : -size.x, i & 2 ? size.y : -size.y, i & 1 ? size.z : -size.z} * 0.5f;
    };
    for (auto& f : faces)
        for (int i : {0, 1, 2, 0, 2, 3}) corners.push_back(corner(f[i]));
    return corners;
}

Collider::Measures SphereCollider::measures() const {
    return {center.x, center.y, center.z, float(isTrigger), radius};
}

btCollisionShape* SphereCollider::MakeShape(const Vector3& scale, bool) const {
    btVector3 size = Size(scale);
    // A ball cannot be stretched, so the largest axis counts: radius 0.5 at scale (1, 2, 1) gives
    // 1.
    return radius > 0 ? new btSphereShape(radius * size[size.maxAxis()]) : nullptr;
}

std::vector<Vector3> SphereCollider::Triangles() const {
    return Prism(center, radius, radius * 1.8f);
}

Collider::Measures CapsuleCollider::measures() const {
    return {center.x, center.y, center.z, float(isTrigger), radius, height};
}

btCollisionShape* CapsuleCollider::MakeShape(const Vector3& scale, bool) const {
    btVector3 size = Size(scale);
    // The wider of the two flat axes sets the radius. Radius 0.3 and height 1.7 at scale 2 give
    // 0.6 and 3.4 - 1.2 = 2.2 between the caps.
    float wide = radius * std::max(size.x(), size.z());
    return wide > 0 ? new btCapsuleShape(wide, std::max(0.0f, height * size.y() - 2 * wide)) : nullptr;
}

std::vector<Vector3> CapsuleCollider::Triangles() const {
    return Prism(center, radius, height);
}

Collider::Measures MeshCollider::measures() const {
    // Another mesh is told by its address: only being different counts.
    auto address = reinterpret_cast<uintptr_t>(mesh.Get());
    // A float holds whole numbers exactly up to 24 bits, so the address is laid down in two pieces
    // of that size. In one float, nearby addresses could come out equal.
    return {center.x,
            center.y,
            center.z,
            float(isTrigger),
            float(convex),
            float(address & 0xffffff),
            float(address >> 24 & 0xffffff)};
}

btCollisionShape* MeshCollider::MakeShape(const Vector3& scale, bool withoutDents) const {
    auto corners = Triangles();
    if (corners.size() < 3) return nullptr;
    // Triangles added `center`; it comes off before scaling, as the shape lies around its own
    // middle.
    for (auto& corner : corners) corner = (corner - center) * scale;
    if (convex || withoutDents) {
        auto* hull = new btConvexHullShape;
        // `false` puts off working out the bounds for each point, which makes the recalcLocalAabb
        // after the loop necessary.
        for (auto& corner : corners) hull->addPoint(ToBullet(corner), false);
        hull->recalcLocalAabb();
        hull->optimizeConvexHull();
        return hull;
    }
    // Bullet's shape only points at its triangles, so they are tied to it here and live as long as
    // it does.
    struct OwnMesh : btBvhTriangleMeshShape {
        std::unique_ptr<btTriangleMesh> triangles;
        explicit OwnMesh(std::unique_ptr<btTriangleMesh> mesh)
            : btBvhTriangleMeshShape(mesh.get(), true), triangles(std::move(mesh)) {}
    };
    auto triangles = std::make_unique<btTriangleMesh>();
    // A scale of (-1, 1, 1) turns each triangle inside out; swapping its second and third corner
    // turns it back.
    bool mirrored = scale.x * scale.y * scale.z < 0;  // its front would face inwards
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
        triangles->addTriangle(ToBullet(corners[i]), ToBullet(corners[i + (mirrored ? 2 : 1)]),
                               ToBullet(corners[i + (mirrored ? 1 : 2)]));
    return new OwnMesh(std::move(triangles));
}

std::vector<Vector3> MeshCollider::Triangles() const {
    std::vector<Vector3> corners;
    // Without a mesh the list stays empty, and MakeShape then makes no shape.
    if (mesh)
        for (auto& section : mesh->sections)
            for (uint32_t index : section.indices)
                corners.push_back(center + section.vertices[index].position);
    return corners;
}

}  // namespace Engine
