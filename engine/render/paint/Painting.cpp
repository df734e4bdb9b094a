#include "engine/render/paint/Painting.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/math/Scalar.h"
#include "engine/object/Reader.h"
#include "engine/platform/Cores.h"

namespace Engine {

Color Palette::Find(const std::string& text, size_t steps) const {
    size_t blank = text.find(' ');
    std::string name = text.substr(0, blank);
    Color color;
    if (name[0] == '#') {
        Reader reader("colour");
        if (!ReadColor(reader, Json(name), color)) throw std::runtime_error("no colour " + name);
    } else {
        if (!colors.contains(name)) throw std::runtime_error("no colour " + name);
        if (steps > colors.size()) throw std::runtime_error("the colour " + name + " is named by itself");
        color = Find(colors[name], steps + 1);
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

    Fill(const Json& layer, const Palette& palette, float height) : bottom(height) {
        const Json& fill = layer.at("fill");
        if (fill.is_array())
            for (auto& name : fill) colors.push_back(palette.Find(name));
        else
            colors.push_back(palette.Find(fill));
        if (colors.empty()) throw std::runtime_error("a fill needs a colour");
        if (layer.contains("radial")) {
            radial = true;
            centre = {layer["radial"].at(0), layer["radial"].at(1)};
            radius = layer["radial"].at(2);
        }
        if (layer.contains("span")) top = layer["span"].at(0), bottom = layer["span"].at(1);
    }
    Color At(Vector2 p) const {
        if (colors.size() == 1) return colors[0];
        float t = radial ? (p - centre).Length() / radius : (p.y - top) / (bottom - top);
        t = Clamp01(t) * float(colors.size() - 1);
        size_t i = std::min(size_t(t), colors.size() - 2);
        return Color::Lerp(colors[i], colors[i + 1], t - float(i));
    }
};

void Over(Color& below, const Color& top, float coverage) {
    float a = top.a * coverage;
    if (a <= 0) return;
    float result = a + below.a * (1 - a);
    float keep = below.a * (1 - a) / result, add = a / result;
    below = {top.r * add + below.r * keep, top.g * add + below.g * keep, top.b * add + below.b * keep,
             result};
}

// Row by row on all cores; what is small is done before they have begun.
void Rows(int from, int to, int columns, const std::function<void(int)>& work) {
    constexpr int worthIt = 20000;
    if (int64_t(to - from) * columns >= worthIt) return OnAllCores(to - from, [&](int y) { work(from + y); });
    for (int y = from; y < to; y++) work(y);
}

Vector2 Pair(const Json& layer, const char* name) {
    return layer.contains(name) ? Vector2{layer[name].at(0), layer[name].at(1)} : Vector2{};
}

}  // namespace

void Painting::Raise() {
    heights.resize(pixels.size());
    gloss.resize(pixels.size());
}

void Painting::Each(const std::function<void(float, float, size_t)>& work) {
    Rows(0, height, width, [&](int y) {
        for (int x = 0; x < width; x++)
            work((float(x) + 0.5f) / float(width), (float(y) + 0.5f) / float(height),
                 size_t(y) * size_t(width) + size_t(x));
    });
}

void Painting::Lay(const Json& layer, const Palette& palette, float scale) {
    Vector2 move = Pair(layer, "move");
    if (layer.contains("repeat")) {
        Json one = layer;
        one.erase("repeat");
        const Json& repeat = layer["repeat"];
        if (repeat.at(0) > 10000) throw std::runtime_error("a layer repeats at most 10000 times");
        for (int i = 0, count = repeat.at(0); i < count; i++) {
            one["move"] = {move.x + float(i) * repeat.at(1).get<float>(),
                           move.y + float(i) * repeat.at(2).get<float>()};
            Lay(one, palette, scale);
        }
        return;
    }
    auto outline = MakeOutline(layer);
    auto within = layer.contains("within") ? MakeOutline(layer["within"]) : nullptr;
    float grow = layer.value("grow", 0.0f), soft = layer.value("soft", 0.0f),
          inner = layer.value("inner", 0.0f);
    float opacity = layer.value("opacity", 1.0f), thickness = layer.value("width", 1.0f),
          inset = layer.value("inset", 0.0f), raise = layer.value("raise", 0.0f);
    bool mask = layer.value("mask", false), mirrored = layer.contains("mirror");
    float mirror = layer.value("mirror", 0.0f);
    std::unique_ptr<Fill> fill;
    if (layer.contains("fill")) fill = std::make_unique<Fill>(layer, palette, float(height) / scale);
    Color edge = layer.contains("edge") ? palette.Find(layer["edge"]) : Color{0, 0, 0, 0};
    if (raise != 0) Raise();

    // Only where it can reach.
    Rect reach = outline->Around();
    float margin = std::max(grow, 0.0f) + soft + std::max(-inset, 0.0f) + 2 / scale;
    int x0 = int((reach.x + move.x - margin) * scale),
        x1 = int((reach.x + reach.width + move.x + margin) * scale) + 1;
    int y0 = int((reach.y + move.y - margin) * scale),
        y1 = int((reach.y + reach.height + move.y + margin) * scale) + 1;
    if (mask) x0 = y0 = 0, x1 = width, y1 = height;
    if (mirrored) {
        int other0 = int(mirror * 2 * scale) - x1, other1 = int(mirror * 2 * scale) - x0 + 1;
        x0 = std::min(x0, other0), x1 = std::max(x1, other1);
    }
    x0 = std::max(x0, 0), x1 = std::min(x1, width);
    Rows(std::max(y0, 0), std::min(y1, height), x1 - x0, [&](int y) {
        for (int x = x0; x < x1; x++) {
            Vector2 at{(float(x) + 0.5f) / scale, (float(y) + 0.5f) / scale}, p = at - move;
            float d = outline->Distance(p);
            if (mirrored) d = std::min(d, outline->Distance(Vector2{2 * mirror - at.x, at.y} - move));
            d -= grow;
            float limit = opacity * (within ? Clamp01(0.5f - within->Distance(at) * scale) : 1);
            Color& pixel = At(x, y);
            float sharp = Clamp01(0.5f - d * scale);
            if (mask) pixel.a *= sharp;
            if (fill) {
                float coverage = soft > 0 ? SmoothStep(0, 1, 1 - std::max(d, 0.0f) / soft) : sharp;
                if (inner > 0) coverage *= Clamp01(1 + d / inner);
                Over(pixel, fill->At(p), coverage * limit);
            }
            if (edge.a > 0)
                Over(pixel, edge,
                     Clamp01(0.5f - (std::abs(d + inset + thickness / 2) - thickness / 2) * scale) * limit);
            if (raise != 0) heights[size_t(y) * size_t(width) + size_t(x)] += raise * sharp * limit;
        }
    });
}

std::vector<uint8_t> Painting::Bytes() const {
    std::vector<uint8_t> bytes(pixels.size() * 4);
    Rows(0, height, width, [&](int y) {
        for (size_t i = size_t(y) * size_t(width), end = i + size_t(width); i < end; i++) {
            const float channels[4] = {pixels[i].r, pixels[i].g, pixels[i].b, pixels[i].a};
            for (size_t c = 0; c < 4; c++)
                bytes[i * 4 + c] = uint8_t(std::lround(Clamp01(channels[c]) * 255));
        }
    });
    return bytes;
}

std::vector<uint8_t> Painting::Normals(float strength) const {
    std::vector<uint8_t> bytes(pixels.size() * 4, 255);
    auto at = [&](int x, int y) {
        return heights[size_t((y + height) % height) * size_t(width) + size_t((x + width) % width)];
    };
    Rows(0, height, width, [&](int y) {
        for (int x = 0; x < width; x++) {
            float dx = (at(x + 1, y) - at(x - 1, y)) * strength,
                  dy = (at(x, y + 1) - at(x, y - 1)) * strength;
            float length = 1 / std::sqrt(1 + dx * dx + dy * dy);
            size_t i = size_t(y) * size_t(width) + size_t(x);
            bytes[i * 4] = uint8_t(std::lround((0.5f - 0.5f * dx * length) * 255));
            bytes[i * 4 + 1] = uint8_t(std::lround((0.5f - 0.5f * dy * length) * 255));
            bytes[i * 4 + 2] = uint8_t(std::lround(Clamp01(gloss[i]) * 255));
        }
    });
    return bytes;
}

}  // namespace Engine
