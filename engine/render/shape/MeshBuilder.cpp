/*
 * Lays boxes, sheets, turned profiles and tubes as vertices and triangles into the sections of a
 * mesh, one for each material. Use has to come first, since section is null until then. The shapes
 * end in Vertex, which moves a point and its normal by place, and Triangle, which joins the
 * numbers Vertex gave. At, Beam and Rod change place for their own work and then put the former
 * one back.
 */
#include "engine/render/shape/MeshBuilder.h"

#include <algorithm>
#include <stdexcept>

#include "engine/math/Scalar.h"

namespace Engine {

float MeshBuilder::MetresPerRepeat(const std::string& material) {
    static const std::map<std::string, float> sizes = {{"Plaster", 3.2f}, {"Paving", 3},   {"Earth", 3},
                                                       {"Rock", 2},       {"Wash", 3},     {"Wood", 0.9f},
                                                       {"Tile", 1.1f},    {"Cloth", 0.8f}, {"Paper", 0.9f},
                                                       {"Leaf", 0.5f},    {"Metal", 0.9f}, {"Lacquer", 0.9f}};
    // A name without an entry gets one metre, and no entry is zero, so Use can divide by it.
    auto found = sizes.find(material);
    return found == sizes.end() ? 1 : found->second;
}

void MeshBuilder::Use(const std::string& material, const Color& value) {
    std::string address = "Materials/" + material + ".mat";
    auto found = std::find_if(mesh.sections.begin(), mesh.sections.end(),
                              [&](auto& one) { return one.material == address; });
    if (found == mesh.sections.end()) {
        mesh.sections.push_back({address, {}, {}});
        found = mesh.sections.end() - 1;
    }
    // Taken after push_back, which may move the sections in memory. Vertex numbers count within
    // one section, so a Use between Vertex and its Triangle would join the wrong corners.
    section = &*found;
    repeat = 1 / MetresPerRepeat(material);
    tint = value;
}

void MeshBuilder::At(const Vector3& position, const Vector3& turn, const Vector3& scale,
                     const std::function<void()>& work) {
    Matrix before = place;
    place = place * Matrix::Compose(position, Quaternion::Euler(turn), scale);
    work();
    place = before;
}

// Ten times what the largest house needs: whoever gets here has lost a decimal point.
constexpr size_t mostVertices = 300000;

uint32_t MeshBuilder::Vertex(const Vector3& p, const Vector3& normal, Vector2 uv, const Color& color) {
    // Counts what earlier shapes left in this section too. Parts::Build catches the error and puts
    // a box in the part's place.
    if (section->vertices.size() >= mostVertices)
        throw std::length_error("a shape has at most " + std::to_string(mostVertices) +
                                " corners of one material; a measure is too large or too fine");
    // A normal is turned by the inverse transposed: the cross products of the columns.
    Vector3 x{place.m[0][0], place.m[1][0], place.m[2][0]}, y{place.m[0][1], place.m[1][1], place.m[2][1]},
        z{place.m[0][2], place.m[1][2], place.m[2][2]};
    // If place stretches x by 2, the products are (1, 0, 0), (0, 2, 0) and (0, 0, 2): the normal
    // (1, 1, 0) becomes (1, 2, 0), leaning away from the stretched axis as the surface does.
    Vector3 turned =
        Vector3::Cross(y, z) * normal.x + Vector3::Cross(z, x) * normal.y + Vector3::Cross(x, y) * normal.z;
    // The products carry the determinant's sign, so under a scale of (-1, 1, 1) the normals would
    // point inward.
    if (Vector3::Dot(Vector3::Cross(x, y), z) < 0) turned = -turned;  // a mirrored place
    section->vertices.push_back({place.Point(p), turned / std::max(turned.Length(), 1e-12f), uv, color});
    return uint32_t(section->vertices.size() - 1);
}

void MeshBuilder::Triangle(uint32_t a, uint32_t b, uint32_t c) {
    section->indices.insert(section->indices.end(), {a, b, c});
}

void MeshBuilder::Quad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d,
                       Vector2 offset) {
    Vector3 normal = Vector3::Cross(b - a, d - a);
    // If a and b fall together the first product is zero, and the triangle b, c, d gives the
    // direction. Prism needs this where a band starts on the axis.
    if (normal.SquaredLength() < 1e-12f) normal = Vector3::Cross(c - b, d - b);
    normal = normal / std::max(normal.Length(), 1e-12f);
    // uv counts repeats from a, along the first edge and across it: at 0.9 metres a repeat, an
    // edge of 1.8 metres spans 2.
    Vector3 u = (b - a).Normalized(), w = Vector3::Cross(normal, u);
    auto uv = [&](const Vector3& p) {
        return Vector2{Vector3::Dot(p - a, u) * repeat, -Vector3::Dot(p - a, w) * repeat} + offset;
    };
    uint32_t i = Vertex(a, normal, uv(a), tint);
    Vertex(b, normal, uv(b), tint);
    Vertex(c, normal, uv(c), tint);
    Vertex(d, normal, uv(d), tint);
    Triangle(i, i + 1, i + 2);
    Triangle(i, i + 2, i + 3);
}

