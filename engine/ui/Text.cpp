#include "engine/ui/Text.h"

#include <cmath>
#include <cstring>

#include "engine/object/Utf8.h"
#include "engine/ui/Canvas.h"

namespace Engine {

namespace {

struct Run {
    std::string text;
    size_t byte;
    std::optional<Color> color;
    float size;
};

// Takes the marks out: <color=#RRGGBB>, <size=NN> and their ends. Anything else in brackets is text.
std::vector<Run> Runs(const std::string& text, float size) {
    std::vector<std::optional<Color>> colors{std::nullopt};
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
        if (mark.rfind("color=#", 0) == 0 && (mark.size() == 13 || mark.size() == 15) &&
            mark.find_first_not_of("0123456789abcdefABCDEF", 7) == mark.npos) {
            plain(from, at);
            unsigned long value = std::strtoul(mark.c_str() + 7, nullptr, 16);
            colors.push_back(mark.size() == 13 ? Color::Hex(unsigned(value))
                                               : Color::Hex(unsigned(value >> 8), float(value & 255) / 255));
        } else if (mark.rfind("size=", 0) == 0 && std::atof(mark.c_str() + 5) > 0) {
            plain(from, at);
            sizes.push_back(float(std::atof(mark.c_str() + 5)));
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

bool IsWide(uint32_t c) {
    return c >= 0x2E80 && c != 0xFFFD;
}
// No line begins with these.
bool ClosesText(uint32_t c) {
    return c < 128 ? c && std::strchr(",.!?;:)", int(c))
                   : std::u32string_view(U"，。！？、；：”’」』）》】…").find(char32_t(c)) !=
                         std::u32string_view::npos;
}
// A breath is taken after these.
bool EndsClause(uint32_t c) {
    return std::u32string_view(U"，。！？、；：").find(char32_t(c)) != std::u32string_view::npos;
}
bool OpensText(uint32_t c) {
    return std::u32string_view(U"“‘「『（《【").find(char32_t(c)) != std::u32string_view::npos;
}

float Aside(Align align) {
    return float(int(align) % 3) / 2;
}
float Down(Align align) {
    return float(int(align) / 3) / 2;
}

}  // namespace

// Glyphs are drawn for the canvas, not for every size that a growing or shrinking screen passes through; only
// what stays larger gets larger ones.
float Text::pixelsPerUnit() const {
    auto& m = transform().localToWorld().m;
    float canvas = Canvas::pixelsPerUnit(), larger = std::hypot(m[0][0], m[1][0]) / canvas;
    return larger < 1.19f ? canvas
                          : canvas * std::exp2(std::round(2 * std::log2(std::min(larger, 8.0f))) / 2);
}

const Text::Layout& Text::LaidOut(float width) const {
    if (!wraps) width = 0;
    float pixels = pixelsPerUnit();
    Font& used = font ? *font : Font::body();
    // What was laid out without a width stands as it is where there is room for it.
    bool fits = layout.width == width || (layout.width == 0 && width * pixels + 0.5f >= layout.broadest);
    if (fits && layout.pixels == pixels && layout.size == size && layout.lineHeight == lineHeight &&
        layout.font.Get() == &used && layout.text == text)
        return layout;
    layout.letters.clear();
    layout.lines.clear();
    layout.text = text, layout.font = Pin<Font>(&used), layout.size = size, layout.width = width;
    layout.lineHeight = lineHeight, layout.pixels = pixels;
    for (auto& run : Runs(text, size)) {
        int rows = std::max(1, int(std::lround(run.size * pixels)));
        for (auto& one : used.Shape(run.text, rows))
            layout.letters.push_back({&used.Get(one.file, one.glyph, rows), one.x, one.y, one.advance,
                                      run.color, float(rows), 0, run.byte + one.text,
                                      used.IsDoubled(one.file)});
    }
    Break(width > 0 ? width * pixels : 1e9f);
    return layout;
}

void Text::AddLine(size_t first, size_t next, float width) const {
    Line line;
    line.width = width;
    float largest = first < next ? 0 : size * layout.pixels;
    for (size_t i = first; i < next; i++) {
        largest = std::max(largest, layout.letters[i].size);
        layout.letters[i].line = layout.lines.size();
    }
    line.top = layout.height;
    line.height = largest * lineHeight;
    line.base = line.top + (line.height - largest) / 2 + largest * Font::ascent;
    layout.height += line.height;
    layout.broadest = std::max(layout.broadest, width);
    layout.lines.push_back(line);
}

static bool MayEndBetween(uint32_t before, uint32_t next) {
    return before == ' ' || ((IsWide(next) || IsWide(before)) && !ClosesText(next) && !OpensText(before));
}

void Text::Break(float width) const {
    auto& letters = layout.letters;
    auto character = [&](size_t i) {
        size_t at = letters[i].byte;
        return Utf8::Next(text, at);
    };
    struct End {
        size_t at = 0;  // the next line's first letter
        float width = 0;
    };
    float x = 0;
    size_t lineStart = 0;
    End latest, earlier;  // where this line may end
    End clause;           // and where one reads best if it does
    std::vector<float> places(letters.size());
    layout.broadest = layout.height = 0;
    auto end = [&](size_t next, float lineWidth) {
        AddLine(lineStart, next, lineWidth);
        lineStart = latest.at = earlier.at = clause.at = next;
        x = 0;
    };
    // A number stays with what it counts.
    auto isCounted = [&](size_t i) {
        size_t last = i - (character(i - 1) == ' ' && i > lineStart + 1 ? 2 : 1);
        return character(last) >= '0' && character(last) <= '9';
    };
    auto isEnd = [&](size_t i) { return i == letters.size() || character(i) == '\n'; };
    auto isLastLine = [&](size_t i) {  // all that comes from here on has room in one
        float needed = 0;
        while (!isEnd(i) && needed <= width + 0.5f) needed += letters[i++].advance;
        return needed <= width + 0.5f;
    };
    // Chinese may end a line within a word, which may then be read as another one. A clause that has room in
    // the last line isn't torn at all, unless it would leave the line before it nearly empty.
    auto isWhole = [&] { return clause.at > lineStart && clause.width > width / 4 && isLastLine(clause.at); };
    // A last line of a single wide sign looks forgotten: the one before it comes along where there is room.
    auto isForgotten = [&](size_t i) {
        if (earlier.at <= lineStart + 1 || !IsWide(character(i))) return false;
        do i++;
        while (!isEnd(i) && ClosesText(character(i)));
        return isEnd(i) && isLastLine(earlier.at);
    };
    for (size_t i = 0; i < letters.size(); i++) {
        auto& letter = letters[i];
        uint32_t c = character(i), before = i > lineStart ? character(i - 1) : 0;
        places[i] = x;
        if (c == '\n') {
            static const Font::Glyph nothing;
            letter.glyph = &nothing, letter.advance = 0;
            end(i + 1, x);
            continue;
        }
        if (i > lineStart && MayEndBetween(before, c) && (latest.at == lineStart || !isCounted(i))) {
            earlier = latest;
            latest = {i, x - (before == ' ' ? letters[i - 1].advance : 0)};
            if (EndsClause(before)) clause = latest;
        }
        if (x + letter.advance > width + 0.5f && c != ' ' && i > lineStart) {
            if (latest.at == lineStart) latest = {i, x};  // one long word
            if (isWhole())
                latest = clause;
            else if (isForgotten(latest.at))
                latest = earlier;
            i = latest.at - 1;  // the rest of the word goes to the next line
            end(latest.at, latest.width);
            continue;
        }
        x += letter.advance;
    }
    end(letters.size(), x);
    for (size_t i = 0; i < letters.size(); i++) letters[i].x += places[i];
}

int Text::characterCount() const {
    size_t count = 0;
    for (auto& run : Runs(text, size)) count += Utf8::Length(run.text);
    return int(count);
}

Vector2 Text::preferredSize(float width) const {
    auto& done = LaidOut(width);
    return Vector2{std::ceil(done.broadest), done.height} / done.pixels;
}

void Text::Draw(Brush& brush, const Rect& rect) {
    if (text.empty()) return;
    auto& done = LaidOut(rect.width);
    float unit = 1 / done.pixels, top = std::round((rect.height * done.pixels - done.height) * Down(align));
    // Whole pixels keep letters crisp; the rectangle itself may lie between them.
    Vector2 corner = brush.PixelOf({rect.x, rect.y + rect.height}), off;
    if (std::abs(brush.scale() * unit - 1) < 0.002f)
        off = {std::round(corner.x) - corner.x, corner.y - std::round(corner.y)};
    const Color& color = shownColor();
    auto write = [&](float down, const Color* one) {
        size_t count =
            visibleCount < 0 ? done.letters.size() : std::min(done.letters.size(), size_t(visibleCount));
        for (size_t i = 0; i < count; i++) {
            const Letter& letter = done.letters[i];
            const Font::Glyph& glyph = *letter.glyph;
            if (!glyph.page) continue;
            Color ink = one ? *one : letter.color ? *letter.color : color;
            if (one || letter.color) ink.a *= color.a;
            const Line& line = done.lines[letter.line];
            float left = std::round((rect.width * done.pixels - line.width) * Aside(align) + letter.x) +
                         float(glyph.left) + off.x;
            float below =
                top + std::round(line.base - letter.y) - float(glyph.top - glyph.height) + off.y + down;
            float page = float(glyph.page->width());
            Rect from{float(glyph.x) / page, float(glyph.y) / page, float(glyph.width) / page,
                      float(glyph.height) / page};
            Rect where{rect.x + left * unit, rect.y + rect.height - below * unit, float(glyph.width) * unit,
                       float(glyph.height) * unit};
            brush.Quad(glyph.page, where, from, ink);
            if (!letter.doubled) continue;
            where.x += done.font->doubleBy * letter.size * unit;
            brush.Quad(glyph.page, where, from, ink);
        }
    };
    if (shadow.a > 0) write(2 * done.pixels, &shadow);
    write(0, nullptr);
}

Vector2 Text::PenAt(size_t byte, const Rect& rect) const {
    auto& done = LaidOut(rect.width);
    float x = 0;
    size_t line = 0;
    for (auto& letter : done.letters) {
        if (letter.byte >= byte) break;
        bool ends = text[letter.byte] == '\n';
        x = ends ? 0 : letter.x + letter.advance;
        line = letter.line + ends;
    }
    const Line& on = done.lines[std::min(line, done.lines.size() - 1)];
    return Vector2{(rect.width * done.pixels - on.width) * Aside(align) + x,
                   (rect.height * done.pixels - done.height) * Down(align) + on.top} /
           done.pixels;
}

}  // namespace Engine
