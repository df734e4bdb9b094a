#include "engine/render/paint/Grounds.h"

#include "engine/math/Scalar.h"
#include "engine/render/shape/MeshBuilder.h"
#include "engine/render/shape/Noise.h"

namespace Engine {

namespace {

float Cloud(float u, float v, int x, int y, int layers, int seed) {
    return Noise::Layers(u, v, x, y, layers, seed);
}

// Short lines of `steps` pieces that leave the painting on one side and come back on the other: hairs bend
// evenly, cracks change their way at every piece.
struct Hair {
    int steps = 6;
    float length = 9, bend = 0.006f, stagger = 0;
    int width = 1;
    Color pale, dark;
    float paleRaise = 0, darkRaise = 0;
};
// Each of the four pixels around the place gets its share, or slanting lines would show steps.
void Dot(Painting& p, float x, float y, const Color& ink, float raise) {
    int left = int(std::floor(x)), top = int(std::floor(y));
    float right = x - float(left), low = y - float(top);
    for (int corner = 0; corner < 4; corner++) {
        int dx = corner & 1, dy = corner >> 1;
        float share = (dx ? right : 1 - right) * (dy ? low : 1 - low);
        int px = ((left + dx) % p.width + p.width) % p.width,
            py = ((top + dy) % p.height + p.height) % p.height;
        size_t at = size_t(py) * size_t(p.width) + size_t(px);
        float keep = p.pixels[at].a;
        p.pixels[at] = Color::Lerp(p.pixels[at], ink, ink.a * share);
        p.pixels[at].a = keep;
        p.heights[at] += raise * share;
    }
}

void Hairs(Painting& p, int count, int seed, const Hair& hair) {
    Dice dice(seed);
    for (int i = 0; i < count; i++) {
        float x = dice.Roll(0, float(p.width)), y = dice.Roll(0, float(p.height)), way = dice.Roll(0, 2 * pi),
              turn = dice.Roll(-hair.bend, hair.bend);
        bool isPale = dice.Roll() < 0.6f;
        const Color& ink = isPale ? hair.pale : hair.dark;
        for (int step = 0; step < hair.steps * int(hair.length); step++) {
            x += std::cos(way), y += std::sin(way);
            way += turn;
            if (hair.stagger > 0 && step % int(hair.length) == 0)
                way += dice.Roll(-hair.stagger, hair.stagger);
            for (int dy = 0; dy < hair.width; dy++)
                Dot(p, x, y + float(dy), ink, isPale ? hair.paleRaise : hair.darkRaise);
        }
    }
}

struct PlainGround : Ground {
    LAMPLIT_DESCRIBE(PlainGround, (Ground), cells, layers)
    Vector2 cells{5, 5};
    int layers = 5;
    const char* Wrong() const override {
        return cells.x < 1 || cells.y < 1 || layers < 1 || layers > 12
                   ? "plain ground has cells of 1 and more, and 1 to 12 layers"
                   : nullptr;
    }
    void Paint(Painting& p) const override {
        p.Each([&](float u, float v, size_t i) {
            p.pixels[i] = Color::Lerp(dark, light, Cloud(u, v, int(cells.x), int(cells.y), layers, seed));
            p.heights[i] = Cloud(u, v, 9, 9, 4, seed + 2) * 0.8f;
            p.gloss[i] = 0.3f;
        });
    }
};

struct PaperGround : Ground {
    LAMPLIT_DESCRIBE(PaperGround, (Ground), fibres)
    int fibres = 420;
    const char* Wrong() const override {
        return fibres < 0 || fibres > 10000 ? "paper has at most 10000 fibres" : nullptr;
    }
    void Paint(Painting& p) const override {
        p.Each([&](float u, float v, size_t i) {
            float f = Cloud(u, v, 5, 5, 6, seed);
            p.pixels[i] = Color::Lerp(dark, light, SmoothStep(0.25f, 0.75f, f));
            p.heights[i] = f * 1.2f + Cloud(u, v, 64, 64, 2, seed + 6) * 0.5f;
            p.gloss[i] = 0.25f;
        });
        Hairs(p, fibres, seed + 2,
              {.pale = {1, 1, 1, 0.35f},
               .dark = {0.42f, 0.35f, 0.28f, 0.28f},
               .paleRaise = 0.25f,
               .darkRaise = -0.15f});
    }
};

struct PlasterGround : Ground {
    LAMPLIT_DESCRIBE(PlasterGround, (Ground), stain, fallen, cracks)
    Color stain = Color::Hex(0x7F8078);
    float fallen = 0.655f;  // where the noise is above this, the lime is gone and the brick shows
    int cracks = 26;
    const char* Wrong() const override {
        return cracks < 0 || cracks > 10000 ? "plaster has at most 10000 cracks" : nullptr;
    }
    void Paint(Painting& p) const override {
        p.Each([&](float u, float v, size_t i) {
            float f = Cloud(u, v, 3, 3, 6, seed), g = Cloud(u, v, 24, 24, 4, seed + 5),
                  streak = Cloud(u, v, 18, 2, 4, seed + 56);
            Color c = Color::Lerp(dark, light, SmoothStep(0.3f, 0.7f, f));
            c = Color::Lerp(c, stain, 0.55f * SmoothStep(0.56f, 0.78f, streak) * SmoothStep(0.35f, 0.6f, f));
            c = c * (0.93f + 0.12f * g);
            float gone = SmoothStep(fallen, fallen + 0.02f, Cloud(u, v, 4, 4, 5, seed + 110));
            int row = int(v * 24);
            float along = u * 10 + float(row & 1) * 0.5f, fx = along - std::floor(along),
                  fy = v * 24 - float(row);
            float brick =
                SmoothStep(0.04f, 0.14f, std::min(std::min(fx, 1 - fx) * 3, std::min(fy, 1 - fy) * 1.4f));
            Color clay = Color::Lerp(
                Color::Hex(0x55524B),
                Color::Lerp(Color::Hex(0x7A6A5A), Color::Hex(0x8D7C69), Noise::Cell(int(along) % 10, row)),
                brick);
            p.pixels[i] = Color::Lerp(c, clay, gone);
            p.heights[i] = f * 3 + g * 1.5f - gone * (2.2f - brick * 0.8f);
            p.gloss[i] = 0.12f;
        });
        const Color crack = Color::Hex(0x5D5A52, 0.7f);
        Hairs(p, cracks, 9,
              {.steps = 18,
               .length = 10,
               .bend = 0.004f,
               .stagger = 0.9f,
               .width = 2,
               .pale = crack,
               .dark = crack,
               .paleRaise = -1.5f,
               .darkRaise = -1.5f});
    }
};

struct PlanksGround : Ground {
    LAMPLIT_DESCRIBE(PlanksGround, (Ground), count, gap)
    int count = 5;
    float gap = 0.05f;
    const char* Wrong() const override {
        return count < 1 || count > 200 ? "there are 1 to 200 planks" : nullptr;
    }
    void Paint(Painting& p) const override {
        p.Each([&](float u, float v, size_t i) {
            int plank = int(u * float(count));
            float in = u * float(count) - float(plank), own = Noise::Cell(plank, 3) * 7;
            float wave = Cloud(u + 0.02f * std::sin(v * 2 * pi + own), v, 3, 2, 3, 4 + plank + seed),
                  grain = Cloud(u + wave * 0.04f, v, 48, 3, 4, 31 + plank * 3);
            float rings = 0.5f + 0.5f * std::sin((in * 9 + wave * 16 + own) * 3.1f),
                  t = 0.55f * grain + 0.3f * rings + 0.15f * wave;
            float edge = SmoothStep(0, gap, std::min(in, 1 - in));
            p.pixels[i] = Color::Lerp(dark, light, SmoothStep(0.15f, 0.85f, t)) *
                          ((0.82f + 0.36f * Noise::Cell(plank, 8)) * (0.25f + 0.75f * edge));
            p.heights[i] = t * 1.4f + edge * 3;
            p.gloss[i] = 0.2f + 0.2f * grain;
        });
    }
};

struct TilesGround : Ground {
    LAMPLIT_DESCRIBE(TilesGround, (Ground), courses, moss)
    int courses = 5;
    Color moss = Color::Hex(0x5F7360);
    const char* Wrong() const override {
        return courses < 1 || courses > 200 ? "there are 1 to 200 courses of tiles" : nullptr;
    }
    void Paint(Painting& p) const override {
        p.Each([&](float u, float v, size_t i) {
            float row = v * float(courses), in = row - std::floor(row), g = Cloud(u, v, 20, 20, 4, seed),
                  b = Cloud(u, v, 4, 4, 4, seed + 10);
            Color c =
                Color::Lerp(dark, light, 0.25f * Noise::Cell(int(u * 4), int(row), 4) + 0.5f * g + 0.2f * b);
            c = Color::Lerp(c, moss, 0.5f * SmoothStep(0.55f, 0.75f, b));
            float lip = SmoothStep(0, 0.12f, in);
            p.pixels[i] = c * ((0.35f + 0.65f * lip) * (0.8f + 0.3f * in));
            p.heights[i] = in * 3.5f * lip + g;
            p.gloss[i] = 0.35f;
        });
    }
};

struct SlabsGround : Ground {
    LAMPLIT_DESCRIBE(SlabsGround, (Ground), rows, joint, earth, moss)
    int rows = 7;
    Color joint = Color::Hex(0x22262A), earth = Color::Hex(0x7D705F), moss = Color::Hex(0x46543F);
    const char* Wrong() const override {
        return rows < 1 || rows > 100 ? "there are 1 to 100 rows of slabs" : nullptr;
    }