void MeshBuilder::Picture(const Vector3& middle, float width, float height) {
    // Whoever looks at the front has +x on the left.
    Vector3 x{width / 2, 0, 0}, y{0, height / 2, 0}, front{0, 0, 1};
    uint32_t i = Vertex(middle - x - y, front, {1, 1}, tint);
    Vertex(middle + x - y, front, {0, 1}, tint);
    Vertex(middle + x + y, front, {0, 0}, tint);
    Vertex(middle - x + y, front, {1, 0}, tint);
    Triangle(i, i + 1, i + 2);
    Triangle(i, i + 2, i + 3);
}

static float& Axis(Vector3& v, int axis) {
    return axis == 0 ? v.x : axis == 1 ? v.y : v.z;
}
static float Axis(const Vector3& v, int axis) {
    return axis == 0 ? v.x : axis == 1 ? v.y : v.z;
}

// In cyclic order, so u × v points along the positive axis (y × z = x); the winding in Face and
// Edge rests on it.
static const int others[3][2] = {{1, 2}, {2, 0}, {0, 1}};  // the two other axes of each

void MeshBuilder::Box(const Vector3& middle, const Vector3& size, float bevel, float edge, bool bottom) {
    CutBox box{middle, size * 0.5f};
    // A smaller bevel leaves the box sharp, without edges and corners. The cut stops at half the
    // smallest half size, so faces keep some width: a board 0.02 thick loses 0.005, not 0.012.
    if (bevel >= 0.007f) box.cut = std::min(bevel, std::min({box.half.x, box.half.y, box.half.z}) * 0.5f);
    // Neighbours don't show the same spot.
    box.offset = {middle.x * 0.37f + middle.z * 0.11f, middle.y * 0.23f + middle.z * 0.29f};
    for (int axis = 0; axis < 3; axis++)
        for (int side : {-1, 1})
            if (axis != 1 || side > 0 || bottom) Face(box, axis, side);
    if (box.cut <= 0) return;

    // The first vertex of each edge. Without a bottom the four lower ones stay unset, and the
    // corner loop has to skip the corners that would read them.
    uint32_t edges[3][2][2];
    for (int axis = 0; axis < 3; axis++) {  // the twelve cut edges …
        int u = others[axis][0], v = others[axis][1];
        for (int onU : {-1, 1})
            for (int onV : {-1, 1})
                if (bottom || !((u == 1 && onU < 0) || (v == 1 && onV < 0)))
                    edges[axis][onU > 0][onV > 0] = Edge(box, axis, onU, onV, tint * edge);
    }
    for (int corner = 0; corner < 8; corner++) {  // … and the eight corners between their ends
        bool x = corner & 1, y = corner & 2, z = corner & 4;
        if (!bottom && !y) continue;
        // Edge numbers its corners 0 start and 1 end on the u side, 2 end and 3 start on the v
        // side. Along z, u is x and v is y; along y, u is z.
        uint32_t alongZ = edges[2][x][y], onX = alongZ + (z ? 1 : 0), onY = alongZ + (z ? 2 : 3),
                 onZ = edges[1][z][x] + (y ? 1 : 0);
        // Each negative side reverses the winding: corner 7 has none and takes the direct order,
        // corner 6 has one and takes the reverse.
        if (x ^ y ^ z)
            Triangle(onX, onY, onZ);
        else
            Triangle(onX, onZ, onY);
    }
}

