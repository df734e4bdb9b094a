#include "Recipe.h"

#include <algorithm>

#include "engine/math/Scalar.h"

namespace Engine {

float Course::At(float seconds) const {
    size_t next = 0;
    while (next < points.size() && points[next].x <= seconds) next++;
    if (next == 0) return points.front().y;
    if (next == points.size()) return points.back().y;
    auto &a = points[next - 1], &b = points[next];
    return Lerp(a.y, b.y, (seconds - a.x) / (b.x - a.x));
}

void ReadValue(Reader& reader, const Json& json, Course& course) {
    if (json.is_number()) {
        course = json.get<float>();
        return;
    }
    std::vector<Vector2> points;
    ReadValue(reader, json, points);
    if (points.empty()) return reader.Fault("expected a number or [seconds, value] points");
    for (size_t i = 1; i < points.size(); i++)
        if (points[i].x <= points[i - 1].x) return reader.Fault("points must go forward in time");
    course.points = std::move(points);
}

Recipe Throat::Cry(const Recipe& cry) const {
    Recipe mine = cry;
    for (Layer& layer : mine.layers) {
        if (layer.make != Maker::Mouth) continue;
        for (auto& point : layer.pitch.points) point.y *= pitch;
        layer.size *= size;
        layer.rough = std::min(layer.rough + rough, 1.0f);
        layer.breath += breath;
        layer.level += level;
        if (vibrato > 0) layer.vibrato = {5.5f, vibrato, 0.15f};
    }
    mine.layers.insert(mine.layers.end(), with.begin(), with.end());
    return mine;
}

}  // namespace Engine
