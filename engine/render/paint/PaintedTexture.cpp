/*
 * Turns painting descriptions into textures and keeps the results in a cache on disk. Load looks
 * for a cached file first; failing that, it has the picture painted on another thread while the
 * renderer is open, or paints it on the spot. Either way Paint parses the text, Draw lays the
 * ground and then the layers in order, and WriteCached stores the bytes that ReadCached later
 * hands out. PaintAhead fills the same cache from one slow thread, and StopPainting ends that
 * thread and tells waiting work to give up.
 */
#include "engine/render/paint/PaintedTexture.h"

#include <malloc.h>
#include <sys/resource.h>

#include <atomic>
#include <cstdlib>
#include <fstream>
#include <future>
#include <optional>
#include <semaphore>
#include <thread>

#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"
#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/Utf8.h"
#include "engine/platform/Storage.h"
#include "engine/render/Renderer.h"
#include "engine/render/paint/Grounds.h"
#include "engine/time/Profile.h"

namespace Engine {

// To be raised when paintings come out differently: the cache then forgets the old ones.
constexpr int drawnBy = 3;
// ReadCached and the message in Draw repeat this number, so a new limit has to be set there too.
constexpr int mostPixels = 4096;  // wide and high

namespace {

// Brush strokes of single characters, on a square of 100. They stay while somebody still paints at the
// program's end.
const Json& Characters() {
    // Several painting threads may come here at once; a static in a function is still set up only
    // once. Without the file it stays an empty object, and Write then throws at its first
    // character.
    static const Json& strokes = *new Json([] {
        auto file = Assets::Find("Paint/Characters.json");
        Json read = Json::object();
        if (!file.empty())
            Guarded("nothing can be written with Paint/Characters.json", [&] { read = ReadAuthored(file); });
        return read;
    }());
    return strokes;
}

// Position and step are in pixels, strokes in hundredths of size. With "at" [18, 30], size 92 and
// step [0, 152], the second character starts at (18, 182) with scale 0.92.
void Write(Painting& painting, const Json& layer, const Palette& palette) {
    std::string text = layer.at("write");
    float size = layer.value("size", 100.0f), x = layer.at("at").at(0), y = layer.at("at").at(1);
    float stepX = layer.contains("step") ? layer["step"].at(0).get<float>() : size,
          stepY = layer.contains("step") ? layer["step"].at(1).get<float>() : 0;
    for (size_t at = 0; at < text.size();) {
        size_t from = at;
        // Moves at past one whole character, however many bytes it has, so that the key below is
        // never a piece of one.
        Utf8::Next(text, at);
        std::string one = text.substr(from, at - from);
        if (!Characters().contains(one)) throw std::runtime_error("nobody has painted the character " + one);
        for (auto& stroke : Characters()[one])
            painting.Lay({{"path", stroke},
                          {"at", {x, y}},
                          {"scale", size / 100},
                          {"line", layer.value("thickness", 11.0f)},
                          {"round", true},
                          {"fill", layer.at("fill")},
                          {"raise", layer.value("raise", 0.0f)}},
                         palette, 1);
        x += stepX, y += stepY;
    }
}

// A glowMask lays its covers like other layers, then compares each pixel with the copy made
// before. Alpha is replaced, not multiplied: a colour difference of 0.1 in total leaves 0.7, a
// third or more leaves 0, and a cover of the same colour as what lies below changes nothing.
void Lay(Painting& painting, const Json& layer, const Palette& palette) {
    if (layer.contains("write")) return Write(painting, layer, palette);
    if (!layer.contains("glowMask")) return painting.Lay(layer, palette, 1);
    Painting before = painting;  // what comes now covers the light
    for (auto& cover : layer["glowMask"]) painting.Lay(cover, palette, 1);
    for (size_t i = 0; i < painting.pixels.size(); i++) {
        const Color &a = before.pixels[i], &b = painting.pixels[i];
        painting.pixels[i].a =
            1 - Clamp01((std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b)) * 3);
    }
}

// Absent after a fault, which the reader has named.
std::optional<Painting> Draw(Reader& reader, const Json& json) {
    try {
        int width = json.at("size").at(0), height = json.at("size").at(1);
        // Checked before the painting is made, since its memory grows with width times height.
        if (width < 1 || height < 1 || width > mostPixels || height > mostPixels)
            throw std::runtime_error("a painting is 1 to 4096 pixels wide and high");
        Painting painting(width, height);
        painting.Raise();
        {
            Reader::Step step(reader, "ground");
            Json ground = json.value("ground", Json::object());
            std::string kind = ground.value("ground", "Plain");
            ground.erase("ground");
            auto below = ReadGround(reader, kind, ground);
            if (!below) return reader.Fault("there is no ground \"" + kind + "\""), std::nullopt;
            if (const char* wrong = below->Wrong()) return reader.Fault(wrong), std::nullopt;
            below->Paint(painting);
        }
        const Json colors = json.value("colors", Json::object()),
                   layers = json.value("layers", Json::array());
        Palette palette(colors);
        Reader::Step step(reader, "layers");
        for (size_t i = 0; i < layers.size(); i++) {
            Reader::Step one(reader, std::to_string(i));
            // Caught inside the loop while both steps still exist; by the time the outer catch
            // runs, they have been destroyed and the layer's number with them.
            try {
                Lay(painting, layers[i], palette);
            } catch (const std::exception& fault) {
                return reader.Fault(fault.what()), std::nullopt;
            }
        }
        return painting;
    } catch (const std::exception& fault) {
        return reader.Fault(fault.what()), std::nullopt;
    }
}

// The name comes from the text alone, so equal descriptions share one file whatever their address.
// drawnBy goes into the starting value and thereby changes every name. The cast to uint8_t keeps
// bytes above 127 from being widened as negative numbers.
std::filesystem::path CacheFile(const std::string& text) {
    auto folder = Storage::cache() / "paint";
    std::error_code none;
    std::filesystem::create_directories(folder, none);
    uint64_t hash = 1469598103934665603u + drawnBy;
    for (char c : text) hash = (hash ^ uint8_t(c)) * 1099511628211u;
    char name[24];
    std::snprintf(name, sizeof name, "%016llx", static_cast<unsigned long long>(hash));
    return folder / name;
}

// Written to disk as it stands, followed by the pixels and, if normals isn't 0, by as many bytes
// of normals. A picture of 512 by 512 with bumps takes 16 + 2 * 1048576 = 2097168 bytes.
struct Header {
    uint32_t magic = 0x544E4950, width = 0, height = 0, normals = 0;
};

// Checks only header and length here; the pixels are read when the texture asks for them. Both
// parts share the one open stream, which is why each seeks to its own start first.
Pin<Texture> ReadCached(const std::filesystem::path& file) {
    auto in = std::make_shared<std::ifstream>(file, std::ios::binary);
    Header header, wanted;
    if (!in->read(reinterpret_cast<char*>(&header), sizeof header) || header.magic != wanted.magic ||
        header.width > 4096 || header.height > 4096)
        return {};
    size_t size = size_t(header.width) * header.height * 4;
    std::error_code none;
    // The exact length turns away files that were cut short. If the size can't be found out, the
    // call returns the largest number, which doesn't match either.
    if (std::filesystem::file_size(file, none) != sizeof header + size * (header.normals ? 2 : 1)) return {};
    auto part = [&](size_t from) {
        return Texture::Create(int(header.width), int(header.height), [in, size, from] {
            std::vector<uint8_t> bytes(size);
            in->seekg(std::streamoff(from));
            in->read(reinterpret_cast<char*>(bytes.data()), std::streamsize(size));
            return bytes;
        });
    };
    auto texture = part(sizeof header);
    if (header.normals) texture->normals = part(sizeof header + size);
    return texture;
}

std::atomic<bool> isOver = false;  // nobody waits for a painting any more

struct Painted {
    int width, height;
    std::vector<uint8_t> pixels, normals;
};

// Writes under a passing name and renames at the end, so that a reader never meets a half-written
// file under the real one. Failure is silent: callers look whether the cache can be read and
// otherwise use the bytes they hold.
void WriteCached(const std::filesystem::path& file, const Painted& painted) {
    auto part = file;
    part += ".part" + std::to_string(std::rand());
    {
        // The inner block closes the stream before the rename; otherwise the last bytes might
        // still be waiting in its buffer.
        std::ofstream out(part, std::ios::binary);
        Header header;
        header.width = uint32_t(painted.width), header.height = uint32_t(painted.height),
        header.normals = !painted.normals.empty();
        out.write(reinterpret_cast<char*>(&header), sizeof header);
        for (auto* one : {&painted.pixels, &painted.normals})
            out.write(reinterpret_cast<const char*>(one->data()), std::streamsize(one->size()));
        if (!out) return;
    }
    std::error_code none;
    std::filesystem::rename(part, file, none);
}

// Absent after a fault, which the log has named.
std::optional<Painted> Paint(const std::string& address, std::shared_ptr<const std::string> text,
                             const std::filesystem::path& cached) {
    Reader reader(address, text);
    Json json;
    if (!Guarded(address.c_str(), [&] { json = ParseAuthored(*text); })) return {};
    if (!json.is_object()) {
        reader.Fault("is no painting");
        return {};
    }
    auto painting = Draw(reader, json);
    if (!painting) return {};
    Painted painted{painting->width, painting->height, painting->Bytes(), {}};
    // Normals left empty mean no bumps, and WriteCached derives the header's flag from that.
    if (float bumps = json.value("bumps", 0.0f); bumps > 0) painted.normals = painting->Normals(bumps);
    WriteCached(cached, painted);
    return painted;
}

// Other cores paint it from now on, and the game only waits when it has to draw it. Absent when its size is
// none.
Pin<Texture> PaintBeside(const std::string& address, std::shared_ptr<const std::string> text,
                         const std::filesystem::path& cached) {
    // Parses without exceptions and allows comments. Broken text gives no object, so this returns
    // nothing and Load goes on to Paint, which reports the fault.
    const Json json = Json::parse(*text, nullptr, false, true);
    const Json size = json.is_object() ? json.value("size", Json()) : Json();
    auto isSide = [](const Json& side) { return side.is_number() && side >= 1 && side <= mostPixels; };
    if (!size.is_array() || size.size() != 2 || !isSide(size[0]) || !isSide(size[1])) return {};
    // The thread starts at once. Both textures hold a copy of the shared future, and letting go of
    // the last copy waits for the thread to end.
    std::shared_future<Painted> work = std::async(std::launch::async, [=] {
        static std::counting_semaphore places(3);  // each takes much room
        Painted painted{};
        places.acquire();
        Guarded(address.c_str(), [&] {
            // Asked only after a place is free, so work that queued up before StopPainting ends
            // quickly, while a picture already begun is finished.
            if (isOver) return;
            // While this waited for its place, PaintAhead or another thread may have painted the
            // same picture.
            if (!ReadCached(cached)) painted = Paint(address, text, cached).value_or(Painted());
            if (ReadCached(cached)) painted = {};  // takes no room until it is drawn
        });
        places.release();
        return painted;
    });
    auto part = [=, width = size[0].get<int>(), height = size[1].get<int>()](bool bumps) {
        return Texture::Create(width, height, [=] {
            // Waits until the painting is done. Colours and bumps each call get, which a shared
            // future allows. Bytes are kept only if the cache couldn't be read back; otherwise
            // they come from the file.
            const Painted& kept = work.get();
            if (!kept.pixels.empty()) return bumps ? kept.normals : kept.pixels;
            auto texture = ReadCached(cached);
            if (texture && bumps) texture = texture->normals;
            return texture ? texture->pixels() : std::vector<uint8_t>();
        });
    };
    auto texture = part(false);
    // Has to agree with the condition in Paint, or this texture would ask for normals that nobody
    // made.
    if (json.value("bumps", 0.0f) > 0) texture->normals = part(true);
    return texture;
}

// What this checkout paints no more, others may still use: they all share the cache, and each marks its own.
void ForgetUnused(std::filesystem::file_time_type now) {
    constexpr auto patience = std::chrono::days(30);
    std::error_code none;
    for (auto& file : std::filesystem::directory_iterator(Storage::cache() / "paint", none))
        if (now - file.last_write_time(none) > patience) std::filesystem::remove(file, none);
}

// Assigning to a jthread asks the old thread to stop and waits for it.
std::jthread ahead;

}  // namespace