void MeshBuilder::Face(const CutBox& box, int axis, int side) {
    bool grained = section->material.find("Wood") != std::string::npos ||
                   section->material.find("Lacquer") != std::string::npos;
    int u = others[axis][0], v = others[axis][1];
    Vector3 normal;
    Axis(normal, axis) = float(side);
    uint32_t corners[4];
    // Round as (-u, -v), (+u, -v), (+u, +v), (-u, +v), drawn in by the cut to leave room for
    // Edge's strips. That order faces along the positive axis, so the negative side reverses its
    // triangles.
    for (int i = 0; i < 4; i++) {
        Vector3 p = box.middle;
        Axis(p, axis) += float(side) * Axis(box.half, axis);
        Axis(p, u) += (i == 1 || i == 2 ? 1.0f : -1.0f) * (Axis(box.half, u) - box.cut);
        Axis(p, v) += (i >= 2 ? 1.0f : -1.0f) * (Axis(box.half, v) - box.cut);
        Vector2 uv = axis == 0 ? Vector2{p.z, -p.y} : axis == 1 ? Vector2{p.x, p.z} : Vector2{p.x, -p.y};
        // The texture's v follows the longer side of the face, and with it the grain.
        if (grained)
            uv = Axis(box.half, u) > Axis(box.half, v) ? Vector2{Axis(p, v), Axis(p, u)}
                                                       : Vector2{Axis(p, u), Axis(p, v)};
        corners[i] = Vertex(p, normal, uv * repeat + box.offset, tint);
    }
    if (side > 0)
        Triangle(corners[0], corners[1], corners[2]), Triangle(corners[0], corners[2], corners[3]);
    else
        Triangle(corners[0], corners[2], corners[1]), Triangle(corners[0], corners[3], corners[2]);
}

uint32_t MeshBuilder::Edge(const CutBox& box, int axis, int onU, int onV, const Color& color) {
    int u = others[axis][0], v = others[axis][1];
    Vector3 towardsU, towardsV, from = box.middle, to = box.middle;
    Axis(towardsU, u) = float(onU), Axis(towardsV, v) = float(onV);
    Axis(from, axis) -= Axis(box.half, axis) - box.cut, Axis(to, axis) += Axis(box.half, axis) - box.cut;
    Vector3 outer = towardsU * Axis(box.half, u) + towardsV * (Axis(box.half, v) - box.cut),
            inner = towardsU * (Axis(box.half, u) - box.cut) + towardsV * Axis(box.half, v);
    Vector2 along{0, Axis(box.half, axis) * 2 * repeat}, across{0.02f, 0};
    // Both normals have length 1 (0.64 + 0.36) and lean to their neighbouring faces, so the flat
    // strip is shaded as if round. Box relies on the order of these four.
    uint32_t first = Vertex(from + outer, towardsU * 0.8f + towardsV * 0.6f, box.offset, color);
    Vertex(to + outer, towardsU * 0.8f + towardsV * 0.6f, box.offset + along, color);
    Vertex(to + inner, towardsU * 0.6f + towardsV * 0.8f, box.offset + along + across, color);
    Vertex(from + inner, towardsU * 0.6f + towardsV * 0.8f, box.offset + across, color);
    if (onU * onV < 0)
        Triangle(first, first + 1, first + 2), Triangle(first, first + 2, first + 3);
    else
        Triangle(first, first + 2, first + 1), Triangle(first, first + 3, first + 2);
    return first;
}

void MeshBuilder::Beam(const Vector3& from, const Vector3& to, float width, float height, float bevel) {
    Matrix before = place;
    // LookRotation points z at the far end, so the length is the third measure.
    place = place * Matrix::Compose((from + to) * 0.5f, Quaternion::LookRotation(to - from), Vector3::one);
    Box({}, {width, height, Vector3::Distance(from, to)}, bevel);
    place = before;
}

