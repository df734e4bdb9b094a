#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Shapes.h"
#include "engine/object/Json.h"

namespace Engine {

// An outline by its distance: negative inside, in pixels of the drawing, y down. Everything else (fills,
// edges, shadows, glows) follows from that one number.
class Outline {
public:
    virtual ~Outline() = default;
    virtual float Distance(Vector2 point) const = 0;
    virtual Rect Around() const = 0;  // nothing of it lies outside
};

// {"scoop": [x, y, width, height], "corner": r}   a card whose corners are cut out by quarter circles
// {"rect": [x, y, width, height], "corner": r}     rounded by r
// {"disc": [x, y, radius]}   {"ellipse": [x, y, rx, ry]}
// {"path": "M17 19C8 25…", "at": [x, y], "scale": s}   as in SVG; with "line": width it is the stroke, not
// the area
std::unique_ptr<Outline> MakeOutline(const Json& description);

// The points of an SVG path, one list for each part. Raises std::runtime_error on what it does not know.
std::vector<std::vector<Vector2>> Flatten(const std::string& path);

}  // namespace Engine
