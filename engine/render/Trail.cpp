#include "engine/render/Trail.h"

#include <algorithm>

#include "engine/math/Scalar.h"
#include "engine/object/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {

void Trail::OnAfterFrame() {
    for (auto& place : places) place.age += Time::deltaTime();
    while (!places.empty() && places.back().age > life) places.pop_back();
    Vector3 here = transform().position();
    if (emitting && (places.empty() || (here - places.front().at).Length() >= step))
        places.push_front({here, 0});
}

void Trail::OnDisabled() {
    Clear();
    LiveRenderer::OnDisabled();
}

// What moved far between two frames drew a curve all the same.
std::vector<Trail::Place> Trail::Line() const {
    std::vector<Place> knots(places.begin(), places.end()), line;
    if (emitting) knots.insert(knots.begin(), {transform().position(), 0});
    for (size_t i = 0; i + 1 < knots.size(); i++) {
        const Place &from = knots[i], &to = knots[i + 1];
        Vector3 way = to.at - from.at;
        if (way.SquaredLength() < 1e-8f) continue;
        Vector3 leaving = (to.at - knots[i ? i - 1 : i].at) / (i ? 2.0f : 1.0f);
        Vector3 arriving = i + 2 < knots.size() ? (knots[i + 2].at - from.at) / 2 : way;
        int parts = std::clamp(int(way.Length() / 0.06f), 1, 8);
        for (int part = 0; part < parts; part++) {
            float t = float(part) / float(parts), rest = 1 - t;
            Vector3 at = from.at * (rest * rest * (1 + 2 * t)) + to.at * (t * t * (3 - 2 * t)) +
                         leaving * (t * rest * rest) - arriving * (t * t * rest);
            line.push_back({at, Lerp(from.age, to.age, t)});
        }
    }
    if (!line.empty()) line.push_back(knots.back());
    return line;
}

void Trail::Lay(std::vector<MeshVertex>& corners, const Eye& eye) const {
    if (life <= 0 || (width <= 0 && endWidth <= 0)) return;
    auto line = Line();
    Vector3 before[2];
    Color colorBefore;
    float ageBefore = 0;
    for (size_t i = 0; i < line.size(); i++) {
        const Vector3& at = line[i].at;
        Vector3 along = i + 1 < line.size() ? at - line[i + 1].at : line[i - 1].at - at;
        float age = Clamp01(line[i].age / life);
        Vector3 side =
            Vector3::Cross(along, eye.position - at).Normalized() * (Lerp(width, endWidth, age) / 2);
        Color seen = Color::Lerp(color, endColor, age);
        if (i > 0) {
            corners.push_back(Corner(before[0], Vector3::up, {ageBefore, 0}, colorBefore));
            corners.push_back(Corner(before[1], Vector3::up, {ageBefore, 1}, colorBefore));
            corners.push_back(Corner(at + side, Vector3::up, {age, 1}, seen));
            corners.push_back(Corner(at - side, Vector3::up, {age, 0}, seen));
        }
        before[0] = at - side;
        before[1] = at + side;
        colorBefore = seen;
        ageBefore = age;
    }
}

}  // namespace Engine