void MeshBuilder::Sheet(int across, int along, const Surface& point, Vector2 uvScale, bool turned,
                        const Tints& tints, Vector2 uvFrom) {
    // With these slopes point is called at least five times for a vertex, so it must give the same
    // answer for the same u and v: dice belong outside it.
    constexpr float e = 1e-3f;
    uint32_t first = uint32_t(section->vertices.size());
    for (int j = 0; j <= along; j++)
        for (int i = 0; i <= across; i++) {
            float u = float(i) / float(across), v = float(j) / float(along);
            float u0 = std::max(0.0f, u - e), u1 = std::min(1.0f, u + e), v0 = std::max(0.0f, v - e),
                  v1 = std::min(1.0f, v + e);
            Vector3 du = point(u1, v) - point(u0, v), dv = point(u, v1) - point(u, v0);
            // At a pole one direction has no length: look a little beside it.
            if (du.SquaredLength() < 1e-14f) {
                // On a dome with its top at v = 0, u moves nothing there, so the slope comes from
                // v = 0.01; the upper half looks back and stays within 1.
                float beside = v < 0.5f ? v + 0.01f : v - 0.01f;
                du = point(u1, beside) - point(u0, beside);
            }
            if (dv.SquaredLength() < 1e-14f) {
                float beside = u < 0.5f ? u + 0.01f : u - 0.01f;
                dv = point(beside, v1) - point(beside, v0);
            }
            Vector3 normal = Vector3::Cross(du, dv);
            normal = normal / std::max(normal.Length(), 1e-20f);
            Vertex(point(u, v), turned ? -normal : normal, uvFrom + Vector2{u * uvScale.x, v * uvScale.y},
                   tints ? tints(u, v) : tint);
        }
    for (int j = 0; j < along; j++)
        for (int i = 0; i < across; i++) {
            uint32_t a = first + uint32_t(j * (across + 1) + i), b = a + uint32_t(across) + 1;
            if (!turned)
                Triangle(a, a + 1, b + 1), Triangle(a, b + 1, b);
            else
                Triangle(a, b + 1, a + 1), Triangle(a, b, b + 1);
        }
}

void MeshBuilder::Lathe(const std::vector<Vector2>& p, int sides, bool smooth, Vector2 uvScale, float vFrom) {
    float length = 0, widest = 0;
    for (size_t i = 0; i < p.size(); i++) {
        if (i) length += (p[i] - p[i - 1]).Length();
        widest = std::max(widest, p[i].x);
    }
    // A whole number of repeats closes the seam: a radius of 0.5 in Wood gives 3.14 / 0.9 = 3.49,
    // rounded to 3.
    if (uvScale.x == 0) uvScale = {std::max(1.0f, std::round(2 * pi * widest * repeat)), length * repeat};
    auto around = [&](int i) {
        float a = 2 * pi * float(i) / float(sides);
        return Vector3{std::sin(a), 0, std::cos(a)};
    };
    // The normal is the profile's direction way turned by a right angle, outward if the profile
    // runs upward; a step straight outward, like Rod's lower cap, faces down. The last vertex
    // repeats the first with another u for the seam.
    auto ring = [&](Vector2 at, Vector2 way, float done) {
        for (int i = 0; i <= sides; i++)
            Vertex(around(i) * at.x + Vector3{0, at.y, 0}, around(i) * way.y - Vector3{0, way.x, 0},
                   {(1 - float(i) / float(sides)) * uvScale.x,
                    vFrom + uvScale.y * (1 - done / std::max(length, 1e-6f))},
                   tint);
    };
    uint32_t stride = uint32_t(sides) + 1;
    auto join = [&](uint32_t low) {
        for (uint32_t i = 0; i < uint32_t(sides); i++)
            Triangle(low + i, low + i + 1, low + stride + i + 1),
                Triangle(low + i, low + stride + i + 1, low + stride + i);
    };
    float done = 0;
    uint32_t first = uint32_t(section->vertices.size());
    for (size_t j = 0; j < p.size(); j++) {
        if (j) done += (p[j] - p[j - 1]).Length();
        if (smooth) {
            ring(p[j], p[std::min(j + 1, p.size() - 1)] - p[j ? j - 1 : 0], done);
            if (j) join(first + uint32_t(j - 1) * stride);
        } else if (j) {
            // Each band has two rings of its own, so the normals break at the profile's corners.
            // done already includes this band, so the lower ring takes it off again.
            uint32_t low = uint32_t(section->vertices.size());
            ring(p[j - 1], p[j] - p[j - 1], done - (p[j] - p[j - 1]).Length());
            ring(p[j], p[j] - p[j - 1], done);
            join(low);
        }
    }
}

