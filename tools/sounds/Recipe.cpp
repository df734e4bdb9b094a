/*
 * Reads and evaluates courses, and fits a cry to a throat. Cry breaks each Mouth layer into
 * syllables, lays the throat's own traits over them, and adds the layers the throat brings along.
 * It works on a copy, so one cry can serve many voices.
 */
#include "Recipe.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Scalar.h"

namespace Engine {

float Course::At(float seconds) const {
    // Ends at the first point later than `seconds`, so b.x - a.x below can't be 0. Before the
    // first point and after the last, their values hold: [0, 100], [2, 300] gives 150 at 0.5.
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
    // Equal times are refused as well. `course` is set only after these checks, so a refused list
    // leaves it as it was.
    for (size_t i = 1; i < points.size(); i++)
        if (points[i].x <= points[i - 1].x) return reader.Fault("points must go forward in time");
    course.points = std::move(points);
}

static void Shorten(Course& course, float times) {
    for (auto& point : course.points) point.x *= times;
}

// Each syllable is the whole cry in little, with its share of the bend.
std::vector<Layer> Throat::Syllables(const Layer& cry) const {
    std::vector<Layer> all;
    for (int i = 0; i < syllables; i++) {
        Layer one = cry;
        float share = 1 / float(syllables), length = cry.seconds * share;
        for (float& at : one.at) at += length * float(i);
        // The rest is a pause: 0.9 seconds in three syllables start 0.3 apart and last 0.246 each.
        one.seconds = syllables > 1 ? length * 0.82f : length;
        Shorten(one.pitch, share);
        Shorten(one.swell, share);
        // Together the two fades take at most 0.9 of the syllable, so they can't overlap.
        one.attack = std::min(cry.attack, one.seconds * 0.3f);
        one.release = std::min(cry.release, one.seconds * 0.6f);
        // Gathered apart, since one.pitch is still read while the bent points are made.
        std::vector<Vector2> bent;
        for (int step = 0; step <= 8; step++) {
            float part = float(step) / 8;
            // The bend is read at the place in the whole cry: halfway through the second of three
            // syllables is 0.5. 12 half tones double the pitch.
            bent.push_back({part * one.seconds, one.pitch.At(part * one.seconds) *
                                                    std::exp2(bend.At((float(i) + part) * share) / 12)});
        }
        one.pitch.points = bent;
        all.push_back(one);
    }
    return all;
}

Recipe Throat::Cry(const Recipe& cry) const {
    Recipe mine = cry;
    mine.layers.clear();
    for (auto& layer : cry.layers)
        for (auto& part : layer.make == Maker::Mouth ? Syllables(layer) : std::vector{layer})
            mine.layers.push_back(part);
    for (Layer& layer : mine.layers) {
        if (layer.make != Maker::Mouth) continue;
        for (auto& point : layer.pitch.points) point.y *= pitch;
        if (!vowels.empty()) layer.vowels = vowels;
        layer.bite += bite;
        layer.size *= size;
        layer.rough = std::min(layer.rough + rough, 1.0f);
        layer.breath += breath;
        layer.level += level;
        if (vibrato > 0) layer.vibrato = {5.5f, vibrato, 0.15f};
    }
    // Added after the loop, so that Mouth layers among these keep their own pitch and traits.
    mine.layers.insert(mine.layers.end(), with.begin(), with.end());
    return mine;
}

}  // namespace Engine
