#include "engine/render/Walls.h"

#include <map>

namespace Engine {

namespace {

constexpr int across = 192, down = 108;
constexpr float smallest = 0.25f;  // m²

float nearness[down][across];  // 1 / m of what hides; 0 where nothing fills the whole pixel
float nearest = 0;             // what is nearer to the eye is cut off

struct Eye {
    Ogre::Vector3 place;
    Ogre::Matrix4 toPixels;

    // Where on the screen, times the distance, and the distance.
    Ogre::Vector3 Sees(const Ogre::Vector3& p) const {
        auto row = [&](int i) {
            return toPixels[i][0] * p.x + toPixels[i][1] * p.y + toPixels[i][2] * p.z + toPixels[i][3];
        };
        return {row(0), row(1), row(3)};
    }
    bool Faces(const Walls::Triangle& t) const {
        auto& [a, b, c] = t.corners;
        Ogre::Vector3 to = place - a;
        float towards = (b - a).crossProduct(c - a).dotProduct(to);
        if (!t.bothSides && towards <= 0) return false;
        // Far off or seen from the side, it hides next to nothing.
        return std::abs(towards) > 0.004f * to.squaredLength() * std::max(to.length(), 1.0f);
    }
} eye;

// x * p.x + y * p.y + p.z at the farthest corner of a pixel, given its middle.
Ogre::Vector3 Least(const Ogre::Vector3& p) {
    return {p.x, p.y, p.z - (std::abs(p.x) + std::abs(p.y)) / 2};
}

void Lay(const Walls::Triangle& t, const Eye& from, const std::vector<bool>& faces) {
    Ogre::Vector3 v[3] = {from.Sees(t.corners[0]), from.Sees(t.corners[1]), from.Sees(t.corners[2])};
    if (std::max({v[0].z, v[1].z, v[2].z}) <= nearest) return;
    // Each is positive on its side of an edge; together they are 1 / m.
    Ogre::Vector3 within[4], near(0, 0, 0);
    float size = v[0].dotProduct(v[1].crossProduct(v[2]));
    for (int i = 0; i < 3; i++) {
        within[i] = v[(i + 1) % 3].crossProduct(v[(i + 2) % 3]) / size;
        near += within[i];
        bool goesOn = t.beyond[i] >= 0 && faces[size_t(t.beyond[i])];
        if (!goesOn) within[i] = Least(within[i]);  // or gaps between walls would close
    }
    within[3] = Least(Ogre::Vector3(0, 0, 1 / nearest) - near);
    near = Least(near);

    float top = 0, bottom = down;
    if (std::min({v[0].z, v[1].z, v[2].z}) > nearest) {
        auto [high, low] = std::minmax({v[0].y / v[0].z, v[1].y / v[1].z, v[2].y / v[2].z});
        top = std::max(top, high);
        bottom = std::min(bottom, low);
    }
    for (int y = int(top); float(y) < bottom; y++) {
        float left = 0, right = across;
        for (auto& p : within) {
            float here = p.y * (float(y) + 0.5f) + p.z;
            if (p.x > 0)
                left = std::max(left, std::min(-here / p.x, float(across)));
            else if (p.x < 0)
                right = std::min(right, -here / p.x);
            else if (here < 0)
                right = 0;
        }
        float at = near.y * (float(y) + 0.5f) + near.z;
        for (int x = int(std::ceil(left - 0.5f)); float(x) + 0.5f <= right; x++)
            nearness[y][x] = std::max(nearness[y][x], at + near.x * (float(x) + 0.5f));
    }
}

}  // namespace

void Walls::Collect(const std::vector<Ogre::Vector3>& places, const std::vector<uint32_t>& indices,
                    bool bothSides, Triangles& into) {
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {  // mirrored, a triangle runs the other way round
        auto &a = places[indices[i]], &b = places[indices[i + 2]], &c = places[indices[i + 1]];
        if ((b - a).crossProduct(c - a).length() / 2 > smallest) into.push_back({{a, b, c}, bothSides});
    }
}

void Walls::Join(Triangles& triangles) {
    using Place = std::array<long, 3>;  // mm
    auto place = [](const Ogre::Vector3& p) {
        return Place{std::lround(p.x * 1000), std::lround(p.y * 1000), std::lround(p.z * 1000)};
    };
    std::map<std::pair<Place, Place>, std::pair<size_t, size_t>> open;  // triangle and side
    for (size_t i = 0; i < triangles.size(); i++)
        for (size_t side = 0; side < 3; side++) {
            auto& corners = triangles[i].corners;
            Place a = place(corners[(side + 1) % 3]), b = place(corners[(side + 2) % 3]);
            auto [edge, isNew] = open.try_emplace(std::minmax(a, b), i, side);
            if (isNew) continue;
            auto [other, otherSide] = edge->second;
            triangles[i].beyond[side] = int(other);
            triangles[other].beyond[otherSide] = int(i);
            open.erase(edge);
        }
}

void Walls::Begin(const Ogre::Camera& camera) {
    std::fill(&nearness[0][0], &nearness[0][0] + across * down, 0.0f);
    nearest = camera.getNearClipDistance();
    const float x = across / 2.0f, y = down / 2.0f;
    eye = {camera.getDerivedPosition(), Ogre::Matrix4(x, 0, 0, x, 0, -y, 0, y, 0, 0, 1, 0, 0, 0, 0, 1) *
                                            camera.getProjectionMatrix() *
                                            Ogre::Matrix4(camera.getViewMatrix())};
}

void Walls::Add(const Triangles& triangles, const Ogre::Affine3& at) {
    const Eye from{at.inverse() * eye.place, eye.toPixels * Ogre::Matrix4(at)};
    std::vector<bool> faces(triangles.size());
    for (size_t i = 0; i < triangles.size(); i++) faces[i] = from.Faces(triangles[i]);
    for (size_t i = 0; i < triangles.size(); i++)
        if (faces[i]) Lay(triangles[i], from, faces);
}

bool Walls::Hide(const Ogre::AxisAlignedBox& box) {
    if (!box.isFinite()) return false;
    float left = across, right = 0, top = down, bottom = 0, near = 0;
    const Ogre::Vector3 swing(0.12f);  // what hangs sways out of its box
    for (auto& corner :
         Ogre::AxisAlignedBox(box.getMinimum() - swing, box.getMaximum() + swing).getAllCorners()) {
        Ogre::Vector3 p = eye.Sees(corner);
        if (p.z <= nearest) return false;
        near = std::max(near, 1 / p.z);
        left = std::min(left, p.x / p.z);
        right = std::max(right, p.x / p.z);
        top = std::min(top, p.y / p.z);
        bottom = std::max(bottom, p.y / p.z);
    }
    for (int y = std::max(int(top), 0); y < down && float(y) <= bottom; y++)
        for (int x = std::max(int(left), 0); x < across && float(x) <= right; x++)
            if (nearness[y][x] < near) return false;
    return true;
}

}  // namespace Engine