void MeshBuilder::Prism(const std::vector<Vector2>& p, int sides, float turn) {
    for (size_t j = 1; j < p.size(); j++)
        for (int i = 0; i < sides; i++) {
            if (p[j].x < 1e-4f && p[j - 1].x < 1e-4f) continue;
            auto way = [&](int k) {
                float a = turn * toRadians + 2 * pi * float(k) / float(sides);
                return Vector3{std::sin(a), 0, std::cos(a)};
            };
            Vector3 low{0, p[j - 1].y, 0}, high{0, p[j].y, 0};
            Quad(way(i) * p[j - 1].x + low, way(i + 1) * p[j - 1].x + low, way(i + 1) * p[j].x + high,
                 way(i) * p[j].x + high, {float(i) * 0.37f, float(j) * 0.21f});
        }
}

void MeshBuilder::Rod(const Vector3& from, const Vector3& to, float radius, float endRadius, int sides,
                      bool caps) {
    Matrix before = place;
    float length = Vector3::Distance(from, to);
    place = place * Matrix::Compose(from, Quaternion::FromToRotation(Vector3::up, to - from), Vector3::one);
    // The caps are bands that reach the axis. With smooth off their rims stay sharp, while the
    // shaft is still shaded round.
    if (caps)
        Lathe({{0, 0}, {radius, 0}, {endRadius, length}, {0, length}}, sides, false);
    else
        Lathe({{radius, 0}, {endRadius, length}}, sides, false);
    place = before;
}

void MeshBuilder::Ball(const Vector3& middle, const Vector3& radius, int sides, int rings) {
    std::vector<Vector2> profile;
    for (int i = 0; i <= rings; i++) {
        float a = pi * (float(i) / float(rings) - 0.5f);
        // In floats the cosine of a quarter turn can fall just below zero. At stretches this unit
        // ball to its three radii, and Vertex puts the normals right.
        profile.push_back({std::max(0.0f, std::cos(a)), std::sin(a)});
    }
    At(middle, {}, radius, [&] { Lathe(profile, sides); });
}

void MeshBuilder::Tube(const std::vector<Vector3>& p, float radius, float endRadius, int sides) {
    if (p.size() < 2) return;
    uint32_t first = uint32_t(section->vertices.size()), stride = uint32_t(sides) + 1;
    Vector3 reference{0.13f, 0.2f, 0.97f};
    float length = 0;
    for (size_t j = 0; j < p.size(); j++) {
        Vector3 way = (p[std::min(j + 1, p.size() - 1)] - p[j ? j - 1 : 0]).Normalized();
        // The last x less its share along way, so it stays square to the tube. way must not run
        // exactly along reference, which would leave nothing to normalise.
        Vector3 x = (reference - way * Vector3::Dot(reference, way)).Normalized(), y = Vector3::Cross(way, x);
        reference = x;  // carried along, so that the tube does not twist
        if (j) length += Vector3::Distance(p[j], p[j - 1]);
        float r = radius + (endRadius - radius) * float(j) / float(p.size() - 1);
        for (int i = 0; i <= sides; i++) {
            float a = 2 * pi * float(i) / float(sides);
            Vector3 out = x * std::cos(a) + y * std::sin(a);
            Vertex(p[j] + out * r, out,
                   {float(i) / float(sides) * std::max(1.0f, radius * 2 * pi * repeat), length * repeat},
                   tint);
        }
    }
    for (uint32_t j = 0; j + 1 < p.size(); j++)
        for (uint32_t i = 0; i < uint32_t(sides); i++) {
            uint32_t a = first + j * stride + i, b = a + stride;
            Triangle(a, a + 1, b + 1);
            Triangle(a, b + 1, b);
        }
}

}  // namespace Engine
