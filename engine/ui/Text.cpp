#include "engine/ui/Text.h"

#include <cmath>
#include <cstring>

#include "engine/asset/Assets.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Utf8.h"

namespace Engine {

namespace {

struct Run { std::string text; size_t byte; Color color; float size; };

// Takes the marks out: <color=#RRGGBB>, <size=NN> and their ends. Anything else in brackets is text.
std::vector<Run> Runs(const std::string& text, const Color& color, float size) {
    std::vector<Color> colors{color};
    std::vector<float> sizes{size};
    std::vector<Run> runs;
    auto plain = [&](size_t from, size_t to) {
        if (to > from) runs.push_back({text.substr(from, to - from), from, colors.back(), sizes.back()});
    };
    size_t from = 0, at = 0;
    while ((at = text.find('<', at)) != text.npos) {
        size_t end = text.find('>', at);
        if (end == text.npos) break;
        std::string mark = text.substr(at + 1, end - at - 1);
        bool known = true;
        Reader quiet("text");
        if (mark.rfind("color=#", 0) == 0 && (mark.size() == 13 || mark.size() == 15)) {
            plain(from, at);
            Color next = colors.back();
            ReadColor(quiet, Json(mark.substr(6)), next);
            colors.push_back(next);
        } else if (mark.rfind("size=", 0) == 0) {
            plain(from, at);
            sizes.push_back(std::max(1.0f, float(std::atof(mark.c_str() + 5))));
        } else if (mark == "/color" || mark == "/size") {
            plain(from, at);
            if (mark == "/color" && colors.size() > 1) colors.pop_back();
            if (mark == "/size" && sizes.size() > 1) sizes.pop_back();
        } else {
            known = false;
        }
        at = known ? end + 1 : at + 1;
        if (known) from = at;
    }
    plain(from, text.size());
    return runs;
}

bool IsWide(uint32_t c) { return c >= 0x2E80 && c != 0xFFFD; }
// No line begins with these.
bool ClosesText(uint32_t c) { return c < 128 ? std::strchr(",.!?;:)", int(c)) && c : std::u32string_view(U"，。！？、；：”’）》】…").find(char32_t(c)) != std::u32string_view::npos; }
bool OpensText(uint32_t c) { return std::u32string_view(U"“‘（《【").find(char32_t(c)) != std::u32string_view::npos; }

}  // namespace

Font& Text::fontInUse() const {
    if (font) return *font.Get();
    static Pin<Font> body;
    if (!body) body = Assets::Get<Font>("Fonts/Body.asset");
    if (!body) body = New<Font>();
    return *body;
}

const Text::Layout& Text::LaidOut(float width, float scale) const {
    char rest[96];
    std::snprintf(rest, sizeof rest, "|%g|%g|%g|%d|%p|%08x", double(size * scale), double(wraps ? width : 0), double(lineHeight), int(wraps), static_cast<void*>(font.Get()),
                  unsigned(color.r * 255) << 16 | unsigned(color.g * 255) << 8 | unsigned(color.b * 255));
    if (layout.key.size() == text.size() + std::strlen(rest) && !layout.key.compare(0, text.size(), text) && !layout.key.compare(text.size(), layout.key.npos, rest)) return layout;
    layout = {};
    layout.key = text + rest;
    Font& used = fontInUse();
    for (auto& run : Runs(text, color, size)) {
        int pixels = std::max(1, int(std::lround(run.size * scale)));
        for (auto& glyph : used.Shape(run.text, pixels))
            layout.letters.push_back({glyph.file, glyph.glyph, pixels, 0, glyph.advance, glyph.x, glyph.y, run.color, 0, run.byte + glyph.text});
    }
    layout.step = size * scale * lineHeight;
    Break(layout, wraps && width > 0 ? width : 1e9f);
    return layout;
}

void Text::Break(Layout& done, float width) const {
    auto character = [&](size_t i) { size_t at = done.letters[i].byte; return Utf8::Next(text, at); };
    int line = 0;
    float x = 0, atBreak = 0;
    size_t lineStart = 0, breakAt = 0;  // the latest place where this line may end
    auto end = [&](size_t next, float lineWidth) {
        done.lineWidths.push_back(lineWidth);
        done.width = std::max(done.width, lineWidth);
        line++;
        lineStart = breakAt = next;
        x = 0;
    };
    for (size_t i = 0; i < done.letters.size(); i++) {
        auto& letter = done.letters[i];
        uint32_t c = character(i);
        if (c == '\n') {
            letter.advance = 0, letter.line = line, letter.x = x;
            end(i + 1, x);
            continue;
        }
        uint32_t before = i > lineStart ? character(i - 1) : 0;
        if (i > lineStart && (before == ' ' || ((IsWide(c) || IsWide(before)) && !ClosesText(c) && !OpensText(before)))) {
            breakAt = i;
            atBreak = x - (before == ' ' ? done.letters[i - 1].advance : 0);
        }
        if (x + letter.advance > width + 0.5f && c != ' ' && i > lineStart) {
            if (breakAt == lineStart) breakAt = i, atBreak = x;  // one long word
            size_t again = breakAt;
            end(again, atBreak);
            i = again - 1;  // the rest of the word goes to the next line
            continue;
        }
        letter.line = line;
        letter.x = x;
        x += letter.advance;
    }
    if (lineStart < done.letters.size() || done.lineWidths.empty()) end(done.letters.size(), x);
}

Vector2 Text::preferredSize(float width) const {
    float scale = std::max(0.01f, std::abs(transform().lossyScale().x));
    auto& done = LaidOut(width > 0 ? width * scale : 0, scale);
    return Vector2{std::ceil(done.width), done.step * float(done.lineWidths.size())} / scale;
}

static float Aside(Align align) { return float(int(align) % 3) / 2; }
static float Down(Align align) { return float(int(align) / 3) / 2; }

void Text::Draw(Brush& brush, const Rect& rect) {
    float scale = std::max(0.01f, std::abs(transform().lossyScale().x));
    auto& done = LaidOut(rect.width * scale, scale);
    float height = done.step * float(done.lineWidths.size()), top = (rect.height * scale - height) * Down(align);
    Font& used = fontInUse();
    // Whole pixels keep letters crisp; the origin of the rectangle may lie between them.
    Vector3 corner = brush.place.Point({rect.x, rect.y + rect.height, 0});
    float offX = std::round(corner.x) - corner.x, offY = std::round(corner.y) - corner.y;
    auto write = [&](float dx, float dy, const Color* ink) {
        int shown = 0;
        for (auto& letter : done.letters) {
            if (visibleCount >= 0 && shown++ >= visibleCount) break;
            const Font::Glyph& glyph = used.Get(letter.file, letter.glyph, letter.pixels);
            if (!glyph.page) continue;
            float left = (rect.width * scale - done.lineWidths[size_t(letter.line)]) * Aside(align) + letter.x + letter.dx;
            float base = top + done.step * float(letter.line) + (done.step - size * scale) / 2 + size * scale * used.ascent() - letter.dy;
            for (int copy = 0; copy <= int(used.IsDoubled(letter.file)); copy++) {
                float x = std::round(left) + float(glyph.left) + dx + offX + float(copy) * used.doubleBy * float(letter.pixels);
                float y = std::round(base) - float(glyph.top) + dy - offY;
                Rect where{rect.x + x / scale, rect.y + rect.height - (y + float(glyph.height)) / scale, float(glyph.width) / scale, float(glyph.height) / scale};
                float page = float(glyph.page->width());
                brush.Quad(glyph.page, where, {float(glyph.x) / page, float(glyph.y) / page, float(glyph.width) / page, float(glyph.height) / page},
                           ink ? *ink : Color{letter.color.r, letter.color.g, letter.color.b, letter.color.a * (ink ? 1 : color.a)});
            }
        }
    };
    if (shadow.a > 0) write(0, 2 * scale, &shadow);
    write(0, 0, nullptr);
}

Vector2 Text::PenAt(size_t byte, const Rect& rect) const {
    float scale = std::max(0.01f, std::abs(transform().lossyScale().x));
    auto& done = LaidOut(rect.width * scale, scale);
    float x = 0;
    int line = 0;
    for (auto& letter : done.letters) {
        if (letter.byte >= byte) break;
        x = letter.x + letter.advance;
        line = letter.line;
    }
    float lineWidth = done.lineWidths.empty() ? 0 : done.lineWidths[size_t(line)], height = done.step * float(done.lineWidths.size());
    return Vector2{(rect.width * scale - lineWidth) * Aside(align) + x, (rect.height * scale - height) * Down(align) + done.step * float(line)} / scale;
}

}  // namespace Engine
