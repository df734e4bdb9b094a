/*
 * Turns text into placed glyphs, and glyphs into pictures on shared texture pages. Shape cuts a
 * text into runs that one font file can draw and has HarfBuzz lay out each run; Get takes the file
 * and glyph index from that result and renders the glyph with FreeType the first time it is
 * wanted. A face has one size at a time, so both set the size before they use it. The body font,
 * the FreeType library and the current page are shared by all fonts.
 */
#include "engine/ui/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>
#include <hb.h>

#include <cstring>
#include <unordered_map>

#include "engine/asset/Assets.h"
#include "engine/object/Log.h"
#include "engine/object/Utf8.h"

namespace Engine {

namespace {

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// Pages that glyphs of all fonts and sizes are put on, row by row.
struct Pages {
    static constexpr int size = 1024;
    Pin<Texture> page;
    int x = 0, y = 0, row = 0;

    Font::Glyph Place(int width, int height, const std::vector<uint8_t>& rgba) {
        // The free pixel beside and below has to fit as well, so 1023 is the longest side that
        // gets a place; larger glyphs stay without a page and draw nothing.
        if (width >= size || height >= size) return {};
        // At x 1000 a glyph 30 wide would end at 1031, so it starts a new row below the highest
        // glyph of this one.
        if (x + width + 1 > size) x = 0, y += row + 1, row = 0;
        // A full page is replaced, not cleared: glyphs placed earlier still hold it by their own
        // Pin.
        if (!page || y + height + 1 > size) {
            // White where there is nothing, so that edges don't darken.
            std::vector<uint8_t> blank(size_t(size) * size * 4, 255);
            for (size_t i = 3; i < blank.size(); i += 4) blank[i] = 0;
            page = Texture::Create(size, size, std::move(blank));
            x = y = row = 0;
        }
        page->Update(x, y, width, height, rgba.data());
        Font::Glyph glyph{page, x, y, width, height, 0, 0};
        x += width + 1;
        row = std::max(row, height);
        return glyph;
    }
} pages;

Pin<Font> bodyFont;

}  // namespace

// One opened font file. If it cannot be read, face and shaper stay null, and users have to check
// face.
struct Font::Face {
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    int pixels = 0;
    std::unordered_map<uint64_t, Glyph> glyphs;

    explicit Face(const std::string& file) {
        if (FT_New_Face(Library(), file.c_str(), 0, &face)) {
            Log::Error("the font ", file, " cannot be read");
            face = nullptr;
        } else {
            SetSize(32);
            // The shaper takes its scale from the face as it is now, so a size must have been set
            // before.
            shaper = hb_ft_font_create_referenced(face);
        }
    }
    ~Face() {
        if (shaper) hb_font_destroy(shaper);
        if (face) FT_Done_Face(face);
    }
    void SetSize(int wanted) {
        if (!face || wanted == pixels) return;
        FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels = wanted));
        // Without this the shaper would go on giving the advances of the former size.
        if (shaper) hb_ft_font_changed(shaper);
    }
};

Font::Font() = default;
Font::~Font() = default;

Font& Font::body() {
    if (!bodyFont) bodyFont = Assets::Get<Font>("Fonts/Body.asset");
    // A font without files stands in when the asset gives none; Shape then returns nothing,
    // because FileFor finds -1.
    if (!bodyFont) bodyFont = New<Font>();
    return *bodyFont;
}

void Font::Clear() {
    bodyFont = nullptr;
    pages = {};
}

const std::vector<std::unique_ptr<Font::Face>>& Font::faces() {
    while (opened.size() < files.size()) opened.push_back(std::make_unique<Face>(files[opened.size()]));
    return opened;
}

int Font::FileFor(uint32_t c) {
    auto& all = faces();
    // Digits and quotation marks go to their file without a look whether it has them. An index
    // beyond the list falls back to the search.
    int special = c >= '0' && c <= '9' ? digits : c >= 0x2018 && c <= 0x201D ? quotes : -1;
    if (special >= 0 && special < int(all.size())) return special;
    for (size_t i = 0; i < all.size(); i++)
        if (all[i]->face && FT_Get_Char_Index(all[i]->face, c)) return int(i);
    // No file has it: the last one draws its sign for a missing character. Without files this is
    // -1.
    return int(all.size()) - 1;
}

bool Font::IsDoubled(int file) const {
    return std::find(doubled.begin(), doubled.end(), file) != doubled.end();
}

std::vector<Font::Shaped> Font::Shape(const std::string& text, int pixels) {
    std::vector<Shaped> result;
    auto& all = faces();
    size_t at = 0;
    while (at < text.size()) {
        size_t from = at;
        uint32_t c = Utf8::Next(text, at);
        int file = FileFor(c);
        while (at < text.size()) {  // as far as one file goes
            size_t next = at;
            uint32_t following = Utf8::Next(text, next);
            // A space stays in the run before it, whatever file has it: with digits from another
            // file, "ab 12" becomes "ab " and "12".
            if (following != ' ' && FileFor(following) != file) break;
            at = next;
        }
        if (file < 0 || !all[size_t(file)]->face) continue;
        Face& face = *all[size_t(file)];
        face.SetSize(pixels);
        hb_buffer_t* buffer = hb_buffer_create();
        hb_buffer_add_utf8(buffer, text.data() + from, int(at - from), 0, int(at - from));
        hb_buffer_guess_segment_properties(buffer);
        // Carets and typing go by letters.
        static const hb_feature_t apart{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)};
        hb_shape(face.shaper, buffer, &apart, 1);
        unsigned count = 0;
        auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
        auto* places = hb_buffer_get_glyph_positions(buffer, &count);
        // HarfBuzz counts in 64ths of a pixel, so 640 is 10 pixels. Clusters count from the start
        // of the run; adding from makes them bytes of the whole text.
        for (unsigned i = 0; i < count; i++)
            result.push_back({file, infos[i].codepoint, from + infos[i].cluster,
                              float(places[i].x_advance) / 64, float(places[i].x_offset) / 64,
                              float(places[i].y_offset) / 64});
        hb_buffer_destroy(buffer);
    }
    return result;
}

const Font::Glyph& Font::Get(int file, unsigned index, int pixels) {
    Face& face = *faces()[size_t(file)];
    // The size stands in the upper half of the key, the glyph index in the lower. The entry is
    // made before rendering, so a glyph that is empty or fails is not tried again; and an
    // unordered_map leaves its elements in place as it grows, which keeps returned references
    // good.
    auto [entry, isNew] = face.glyphs.try_emplace(uint64_t(pixels) << 32 | index);
    if (!isNew) return entry->second;
    face.SetSize(pixels);
    if (!face.face || FT_Load_Glyph(face.face, index, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT))
        return entry->second;
    auto& bitmap = face.face->glyph->bitmap;
    if (!bitmap.width || !bitmap.rows) return entry->second;
    std::vector<uint8_t> rgba(size_t(bitmap.width) * bitmap.rows * 4, 255);
    // White, with the coverage as opacity. Rows of the bitmap lie pitch bytes apart, which can be
    // more than its width.
    for (unsigned y = 0; y < bitmap.rows; y++)
        for (unsigned x = 0; x < bitmap.width; x++)
            rgba[(size_t(y) * bitmap.width + x) * 4 + 3] =
                bitmap.buffer[size_t(y) * size_t(std::abs(bitmap.pitch)) + x];
    entry->second = pages.Place(int(bitmap.width), int(bitmap.rows), rgba);
    entry->second.left = face.face->glyph->bitmap_left;
    entry->second.top = face.face->glyph->bitmap_top;
    return entry->second;
}

}  // namespace Engine
