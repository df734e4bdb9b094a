/*
 * Answers, for a point, how far it lies from the edge of a described shape. MakeOutline picks the
 * type by the key it finds; the constructors read the measures once, so Distance only calculates.
 * Both rectangular types lean on Box, while a path comes as points from Flatten and is walked
 * segment by segment for each question.
 */
#include "engine/render/paint/Outline.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Engine {

namespace {

struct Box {
    Vector2 centre, half;
    explicit Box(const Json& numbers) {
        float x = numbers.at(0), y = numbers.at(1), w = numbers.at(2), h = numbers.at(3);
        centre = {x + w / 2, y + h / 2}, half = {w / 2, h / 2};
    }
    Rect Around() const { return {centre.x - half.x, centre.y - half.y, half.x * 2, half.y * 2}; }
    // Outside, the length of the positive parts counts; inside, where both are negative, the
    // nearer side does. A negative grow shrinks the box first.
    float Distance(Vector2 p, float grow = 0) const {
        Vector2 d{std::abs(p.x - centre.x) - half.x - grow, std::abs(p.y - centre.y) - half.y - grow};
        return Vector2{std::max(d.x, 0.0f), std::max(d.y, 0.0f)}.Length() +
               std::min(std::max(d.x, d.y), 0.0f);
    }
};

struct Scoop : Outline {
    Box box;
    float corner;
    Scoop(const Json& numbers, float corner) : box(numbers), corner(corner) {}
    Rect Around() const override { return box.Around(); }
    float Distance(Vector2 p) const override {
        Vector2 fromCorner{std::abs(p.x - box.centre.x) - box.half.x,
                           std::abs(p.y - box.centre.y) - box.half.y};
        // max keeps what is inside the box and also outside a circle around the corner. Through
        // abs, fromCorner is measured from the nearest of the four.
        return std::max(box.Distance(p), corner - fromCorner.Length());
    }
};

struct Rounded : Outline {
    Box box;
    float corner;
    Rounded(const Json& numbers, float corner) : box(numbers), corner(corner) {}
    Rect Around() const override { return box.Around(); }
    // Shrinking the box and taking corner off again rounds it without making it larger. For rect
    // [0, 0, 10, 10] with corner 2, the point (0, 0) is 2.83 from the smaller box, so 0.83
    // outside.
    float Distance(Vector2 p) const override { return box.Distance(p, -corner) - corner; }
};

struct Ellipse : Outline {
    Vector2 centre, radius;
    explicit Ellipse(const Json& n)
        : centre{n.at(0), n.at(1)}, radius{n.at(2), n.size() > 3 ? n.at(3) : n.at(2)} {}
    Rect Around() const override {
        return {centre.x - radius.x, centre.y - radius.y, radius.x * 2, radius.y * 2};
    }
    float Distance(Vector2 p) const override {
        Vector2 q{(p.x - centre.x) / radius.x, (p.y - centre.y) / radius.y};
        float length = q.Length();
        // Divided by its own slope, so that edges of a flat ellipse keep their width.
        Vector2 slope{q.x / radius.x, q.y / radius.y};
        // At the centre this would divide zero by zero, hence the fixed value. With radii 10 and
        // 5, the point (12, 0) has length 1.2 and slope 0.12: 0.2 * 1.2 / 0.12 = 2 pixels outside.
        return length < 1e-4f ? -std::min(radius.x, radius.y) : (length - 1) * length / slope.Length();
    }
};

struct PathOutline : Outline {
    std::vector<std::vector<Vector2>> parts;
    float line;  // 0: the area, else the width of the stroke
    bool round;

    explicit PathOutline(const Json& d)
        : parts(Flatten(d.at("path"))), line(d.value("line", 0.0f)), round(d.value("round", false)) {
        Vector2 at = d.contains("at") ? Vector2{d["at"].at(0), d["at"].at(1)} : Vector2{};
        Vector2 scale{1, 1};
        if (d.contains("scale"))
            scale = d["scale"].is_array() ? Vector2{d["scale"].at(0), d["scale"].at(1)}
                                          : Vector2{1, 1} * d["scale"].get<float>();
        for (auto& part : parts)
            for (auto& point : part) point = at + point * scale;
        // The horizontal scale alone sets the width; abs keeps it positive when the path is
        // mirrored.
        if (line > 0) line *= std::abs(scale.x);
    }

    Rect Around() const override {
        Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (auto& part : parts)
            for (auto& p : part)
                low = {std::min(low.x, p.x), std::min(low.y, p.y)},
                high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        return {low.x - line, low.y - line, high.x - low.x + line * 2, high.y - low.y + line * 2};
    }

    float Distance(Vector2 p) const override {
        float nearest = 1e9f;
        bool inside = false;
        for (auto& part : parts) {
            bool open = (part.front() - part.back()).SquaredLength() > 1e-4f;
            for (size_t i = 1; i < part.size(); i++) {
                Vector2 a = part[i - 1], b = part[i];
                bool flatStart = line > 0 && !round && open && i == 1,
                     flatEnd = line > 0 && !round && open && i + 1 == part.size();
                nearest = std::min(nearest, ToLine(p, a, b, flatStart, flatEnd));
                // Each edge crossed to the right of p flips inside, over all parts together, so a
                // part within another cuts a hole. Level edges fail the first test and never
                // divide by zero.
                if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
                    inside = !inside;
            }
            Vector2 a = part.back(), b = part.front();
            if (open && (a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
                inside = !inside;
        }
        if (line > 0) return nearest - line / 2;
        return inside ? -nearest : nearest;
    }

    // Flat ends: beyond the end, the distance along the line counts as if it were half the stroke further.
    float ToLine(Vector2 p, Vector2 a, Vector2 b, bool flatStart, bool flatEnd) const {
        Vector2 way = b - a;
        float length = way.Length();
        if (length < 1e-5f) return (p - a).Length();
        Vector2 along = way / length, from = p - a;
        float t = Vector2::Dot(from, along), side = std::abs(from.x * along.y - from.y * along.x);
        if (t < 0) return flatStart ? std::max(-t + line / 2, side) : from.Length();
        if (t > length) return flatEnd ? std::max(t - length + line / 2, side) : (p - b).Length();
        return side;
    }
};

}  // namespace

// The first key found decides, so scoop wins over rect. A path gets the whole description, because
// its other settings stand beside it. Without a known key this throws and never returns null.
std::unique_ptr<Outline> MakeOutline(const Json& d) {
    float corner = d.value("corner", 0.0f);
    if (d.contains("scoop")) return std::make_unique<Scoop>(d["scoop"], corner);
    if (d.contains("rect")) return std::make_unique<Rounded>(d["rect"], corner);
    if (d.contains("disc")) return std::make_unique<Ellipse>(d["disc"]);
    if (d.contains("ellipse")) return std::make_unique<Ellipse>(d["ellipse"]);
    if (d.contains("path")) return std::make_unique<PathOutline>(d);
    throw std::runtime_error("no shape in " + d.dump());
}

}  // namespace Engine
