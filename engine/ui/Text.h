#pragma once

#include "engine/ui/Font.h"
#include "engine/ui/Graphic.h"

namespace Engine {

enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
LAMPLIT_ENUM(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// Writing. Parts may have another colour or size: "take <color=#35603F>+14</color>".
class Text : public Graphic {
    LAMPLIT_OBJECT(Text, (Graphic), text, font, size, align, lineHeight, wraps, shadow, visibleCount)

public:
    std::string text;
    Pin<Font> font;          // absent: Fonts/Body.asset
    float size = 32;
    Align align = Align::Left;
    float lineHeight = 1.6f;  // as a part of the size
    bool wraps = true;
    Color shadow{0, 0, 0, 0};  // over the 3D scene, an ink copy two units below
    int visibleCount = -1;     // characters shown so far; -1: all

    Text() { touchable = false; }
    void Draw(Brush& brush, const Rect& rect) override;
    Vector2 preferredSize(float width) const override;
    // Where the pen stands before the character at this byte, from the upper left, for carets.
    Vector2 PenAt(size_t byte, const Rect& rect) const;

private:
    struct Letter { int file; unsigned glyph; int pixels; float x, advance, dx, dy; Color color; int line; size_t byte; };
    struct Layout {
        std::string key;
        std::vector<Letter> letters;
        std::vector<float> lineWidths;  // in pixels, as all of this
        float step = 0, width = 0;
    };
    const Layout& LaidOut(float widthInPixels, float pixelsPerUnit) const;
    void Break(Layout& layout, float width) const;
    Font& fontInUse() const;
    mutable Layout layout;
};

}  // namespace Engine
