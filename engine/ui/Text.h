#pragma once

#include "engine/ui/Font.h"
#include "engine/ui/Graphic.h"

namespace Engine {

LAMPLIT_DEFINE_ENUM(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// Writing. Parts may have another colour or size: "take <color=#35603F>+14</color>".
class Text : public Graphic {
    LAMPLIT_OBJECT(Text, (Graphic), text, font, size, align, lineHeight, wraps, shadow, visibleCount)

public:
    std::string text;
    Pin<Font> font;  // absent: Fonts/Body.asset
    float size = 32;
    Align align = Align::Left;
    float lineHeight = 1.6f;  // as a part of the size
    bool wraps = true;
    Color shadow{0, 0, 0, 0};  // over the 3D scene, an ink copy two units below
    int visibleCount = -1;     // characters shown so far; -1: all

    Text() { touchable = false; }
    int characterCount() const;  // without the marks
    void Draw(Brush& brush, const Rect& rect) override;
    bool IsHit(Vector2 local, const Rect& rect) const override {
        return !text.empty() && rect.Contains(local);
    }
    // The room it takes; lines end at this width, 0: only where the text says so.
    Vector2 preferredSize(float width) const override;
    // Where the pen stands before the character at this byte, from the upper left, for carets.
    Vector2 PenAt(size_t byte, const Rect& rect) const;

private:
    struct Letter {
        const Font::Glyph* glyph;
        float x, y, advance;         // from the line's beginning and base line
        std::optional<Color> color;  // of a mark
        float size;
        size_t line, byte;
        bool doubled;
    };
    struct Line {
        float width = 0, top = 0, base = 0, height = 0;
    };
    // Made for these values, in pixels of the glyphs, and kept until one of them changes.
    struct Layout {
        std::string text;
        Pin<Font> font;
        float size = 0, width = 0, lineHeight = 0, pixels = 0;  // pixels for each unit
        std::vector<Letter> letters;
        std::vector<Line> lines;
        float broadest = 0, height = 0;
    };
    const Layout& LaidOut(float width) const;
    void Break(float width) const;
    void AddLine(size_t first, size_t next, float width) const;  // of these letters
    float pixelsPerUnit() const;
    mutable Layout layout;
};

}  // namespace Engine
