#include "engine/render/Trail.h"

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

void Trail::Lay(std::vector<MeshVertex>& corners, const Eye& eye) const {
    if (places.empty() || life <= 0) return;
    Vector3 before[2], here = transform().position();
    Color colorBefore;
    float ageBefore = 0;
    // From the object itself back to the oldest place.
    for (size_t i = 0; i <= places.size(); i++) {
        if (i == 0 && !emitting) continue;
        const Vector3& at = i == 0 ? here : places[i - 1].at;
        const Vector3& next = i < places.size() ? places[i].at : places[places.size() - 1].at;
        const Vector3& last = i >= 2 ? places[i - 2].at : here;
        float age = i == 0 ? 0 : Clamp01(places[i - 1].age / life);
        Vector3 along = i < places.size() ? at - next : last - at;
        Vector3 side =
            Vector3::Cross(along, eye.position - at).Normalized() * (Lerp(width, endWidth, age) / 2);
        Color seen = Color::Lerp(color, endColor, age);
        bool first = i == (emitting ? 0u : 1u);
        if (!first) {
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