    struct Slab {
        float left, right, top, bottom;
        int id;
    };
    std::vector<Slab> Cut() const {
        Dice dice(seed);
        std::vector<float> heights;
        float sum = 0;
        for (int i = 0; i < rows; i++) heights.push_back(dice.Roll(0.75f, 1.25f)), sum += heights.back();
        std::vector<Slab> slabs;
        float top = 0;
        for (float height : heights) {
            float bottom = top + height / sum, left = dice.Roll(), all = 0;
            std::vector<float> widths;
            for (int i = 0, count = 3 + int(dice.Roll() * 3); i < count; i++)
                widths.push_back(dice.Roll(0.7f, 1.5f)), all += widths.back();
            for (float width : widths) {
                slabs.push_back({left, left + width / all, top, bottom, int(slabs.size())});
                left += width / all;
            }
            top = bottom;
        }
        return slabs;
    }
    void Paint(Painting& p) const override {
        auto slabs = Cut();
        p.Each([&](float u, float v, size_t i) {
            float x = u + (Cloud(u, v, 14, 14, 3, 2) - 0.5f) * 0.018f,
                  y = v + (Cloud(u, v, 14, 14, 3, 8) - 0.5f) * 0.018f;
            y -= std::floor(y);
            float inside = -1;
            int id = 0;
            for (auto& slab : slabs) {
                if (y < slab.top || y > slab.bottom) continue;
                float at = x;
                while (at < slab.left) at += 1;
                while (at > slab.right) at -= 1;
                if (at < slab.left) continue;
                float edge = std::min({at - slab.left, slab.right - at, y - slab.top, slab.bottom - y});
                if (edge > inside) inside = edge, id = slab.id;
            }
            float e = inside * float(p.width), g = Cloud(u, v, 30, 30, 5, 3), b = Cloud(u, v, 5, 5, 4, 41),
                  own = Noise::Cell(id, 1);
            float solid = SmoothStep(1.5f, 9, e);
            Color c = Color::Lerp(Color::Lerp(dark, light, 0.55f * own + 0.45f * g), earth,
                                  0.35f * Noise::Cell(id, 5));
            c = Color::Lerp(joint, c, solid);
            p.pixels[i] = Color::Lerp(c, moss, 0.5f * (1 - SmoothStep(4, 22, e)) * SmoothStep(0.5f, 0.7f, b));
            p.heights[i] =
                solid * 5 + SmoothStep(0, 40, e) * 2 + g * 2.2f - SmoothStep(0.62f, 0.8f, g) * 1.5f;
            p.gloss[i] =
                0.3f + 0.5f * SmoothStep(0.45f, 0.65f, b) + 0.15f * own;  // here and there the stone is wet
        });
    }
};

struct WeaveGround : Ground {
    LAMPLIT_DESCRIBE(WeaveGround, (Ground))
    void Paint(Painting& p) const override {
        p.Each([&](float u, float v, size_t i) {
            float thread = 0.5f + 0.5f * std::sin(u * float(p.width) * pi / 2) *
                                      std::sin(v * float(p.height) * pi / 2),
                  b = Cloud(u, v, 6, 6, 4, seed);
            p.pixels[i] = light * (0.78f + 0.14f * thread + 0.16f * b);
            p.heights[i] = thread * 0.7f + b;
            p.gloss[i] = 0.15f;
        });
    }
};

// Paper with a flame behind it. Where it is bright it also glows: opacity is how much.
struct LitPaperGround : Ground {
    LAMPLIT_DESCRIBE(LitPaperGround, (Ground), flame, ribs)
    Vector2 flame{0.5f, 0.62f};
    int ribs = 0;  // bamboo that darkens a lantern's skin
    void Paint(Painting& p) const override {
        p.Each([&](float u, float v, size_t i) {
            float d = ribs ? std::abs(v - flame.y) * 0.8f : std::hypot((u - flame.x) * 1.1f, v - flame.y),
                  f = Cloud(u, v, 6, 6, 5, seed);
            Color c = Color::Lerp(light, dark, SmoothStep(0, 0.75f, d)) *
                      ((0.62f + 0.5f * std::exp(-d * d * 5)) * (0.88f + 0.24f * f));
            if (ribs)
                c = c * (0.75f + 0.25f * SmoothStep(0, 0.22f, std::abs(std::sin(u * pi * float(ribs)))));
            c.a = 1;
            p.pixels[i] = c;
        });
    }
};

// A soft shape of nothing but opacity: a round one, or a long torn one (wisps of fog).
struct SoftGround : Ground {
    LAMPLIT_DESCRIBE(SoftGround, (Ground), torn)
    bool torn = false;
    void Paint(Painting& p) const override {
        p.Each([&](float u, float v, size_t i) {
            float f = SmoothStep(0, 1, 1 - std::hypot(u - 0.5f, v - 0.5f) * 2);
            if (torn) f *= SmoothStep(0.25f, 0.8f, Cloud(u, v, 4, 4, 5, seed));
            p.pixels[i] = {1, 1, 1, f};
        });
    }
};

template <class T>
std::unique_ptr<Ground> ReadAs(Reader& reader, const Json& json) {
    auto ground = std::make_unique<T>();
    ReadFields(reader, json, *ground);
    return ground;
}

}  // namespace

std::unique_ptr<Ground> ReadGround(Reader& reader, const std::string& kind, const Json& json) {
    using Kinds = std::map<std::string, std::unique_ptr<Ground> (*)(Reader&, const Json&)>;
    static const Kinds& kinds = *new Kinds{
        // stays while somebody still paints at the program's end
        {"Plain", ReadAs<PlainGround>},     {"Paper", ReadAs<PaperGround>},
        {"Plaster", ReadAs<PlasterGround>}, {"Planks", ReadAs<PlanksGround>},
        {"Tiles", ReadAs<TilesGround>},     {"Slabs", ReadAs<SlabsGround>},
        {"Weave", ReadAs<WeaveGround>},     {"LitPaper", ReadAs<LitPaperGround>},
        {"Soft", ReadAs<SoftGround>},
    };
    auto found = kinds.find(kind);
    return found == kinds.end() ? nullptr : found->second(reader, json);
}

}  // namespace Engine
