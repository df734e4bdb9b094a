/*
 * Turns the text of an SVG path into lists of points, one list for each M, with curves and arcs
 * broken into short straight lines. Read picks the letter, Step reads its numbers, and Curve and
 * Arc pass their points to LineTo, which also moves the pen. All work on one cursor, so numbers
 * must be read in the order of the text.
 */
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

#include "engine/math/Scalar.h"
#include "engine/render/paint/Outline.h"

namespace Engine {

namespace {

class PathReader {
public:
    // Keeps a pointer into the text, which must outlive the reader.
    explicit PathReader(const std::string& text) : at(text.c_str()) {}

    std::vector<std::vector<Vector2>> Read() {
        char verb = 0;
        while (Skip()) {
            // Without a letter the last one holds, except that pairs after M draw lines: "M0 0 10
            // 0 10 10" is one part of three points. After Z a number must throw, as Step would
            // read nothing and the loop never end.
            if (std::isalpha(static_cast<unsigned char>(*at)))
                verb = *at++;
            else if (verb == 'M')
                verb = 'L';
            else if (verb == 'm')
                verb = 'l';
            else if (verb == 'Z' || verb == 'z')
                throw std::runtime_error(std::string("a letter is missing after Z at \"") + at + "\"");
            Step(verb);
            // After any other step S has nothing to mirror, and its first control point falls on
            // the pen. Q is reset too, although Curve has set the handle.
            if (!std::strchr("CcSs", verb)) handle = pen;
        }
        return parts;
    }

private:
    bool Skip() {
        while (*at == ' ' || *at == ',' || *at == '\n') at++;
        return *at != 0;
    }
    float Number() {
        Skip();
        char* end = nullptr;
        float value = std::strtof(at, &end);
        if (end == at) throw std::runtime_error(std::string("a number is missing at \"") + at + "\"");
        at = end;
        return value;
    }
    float Flag() {  // may stand without a blank before the next number
        Skip();
        // strtof would read "0110" as one number, where two flags and a 10 are meant.
        if (*at != '0' && *at != '1') throw std::runtime_error("an arc has two flags of 0 or 1");
        return float(*at++ - '0');
    }
    Vector2 Point(bool relative) {
        // Declared one after the other, as the order of function arguments is not fixed.
        float x = Number(), y = Number();
        return relative ? pen + Vector2{x, y} : Vector2{x, y};
    }
    void LineTo(Vector2 to) {
        if (parts.empty()) throw std::runtime_error("a path begins with M");
        parts.back().push_back(pen = to);
    }
    void Curve(Vector2 a, Vector2 b, Vector2 to) {
        Vector2 from = pen;
        constexpr int steps = 14;
        for (int i = 1; i <= steps; i++) {
            float t = float(i) / steps, u = 1 - t;
            LineTo(from * (u * u * u) + a * (3 * u * u * t) + b * (3 * u * t * t) + to * (t * t * t));
        }
        handle = b;
    }
    void Arc(float rx, float ry, float turn, bool large, bool sweep, Vector2 to) {
        // From the two end points to the centre, as the SVG standard gives it.
        float angle = turn * pi / 180, c = std::cos(angle), s = std::sin(angle);
        Vector2 half = (pen - to) * 0.5f, p{c * half.x + s * half.y, -s * half.x + c * half.y};
        rx = std::abs(rx), ry = std::abs(ry);
        if (rx == 0 || ry == 0) return LineTo(to);
        float fit = p.x * p.x / (rx * rx) + p.y * p.y / (ry * ry);
        // Radii too short to reach both ends grow until they do: with 5 for ends 20 apart, fit is
        // 4 and both double.
        if (fit > 1) rx *= std::sqrt(fit), ry *= std::sqrt(fit);
        float rest = rx * rx * p.y * p.y + ry * ry * p.x * p.x;
        // After growing, the difference is about 0 and rounding can push it below, where the root
        // would fail.
        float k = std::sqrt(std::max(0.0f, (rx * rx * ry * ry - rest) / std::max(rest, 1e-9f))) *
                  (large == sweep ? -1 : 1);
        Vector2 q{k * rx * p.y / ry, -k * ry * p.x / rx};
        Vector2 centre = (pen + to) * 0.5f + Vector2{c * q.x - s * q.y, s * q.x + c * q.y};
        float from = std::atan2((p.y - q.y) / ry, (p.x - q.x) / rx),
              way = std::atan2((-p.y - q.y) / ry, (-p.x - q.x) / rx) - from;
        // The sign of `way` must match the sweep: a quarter turn backwards becomes three quarters
        // forwards.
        if (sweep && way < 0) way += 2 * pi;
        if (!sweep && way > 0) way -= 2 * pi;
        int steps = std::max(4, int(std::abs(way) / 0.15f));
        for (int i = 1; i <= steps; i++) {
            float a = from + way * float(i) / float(steps);
            Vector2 v{rx * std::cos(a), ry * std::sin(a)};
            // Ends on the given point itself, so that rounding doesn't carry over into relative
            // steps.
            LineTo(i == steps ? to : centre + Vector2{c * v.x - s * v.y, s * v.x + c * v.y});
        }
    }
    void Step(char verb) {
        bool relative = verb >= 'a';
        switch (std::toupper(verb)) {
            case 'M':
                pen = Point(relative);
                parts.push_back({pen});
                break;
            case 'L':
                LineTo(Point(relative));
                break;
            case 'H': {
                float x = Number();
                LineTo({relative ? pen.x + x : x, pen.y});
                break;
            }
            case 'V': {
                float y = Number();
                LineTo({pen.x, relative ? pen.y + y : y});
                break;
            }
            case 'C': {
                Vector2 a = Point(relative), b = Point(relative), to = Point(relative);
                Curve(a, b, to);
                break;
            }
            case 'S': {
                Vector2 a = pen * 2 - handle, b = Point(relative), to = Point(relative);
                Curve(a, b, to);
                break;
            }
            case 'Q': {
                Vector2 a = Point(relative), to = Point(relative);
                // The same curve as a cubic: from 0 over 3 to 6, the control points are 2 and 4.
                Curve(pen + (a - pen) * (2 / 3.0f), to + (a - to) * (2 / 3.0f), to);
                break;
            }
            case 'A': {
                float rx = Number(), ry = Number(), turn = Number();
                bool large = Flag() != 0, sweep = Flag() != 0;
                Arc(rx, ry, turn, large, sweep, Point(relative));
                break;
            }
            case 'Z':
                // Repeats the first point to close the part. With no part yet, LineTo throws.
                LineTo(parts.empty() ? pen : parts.back().front());
                break;
            default:
                throw std::runtime_error(std::string("a path has no step ") + verb);
        }
    }

    const char* at;
    Vector2 pen, handle;
    std::vector<std::vector<Vector2>> parts;
};

}  // namespace

std::vector<std::vector<Vector2>> Flatten(const std::string& path) {
    return PathReader(path).Read();
}

}  // namespace Engine
