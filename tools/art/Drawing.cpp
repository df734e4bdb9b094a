/*
 * Turns layers of JSON into pixels and writes them as a PNG. Lay unrolls repeats, looks up the
 * colours, and then asks the shape for the distance of each pixel from its outline, which becomes
 * coverage; Fill gives the colour there and Over blends it with what lies below. Each layer
 * changes the result of those before it, so their order matters. An unknown colour or a failed
 * write throws.
 */
#include "Drawing.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <stdexcept>

#include "engine/math/Scalar.h"
#include "engine/object/Reader.h"

namespace Art {

using Engine::Clamp01;

// A name may stand for another name with an opacity of its own, and these multiply: if mist is
// "vermilion 0.5", "mist 0.4" has 0.2. Every chain of names has to end at a '#' colour.
Color Palette::Find(const std::string& text) const {
    size_t blank = text.find(' ');
    std::string name = text.substr(0, blank);
    Color color;
    if (name[0] == '#') {
        Engine::Reader reader("colour");
        if (!Engine::ReadColor(reader, Json(name), color)) throw std::runtime_error("no colour " + name);
    } else {
        if (!colors.contains(name)) throw std::runtime_error("no colour " + name);
        color = Find(colors[name]);
    }
    if (blank != text.npos) color.a *= std::stof(text.substr(blank + 1));
    return color;
}

namespace {

struct Fill {
    std::vector<Color> colors;
    bool radial = false;
    Vector2 centre;
    float radius = 1, top = 0, bottom = 1;

    Fill(const Json& layer, const Palette& palette, float height) {
        const Json& fill = layer["fill"];
        if (fill.is_array()) for (auto& name : fill) colors.push_back(palette.Find(name));
        else colors.push_back(palette.Find(fill));
        if (layer.contains("radial")) {
            radial = true;
            centre = {layer["radial"].at(0), layer["radial"].at(1)};
            radius = layer["radial"].at(2);
        }
        // Top and bottom are in the units of the layer, not in pixels; the caller has divided the
        // height by the scale.
        top = 0, bottom = height;
        if (layer.contains("span")) top = layer["span"].at(0), bottom = layer["span"].at(1);
    }
    Color At(Vector2 p) const {
        // One colour needs no blending, and the index below needs at least two.
        if (colors.size() == 1) return colors[0];
        float t = radial ? (p - centre).Length() / radius : (p.y - top) / (bottom - top);
        t = Clamp01(t) * float(colors.size() - 1);
        // Three colours have two gaps: t = 0.75 becomes 1.5, halfway from the second to the third.
        // At t = 1 the index would be 2, so it is held at 1 and the blend gives the last colour.
        size_t i = std::min(size_t(t), colors.size() - 2);
        return Color::Lerp(colors[i], colors[i + 1], t - float(i));
    }
};

void Over(Color& below, const Color& top, float coverage) {
    float a = top.a * coverage;
    // Nothing to lay; it also keeps the division below from being by zero.
    if (a <= 0) return;
    float result = a + below.a * (1 - a);
    // Colours aren't premultiplied, so each is weighted by its share of the resulting opacity.
    // Over an empty pixel keep is 0 and add is 1: the black of the empty pixel doesn't darken the
    // edge.
    float keep = below.a * (1 - a) / result, add = a / result;
    below = {top.r * add + below.r * keep, top.g * add + below.g * keep, top.b * add + below.b * keep, result};
}

}  // namespace

void Drawing::Lay(const Json& layer, const Palette& palette, float scale) {
    if (layer.contains("repeat")) {
        Json one = layer;
        // Without this the copy would repeat itself forever.
        one.erase("repeat");
        Vector2 move = layer.contains("move") ? Vector2{layer["move"].at(0), layer["move"].at(1)} : Vector2{};
        for (int i = 0, count = layer["repeat"].at(0); i < count; i++) {
            // The steps add to the layer's own move: [3, 10, 0] with a move of [5, 0] lays it at
            // 5, 15 and 25.
            one["move"] = {move.x + float(i) * layer["repeat"].at(1).get<float>(), move.y + float(i) * layer["repeat"].at(2).get<float>()};
            Lay(one, palette, scale);
        }
        return;
    }
    auto shape = MakeShape(layer);
    auto within = layer.contains("within") ? MakeShape(layer["within"]) : nullptr;
    Vector2 move = layer.contains("move") ? Vector2{layer["move"].at(0), layer["move"].at(1)} : Vector2{};
    float grow = layer.value("grow", 0.0f), soft = layer.value("soft", 0.0f), inner = layer.value("inner", 0.0f);
    // This width is that of the edge line and hides the drawing's own, hence this->width in the
    // loop.
    float opacity = layer.value("opacity", 1.0f), width = layer.value("width", 1.0f), inset = layer.value("inset", 0.0f);
    bool mask = layer.value("mask", false);
    std::unique_ptr<Fill> fill;
    if (layer.contains("fill")) fill = std::make_unique<Fill>(layer, palette, float(height) / scale);
    Color edge = layer.contains("edge") ? palette.Find(layer["edge"]) : Color{0, 0, 0, 0};

    for (int y = 0; y < height; y++) {
        for (int x = 0; x < this->width; x++) {
            // The middle of the pixel, in units of the layer. Shifting the point back is the same
            // as moving the shape.
            Vector2 p = Vector2{(float(x) + 0.5f) / scale, (float(y) + 0.5f) / scale} - move;
            float d = shape->Distance(p) - grow;
            // Adding the move again keeps the limiting shape in place while the layer moves
            // beneath it.
            float limit = within ? Clamp01(0.5f - within->Distance(p + move) * scale) : 1;
            Color& pixel = At(x, y);
            // Distance is negative inside. The outline is smoothed over one pixel: half covered at
            // 0, not at all half a pixel outside.
            float sharp = Clamp01(0.5f - d * scale);
            // Cuts what earlier layers left, before this layer's own fill and edge are laid.
            if (mask) pixel.a *= sharp;
            if (fill) {
                float coverage = sharp;
                if (soft > 0) {
                    // Full up to the outline, half at soft / 2, nothing from soft on; the curve is
                    // flat at both ends, so no rim shows.
                    float t = Clamp01(1 - std::max(d, 0.0f) / soft);
                    coverage = t * t * (3 - 2 * t);
                }
                // Strongest at the outline, and gone at a depth of inner.
                if (inner > 0) coverage *= Clamp01(1 + d / inner);
                Over(pixel, fill->At(p), coverage * opacity * limit);
            }
            if (edge.a > 0) {
                // Negative within the line, which reaches from inset to inset + width inside the
                // outline: with width 2 and no inset, d = -1 is its middle.
                float line = std::abs(d + inset + width / 2) - width / 2;
                Over(pixel, edge, Clamp01(0.5f - line * scale) * opacity * limit);
            }
        }
    }
}

void Drawing::SavePng(const std::string& file) const {
    std::vector<png_byte> bytes(pixels.size() * 4);
    for (size_t i = 0; i < pixels.size(); i++) {
        const float channels[4] = {pixels[i].r, pixels[i].g, pixels[i].b, pixels[i].a};
        // Clamped first, since a channel beyond 0 to 1 would wrap around in a byte.
        for (int c = 0; c < 4; c++) bytes[i * 4 + c] = png_byte(std::lround(Clamp01(channels[c]) * 255));
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    if (!png_image_write_to_file(&image, file.c_str(), 0, bytes.data(), 0, nullptr))
        throw std::runtime_error("cannot write " + file + ": " + image.message);
}

}  // namespace Art