Pin<Asset> PaintedTexture::Load(const std::string& address, const std::filesystem::path& file) {
    Profile::Timer timer("paintings");
    auto text = std::make_shared<const std::string>(Assets::ReadText(file));
    // The strokes belong to the key, so changing any character repaints every picture. PaintAhead
    // must build the same key, or Load would miss its files.
    auto cached = CacheFile(*text + Characters().dump());
    if (auto texture = ReadCached(cached)) return texture;
    if (Renderer::isOpen())
        if (auto texture = PaintBeside(address, text, cached)) return texture;
    auto painted = Paint(address, text, cached);
    // A faulty description still yields a texture, one pixel in the colour that Ground has as its
    // default light.
    if (!painted) return Texture::Create(1, 1, {0xF4, 0xEF, 0xE3, 0xFF});  // plain paper
    if (auto texture = ReadCached(cached)) return texture;  // its pixels take no room until they are drawn
    // Reached when the cache can't be read back: the texture then takes over the bytes themselves.
    auto texture = Texture::Create(painted->width, painted->height, std::move(painted->pixels), true);
    if (!painted->normals.empty())
        texture->normals =
            Texture::Create(painted->width, painted->height, std::move(painted->normals), true);
    return texture;
}

void PaintedTexture::PaintAhead(const std::string& folder) {
    // After StopPainting this would still be true, and PaintBeside's threads would leave their
    // pictures empty.
    isOver = false;
    ahead = std::jthread([all = Assets::List(folder)](std::stop_token enough) {
        setpriority(PRIO_PROCESS, 0, 19);  // of this thread alone
        auto now = std::filesystem::file_time_type::clock::now();
        for (auto& address : all) {
            // Stopping takes effect between pictures. It also skips ForgetUnused, which must not
            // run before every picture still in use has its new mark.
            if (enough.stop_requested()) return;
            if (!address.ends_with(".paint")) continue;
            Guarded(address.c_str(), [&] {
                auto text = std::make_shared<const std::string>(Assets::ReadText(Assets::Find(address)));
                auto cached = CacheFile(*text + Characters().dump());
                if (!std::filesystem::exists(cached)) Paint(address, text, cached);
                std::error_code none;
                // Marks old and new files alike with the time ForgetUnused compares against. After
                // a fault there is no file, and the error code takes that without a throw.
                std::filesystem::last_write_time(cached, now, none);
            });
        }
        ForgetUnused(now);
        malloc_trim(0);  // a painting in the making is large
    });
}

void PaintedTexture::StopPainting() {
    // Set first, so that queued work already gives up while the next line waits for the picture in
    // hand.
    isOver = true;
    ahead = {};
}

}  // namespace Engine
