// Draws the screens' pieces (cards, buttons, lanterns, icons, illustrations) from content/art/*.json: a
// changed colour or corner there changes them everywhere.
//   art FILE.json OUTPUT_FOLDER   writes NAME.png and NAME.asset, and beside the folder Altas/NAME.asset
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <map>

#include "engine/asset/Authored.h"
#include "engine/asset/Formula.h"
#include "engine/render/paint/Painting.h"

using namespace Engine;

namespace {

// Border and margin go on to the atlas as they are; a null border means none. The drawing is a
// single pixel until Draw replaces it, and x and y mean nothing before Pack.
struct Piece {
    std::string name;
    Json border, margin;
    Painting drawing{1, 1};
    int x = 0, y = 0;
};

// "kind" names a piece drawn the same way with other parameters.
Json Resolve(const std::string& place, const Json& file, const Json& sprite) {
    if (!sprite.contains("kind")) return sprite;
    const Json& kind = file.at("kinds").at(sprite["kind"].get<std::string>());
    // The parameters of the kind are the defaults and those of the sprite win: with {"w": 10, "h":
    // 20} there and "w": 30 here, it is drawn with 30 and 20.
    Json names = kind.value("parameters", Json::object());
    for (auto& [name, value] : sprite.items())
        if (name != "kind") names[name] = value;
    Json drawn = kind;
    drawn.erase("parameters");
    Reader reader(place);
    drawn = WithParameters(reader, drawn, names);
    // Faults are collected by the reader and not thrown, so they have to be asked for.
    if (reader.Faults()) throw std::runtime_error(place + " can't be drawn");
    return drawn;
}

Piece Draw(const std::string& name, const Json& sprite, const Palette& palette, float scale) {
    Piece piece{name, sprite.value("border", Json()), sprite.value("margin", Json(0))};
    // Rounded up, so that no part of a pixel is cut off: 33.3 at scale 2 takes 67 pixels.
    piece.drawing = Painting(int(std::ceil(sprite.at("size").at(0).get<float>() * scale)),
                             int(std::ceil(sprite.at("size").at(1).get<float>() * scale)));
    for (auto& layer : sprite.at("layers")) piece.drawing.Lay(layer, palette, scale);
    return piece;
}

// Rows of falling height; returns the height used.
int Pack(std::vector<Piece>& pieces, int width) {
    // With the tallest first, a row wastes little height. Equal heights keep their order, so the
    // same input gives the same picture.
    std::stable_sort(pieces.begin(), pieces.end(),
                     [](auto& a, auto& b) { return a.drawing.height > b.drawing.height; });
    int x = 2, y = 2, row = 0;
    for (auto& piece : pieces) {
        // Two pixels stay free around each piece. At width 100, a piece of 60 × 40 lies at 2, 2;
        // one of 50 × 30 would end at 116 and goes to 2, 44, and the height is 76. Each piece must
        // fit into width - 4, which the caller sees to.
        if (x + piece.drawing.width + 2 > width) x = 2, y += row + 2, row = 0;
        piece.x = x, piece.y = y;
        x += piece.drawing.width + 2;
        row = std::max(row, piece.drawing.height);
    }
    return y + row + 2;
}

Json Colors(const std::filesystem::path& source, const Json& file) {
    if (!file.contains("colorsFrom")) return file.value("colors", Json::object());
    // The path is relative to the source file, whose own "colors" are then ignored. Only one step
    // is taken: a "colorsFrom" in the other file isn't followed.
    return ReadAuthored(source.parent_path() / file["colorsFrom"].get<std::string>()).at("colors");
}

using Sprites = std::vector<std::pair<std::string, Json>>;  // by name

// An icon is two masks, its strokes and its one lit piece, so that each takes its own colour; and both
// together.
void AddIcon(const std::string& name, const Json& icon, Sprites& sprites) {
    constexpr float grid = 48, weight = 3.4f;
    auto add = [&](const std::string& ending, const Json& layers) {
        sprites.emplace_back(name + ending, Json{{"size", {grid, grid}}, {"layers", layers}});
    };
    // An icon is [strokes, lit piece, weight of line]. One with its own weight but no lit piece
    // has null in the middle.
    Json strokes = {
        {"path", icon.at(0)}, {"line", icon.size() > 2 ? icon[2].get<float>() : weight}, {"fill", "#FFFFFF"}};
    add("", Json::array({strokes}));
    // Without a lit piece there is neither ".lit" nor ".whole"; WriteKeys goes by their absence.
    if (icon.size() < 2 || icon[1].is_null()) return;
    Json lit = {{"path", icon[1]}, {"fill", "#FFFFFF"}};
    add(".lit", Json::array({lit}));
    add(".whole", Json::array({strokes, lit}));
}

std::vector<Piece> DrawAll(const std::filesystem::path& source, const Json& file, float scale) {
    Sprites sprites;
    const Json plain = file.value("sprites", Json::object()), icons = file.value("icons", Json::object());
    for (auto& [name, sprite] : plain.items())
        sprites.emplace_back(name, Resolve(source.string() + ": " + name, file, sprite));
    for (auto& [name, icon] : icons.items()) AddIcon(name, icon, sprites);

    const Json colors = Colors(source, file);
    // The palette only refers to the colours, so they need a name and must outlive it.
    const Palette palette(colors);
    // Declared after all that the threads use. If one piece throws, the futures are destroyed
    // first and wait for their threads, so none is left reading colours that are gone.
    std::vector<std::future<Piece>> drawn;
    // Each thread gets its own copy of name and sprite, as the loop's names are gone after each
    // round; the rest is shared and only read.
    for (auto& [name, sprite] : sprites)
        drawn.push_back(std::async(std::launch::async, [&, name = name, sprite = sprite] {
            try {
                return Draw(name, sprite, palette, scale);
            } catch (const std::exception& fault) {
                // Carries the name of the piece; the exception comes out of get() below, in the
                // thread that waits.
                throw std::runtime_error(source.string() + ": " + name + ": " + fault.what());
            }
        }));
    std::vector<Piece> pieces;
    // Taken in the order of the sprites, whichever is done first.
    for (auto& piece : drawn) pieces.push_back(piece.get());
    return pieces;
}

// All pieces on one picture, and where each is on it.
Json WriteAtlas(std::vector<Piece>& pieces, const std::string& name, float scale,
                const std::filesystem::path& folder) {
    constexpr int full = 2048;
    int widest = 0, width = 0;
    // Four more for the free pixels on both sides, so that a piece wider than the full sheet still
    // fits into a row.
    for (auto& piece : pieces) widest = std::max(widest, piece.drawing.width + 4);
    int height = Pack(pieces, std::max(widest, full));
    // The sheet is cut to what the rows really use.
    for (auto& piece : pieces) width = std::max(width, piece.x + piece.drawing.width + 2);
    Painting sheet(width, height);
    Json atlas = {{"class", "SpriteAtlas"},
                  {"texture", "Art/" + name + ".png"},
                  {"scale", scale},
                  {"sprites", Json::object()}};
    for (auto& piece : pieces) {
        for (int y = 0; y < piece.drawing.height; y++)
            std::copy_n(&piece.drawing.At(0, y), piece.drawing.width, &sheet.At(piece.x, piece.y + y));
        Json entry = {{"rect", {piece.x, piece.y, piece.drawing.width, piece.drawing.height}}};
        // Border and margin are written only where they say something; Draw gives a margin of 0
        // where there is none.
        if (!piece.border.is_null()) entry["border"] = piece.border;
        if (piece.margin != 0) entry["margin"] = piece.margin;
        atlas["sprites"][piece.name] = entry;
    }
    std::filesystem::create_directories(folder);
    if (!Texture::Create(width, height, sheet.Bytes())->Save(folder / (name + ".png")))
        throw std::runtime_error("cannot write the picture");
    std::ofstream(folder / (name + ".asset")) << atlas.dump(1) << '\n';
    return atlas;
}

// What the tables call by key: one picture for each, and its lit piece to lay over it in another colour.
void WriteKeys(const Json& file, const Json& atlas, const std::filesystem::path& target) {
    const Json& all = atlas["sprites"];
    // Keeps the texture and scale of the atlas: the keys point to the same picture, and no second
    // one is written.
    Json keyed = atlas;
    keyed["sprites"] = Json::object();
    auto add = [&](const std::string& key, const std::string& sprite) {
        // The whole icon if there is one, otherwise the sprite itself; a key for an unknown sprite
        // throws.
        keyed["sprites"][key] = all.at(all.contains(sprite + ".whole") ? sprite + ".whole" : sprite);
        if (all.contains(sprite + ".lit")) keyed["sprites"][key + ".lit"] = all[sprite + ".lit"];
    };
    const Json icons = file.value("icons", Json::object());
    for (auto& [icon, drawing] : icons.items()) add(icon, icon);
    // After the icons, which go by their own names, so that a key of the same name replaces the
    // icon's picture.
    for (auto& [key, sprite] : file["keys"].items()) add(key, sprite);
    std::filesystem::create_directories(target.parent_path());
    std::ofstream(target) << keyed.dump(1) << '\n';
}

void Run(const std::filesystem::path& source, const std::filesystem::path& folder) {
    const Json file = ReadAuthored(source);
    const float scale = file.value("scale", 2.0f);
    const std::string name = source.stem();
    auto pieces = DrawAll(source, file, scale);
    const Json atlas = WriteAtlas(pieces, name, scale, folder);
    // Beside the folder: for out/Art this is out/Altas/NAME.asset. The atlas is written first, as
    // the keys are taken from its rectangles.
    if (file.contains("keys")) WriteKeys(file, atlas, folder.parent_path() / "Altas" / (name + ".asset"));
}

}  // namespace

int main(int count, char** words) {
    // 2 means wrong use; 1, below, that a file couldn't be drawn or written.
    if (count != 3) return std::fprintf(stderr, "art FILE.json OUTPUT_FOLDER\n"), 2;
    try {
        Run(words[1], words[2]);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "art: %s\n", fault.what());
        return 1;
    }
}
