#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/asset/Asset.h"
#include "engine/render/Texture.h"

namespace Engine {

// One way to write: font files, the first that has a character draws it. Digits and quotation marks may come
// from a later one, and thin files may be drawn twice.
//   {"class": "Font", "files": ["/usr/share/fonts/…"], "digits": 2, "doubled": [1]}
class Font : public Asset {
    LAMPLIT_OBJECT(Font, (Asset), files, digits, quotes, doubled, doubleBy)

public:
    std::vector<std::string> files;
    int digits = -1;           // index of the file that digits come from
    int quotes = -1;           // … and ‘ ’ “ ”, which Chinese files draw as wide as a character
    std::vector<int> doubled;  // drawn twice, the copy moved right …
    float doubleBy = 0.016f;   // … by this part of the size

    // From the top of a line of writing to its base line, as a part of the size. The body of the characters
    // is what has to stand in the middle of a line, not a font's own idea of its reach.
    static constexpr float ascent = 0.88f;

    struct Glyph {
        Pin<Texture> page;                        // absent: nothing to draw
        int x = 0, y = 0, width = 0, height = 0;  // on its page, pixels
        int left = 0, top = 0;                    // from the pen to its upper left corner
    };
    struct Shaped {
        int file;
        unsigned glyph;
        size_t text;  // byte in the text that it stands for
        float advance, x, y;
    };

    // Glyphs of a run of text at this size in pixels, in the order of reading.
    std::vector<Shaped> Shape(const std::string& text, int pixels);
    // Stays where it is as long as the font lives.
    const Glyph& Get(int file, unsigned glyph, int pixels);
    bool IsDoubled(int file) const;

    // What text without a font of its own is written in.
    static Font& body();
    static void Clear();

    Font();
    ~Font() override;

private:
    struct Face;
    const std::vector<std::unique_ptr<Face>>& faces();
    int FileFor(uint32_t character);
    std::vector<std::unique_ptr<Face>> opened;
};

}  // namespace Engine
