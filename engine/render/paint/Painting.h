#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/math/Shapes.h"
#include "engine/render/Texture.h"
#include "engine/render/paint/Outline.h"

namespace Engine {

// Colours by name, {"vermilion": "#BE3A22"}; "vermilion 0.4" has that opacity, "#BE3A22" stands for itself.
class Palette {
public:
    explicit Palette(const Json& colors) : colors(colors) {}
    Color Find(const std::string& name) const { return Find(name, 0); }

private:
    Color Find(const std::string& name, size_t steps) const;
    const Json& colors;
};

// A picture in the making, from the top left: colours (not premultiplied), heights that become bumps, and
// gloss.
class Painting {
public:
    Painting(int width, int height)
        : width(width), height(height), pixels(size_t(width) * size_t(height), Color{0, 0, 0, 0}) {}

    int width, height;
    std::vector<Color> pixels;
    std::vector<float> heights, gloss;  // as long as the pixels once something is raised

    Color& At(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
    void Raise();  // makes room for heights and gloss

    // Every pixel, on all cores: u and v from 0 to 1, and its place in the lists.
    void Each(const std::function<void(float u, float v, size_t index)>& work);

    // Lays an outline over what is there. Besides the outline itself:
    //   "fill": colour                      or [colours…] from top to bottom
    //   "radial": [x, y, r]                 these colours from its centre outwards
    //   "soft": s                           the fill fades out over s pixels outside (shadows, glows)
    //   "inner": s                          … or fades in over s pixels from the outline
    //   "edge": colour, "width": w          a line along the inside of the outline
    //   "inset": i                          i pixels further in
    //   "move": [x, y]   "grow": g   "opacity": o
    //   "within": outline                   nothing of it is seen outside that one
    //   "mask": true                        cuts what is there to it
    //   "repeat": [count, dx, dy]
    //   "mirror": x                         and once more, mirrored at x
    //   "raise": h                          the height that it adds
    void Lay(const Json& layer, const Palette& palette, float scale);

    std::vector<uint8_t> Bytes() const;
    // Slopes in red and green, gloss in blue; the painting repeats.
    std::vector<uint8_t> Normals(float strength) const;

private:
    void LayRepeated(const Json& layer, const Palette& palette, float scale);
};

}  // namespace Engine
