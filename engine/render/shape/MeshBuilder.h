#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/asset/Mesh.h"
#include "engine/math/Matrix.h"
#include "engine/math/Random.h"

namespace Engine {

// Lays simple shapes into a mesh, section by section, under a pen with a place, a material and a colour.
// Textures keep their size in metres, whatever they are laid on.
class MeshBuilder {
public:
    explicit MeshBuilder(Mesh& mesh) : mesh(mesh) {}

    // How many metres one repeat of a material's texture covers.
    static float MetresPerRepeat(const std::string& material);

    void Use(const std::string& material, const Color& tint);
    void Tint(const Color& value) { tint = value; }
    const Color& tinted() const { return tint; }
    float perMetre() const { return repeat; }

    Matrix place;  // of what comes next
    // Runs a part of the work further down the tree of places.
    void At(const Vector3& position, const Vector3& turn, const Vector3& scale,
            const std::function<void()>& work);

    uint32_t Vertex(const Vector3& p, const Vector3& normal, Vector2 uv, const Color& color);
    void Triangle(uint32_t a, uint32_t b, uint32_t c);

    // Four corners in the order in which the front shows them counter-clockwise to the maths, (b - a) × (d -
    // a) outward.
    void Quad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, Vector2 offset = {});
    // Shows a whole picture, upright, to whoever stands before its front (+z). From its middle.
    void Picture(const Vector3& middle, float width, float height);
    // With cut edges that catch the light; grain along the longest side.
    void Box(const Vector3& middle, const Vector3& size, float bevel = 0.012f, float edge = 1.35f,
             bool bottom = true);
    void Beam(const Vector3& from, const Vector3& to, float width, float height, float bevel = 0.01f);
    // Any sheet over u and v from 0 to 1; its front is dP/du × dP/dv.
    using Surface = std::function<Vector3(float u, float v)>;
    using Tints = std::function<Color(float u, float v)>;
    void Sheet(int across, int along, const Surface& point, Vector2 uvScale, bool turned = false,
               const Tints& tints = nullptr, Vector2 uvFrom = {});
    // A profile of (radius, height), from the bottom up, turned around the y axis.
    void Lathe(const std::vector<Vector2>& profile, int sides, bool smooth = true, Vector2 uvScale = {},
               float vFrom = 0);
    void Prism(const std::vector<Vector2>& profile, int sides, float turn = 0);
    void Rod(const Vector3& from, const Vector3& to, float radius, float endRadius, int sides = 10,
             bool caps = true);
    void Ball(const Vector3& middle, const Vector3& radius, int sides = 12, int rings = 8);
    void Tube(const std::vector<Vector3>& points, float radius, float endRadius, int sides = 6);

private:
    struct CutBox {
        Vector3 middle, half;  // half its size
        float cut = 0;         // how much its edges lose
        Vector2 offset{};      // of its textures
    };
    void Face(const CutBox& box, int axis, int side);
    // Along an axis, on these sides of the two others; gives its first vertex.
    uint32_t Edge(const CutBox& box, int axis, int onU, int onV, const Color& color);

    Mesh& mesh;
    MeshSection* section = nullptr;
    Color tint;
    float repeat = 1;
};

// Lighter or darker; the opacity, which says how freely a point hangs, stays.
inline Color operator*(const Color& c, float k) {
    return {c.r * k, c.g * k, c.b * k, c.a};
}

}  // namespace Engine
