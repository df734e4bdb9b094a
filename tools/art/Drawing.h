#pragma once

#include <string>
#include <vector>

#include "Shape.h"
#include "engine/math/Shapes.h"

namespace Art {

using Engine::Color;

// Colours by name, {"vermilion": "#BE3A22"}; "vermilion 0.4" has that opacity, "#BE3A22" stands for itself.
class Palette {
public:
    explicit Palette(const Json& colors) : colors(colors) {}
    Color Find(const std::string& name) const;

private:
    const Json& colors;
};

// Pixels, not premultiplied, from the top left.
struct Drawing {
    int width = 0, height = 0;
    std::vector<Color> pixels;

    Drawing(int width, int height) : width(width), height(height), pixels(size_t(width) * height, Color{0, 0, 0, 0}) {}
    Color& At(int x, int y) { return pixels[size_t(y) * width + x]; }

    // Lays a shape over what is there. Besides the shape itself:
    //   "fill": colour, or [colours…] from top to bottom, or with "radial": [x, y, r] from its centre outwards
    //   "edge": colour, "width": w, "inset": i     a line along the inside of the outline, i further in
    //   "soft": s                                  the fill fades out over s pixels outside (shadows, glows)
    //   "inner": s                                 … or fades in over s pixels from the outline
    //   "move": [x, y]   "grow": g   "opacity": o   "within": shape   "mask": true (cuts what is there to the shape)
    //   "repeat": [count, dx, dy]
    void Lay(const Json& layer, const Palette& palette, float scale);

    void SavePng(const std::string& file) const;
};

}  // namespace Art
