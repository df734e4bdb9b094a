/*
 * Lays shapes described in JSON over an array of float colours, and turns the finished array into
 * bytes. Lay reads the JSON into a constant Layer, asks Within which pixels it can change and
 * calls Cover for each of them, so later layers cover earlier ones. Shapes are measured in units
 * of the content, and `scale` is the number of pixels to one unit. Rows may run several rows at
 * once, so its work must write to its own row alone. Normals needs the room that Raise makes.
 */
#include "engine/render/paint/Painting.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "engine/math/Scalar.h"
#include "engine/object/Fields.h"
#include "engine/platform/Cores.h"

namespace Engine {

// `steps` counts the names followed so far. A chain longer than the palette must have met a name
// twice, so with two colours that name each other the fourth lookup throws. Opacities multiply
// along the chain: "a 0.5" with a as "b 0.4" ends with 0.2 of b's alpha.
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
        // At subtracts 2 from the number of colours, which would wrap around for none.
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
        // Holds t = 1 in the last pair: of three colours it becomes 2, i stays 1 and the rest of 1
        // gives the third.
        size_t i = std::min(size_t(t), colors.size() - 2);
        return Color::Lerp(colors[i], colors[i + 1], t - float(i));
    }
};

void Over(Color& below, const Color& top, float coverage) {
    float a = top.a * coverage;
    // Two transparent colours would divide 0 by 0 below.
    if (a <= 0) return;
    float result = a + below.a * (1 - a);
    // Colours are weighted by their share of the joint alpha: 0.5 over 0.5 gives 0.75, of which
    // 2/3 is the upper colour and 1/3 the lower.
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

// One layer as content writes it: see Painting::Lay.
struct Layer {
    std::unique_ptr<Outline> outline, within;
    std::unique_ptr<Fill> fill;
    Vector2 move;
    float grow, soft, inner, opacity, width, inset, raise;
    Color edge{0, 0, 0, 0};
    bool mask;
    std::optional<float> mirror;

    Layer(const Json& layer, const Palette& palette, float height)
        : outline(MakeOutline(layer)),
          move(Pair(layer, "move")),
          grow(layer.value("grow", 0.0f)),
          soft(layer.value("soft", 0.0f)),
          inner(layer.value("inner", 0.0f)),
          opacity(layer.value("opacity", 1.0f)),
          width(layer.value("width", 1.0f)),
          inset(layer.value("inset", 0.0f)),
          raise(layer.value("raise", 0.0f)),
          mask(layer.value("mask", false)) {
        if (layer.contains("within")) within = MakeOutline(layer["within"]);
        if (layer.contains("fill")) fill = std::make_unique<Fill>(layer, palette, height);
        if (layer.contains("edge")) edge = palette.Find(layer["edge"]);
        if (layer.contains("mirror")) mirror = layer["mirror"].get<float>();
    }

    float Distance(Vector2 at) const {
        float distance = outline->Distance(at - move);
        // Below 0 inside, above 0 outside. For the mirrored copy the point is reflected, not the
        // outline: with a mirror at 10, x = 3 also asks at 17, and the smaller distance joins both
        // shapes.
        if (mirror)
            distance = std::min(distance, outline->Distance(Vector2{2 * *mirror - at.x, at.y} - move));
        return distance - grow;
    }

    // Lays it over one pixel, and gives how much of that lies inside its outline.
    float Cover(Color& pixel, Vector2 at, float scale) const {
        // Smooths the outline over one pixel: a centre 0.25 pixels inside gives 0.75, one on the
        // outline 0.5.
        float distance = Distance(at), inside = Clamp01(0.5f - distance * scale);
        float limit = opacity * (within ? Clamp01(0.5f - within->Distance(at) * scale) : 1);
        // The mask comes before the layer's own fill and edge, and neither opacity nor `within`
        // weakens it.
        if (mask) pixel.a *= inside;
        if (fill) {
            float coverage = soft > 0 ? SmoothStep(0, 1, 1 - std::max(distance, 0.0f) / soft) : inside;
            // Full at the outline and nothing from `inner` inwards: with 4, a distance of -1
            // leaves 0.75.
            if (inner > 0) coverage *= Clamp01(1 + distance / inner);
            Over(pixel, fill->At(at - move), coverage * limit);
        }
        if (edge.a > 0) {
            // The line spans the distances from -inset - width to -inset: width 2 and inset 1
            // cover -3 to -1.
            float line = std::abs(distance + inset + width / 2) - width / 2;
            Over(pixel, edge, Clamp01(0.5f - line * scale) * limit);
        }
        return inside * limit;
    }

    struct Reach {
        int left, right, top, bottom;
    };
    // The pixels of a painting that it can change.
    Reach Within(int columns, int rows, float scale) const {
        // A mask also clears what lies outside its outline, so no pixel may be left out.
        if (mask) return {0, columns, 0, rows};
        Rect around = outline->Around();
        float margin = std::max(grow, 0.0f) + soft + std::max(-inset, 0.0f) + 2 / scale;
        int left = int((around.x + move.x - margin) * scale),
            right = int((around.x + around.width + move.x + margin) * scale) + 1,
            top = int((around.y + move.y - margin) * scale),
            bottom = int((around.y + around.height + move.y + margin) * scale) + 1;
        if (mirror) {
            // A column x is mirrored to both - x, which swaps left and right; `before` keeps the
            // left that the next line overwrites. With both = 100, 10 to 31 becomes 10 to 91.
            int both = int(*mirror * 2 * scale), before = left;
            left = std::min(left, both - right);
            right = std::max(right, both - before + 1);
        }
        return {std::max(left, 0), std::min(right, columns), std::max(top, 0), std::min(bottom, rows)};
    }
};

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

void Painting::Lay(const Json& json, const Palette& palette, float scale) {
    if (json.contains("repeat")) return LayRepeated(json, palette, scale);
    const Layer layer(json, palette, float(height) / scale);
    // Must happen before the rows start, since growing the lists could move them under a running
    // worker.
    if (layer.raise != 0) Raise();
    const auto reach = layer.Within(width, height, scale);
    Rows(reach.top, reach.bottom, reach.right - reach.left, [&](int y) {
        for (int x = reach.left; x < reach.right; x++) {
            Vector2 at{(float(x) + 0.5f) / scale, (float(y) + 0.5f) / scale};
            float covered = layer.Cover(At(x, y), at, scale);
            if (layer.raise != 0) heights[size_t(y) * size_t(width) + size_t(x)] += layer.raise * covered;
        }
    });
}

void Painting::LayRepeated(const Json& json, const Palette& palette, float scale) {
    const Json& repeat = json["repeat"];
    // Compared before the conversion to int, so that a huge count is refused rather than
    // converted.
    if (repeat.at(0) > 10000) throw std::runtime_error("a layer repeats at most 10000 times");
    const int count = repeat.at(0);
    const Vector2 move = Pair(json, "move"), step{repeat.at(1), repeat.at(2)};
    Json one = json;
    // Otherwise Lay would come back here without end.
    one.erase("repeat");
    for (int i = 0; i < count; i++) {
        one["move"] = {move.x + float(i) * step.x, move.y + float(i) * step.y};
        Lay(one, palette, scale);
    }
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
        // Adding the size first avoids a negative remainder: in a width of 8, -1 becomes 7.
        return heights[size_t((y + height) % height) * size_t(width) + size_t((x + width) % width)];
    };
    Rows(0, height, width, [&](int y) {
        for (int x = 0; x < width; x++) {
            float dx = (at(x + 1, y) - at(x - 1, y)) * strength,
                  dy = (at(x, y + 1) - at(x, y - 1)) * strength;
            float length = 1 / std::sqrt(1 + dx * dx + dy * dy);
            size_t i = size_t(y) * size_t(width) + size_t(x);
            // Flat ground gives 128, and ground that rises to the right falls below it. The factor
            // `length` keeps the slope within -1 to 1, so no clamp is needed.
            bytes[i * 4] = uint8_t(std::lround((0.5f - 0.5f * dx * length) * 255));
            bytes[i * 4 + 1] = uint8_t(std::lround((0.5f - 0.5f * dy * length) * 255));
            bytes[i * 4 + 2] = uint8_t(std::lround(Clamp01(gloss[i]) * 255));
        }
    });
    return bytes;
}

}  // namespace Engine
