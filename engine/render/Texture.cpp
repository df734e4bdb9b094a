#include "engine/render/Texture.h"

#include <png.h>

#include <bit>
#include <cstring>
#include <stdexcept>

#include "engine/asset/Assets.h"
#include "engine/object/Log.h"
#include "engine/platform/Screen.h"
#include "engine/render/Graphics.h"
#include "engine/render/Renderer.h"
#include "engine/render/paint/PaintedTexture.h"
#include "engine/time/Profile.h"

namespace Engine {

Texture::Texture() = default;
Texture::~Texture() {
    if (device && device->texture && Ogre::TextureManager::getSingletonPtr())
        Ogre::TextureManager::getSingleton().remove(device->texture->getHandle());
}

Pin<Texture> Texture::Create(int width, int height, std::vector<uint8_t> rgba, bool mipmaps) {
    auto texture = New<Texture>();
    texture->columns = width;
    texture->rows = height;
    rgba.resize(size_t(width) * size_t(height) * 4);
    texture->rgba = std::move(rgba);
    texture->device = std::make_unique<Device>(*texture);
    texture->device->mipmaps = mipmaps;
    return texture;
}

Pin<Texture> Texture::Create(int width, int height, Pixels read) {
    auto texture = Create(0, 0, {}, true);
    texture->columns = width;
    texture->rows = height;
    texture->unread = std::move(read);
    return texture;
}

const std::vector<uint8_t>& Texture::pixels() const {
    if (auto read = std::exchange(unread, nullptr)) {
        Profile::Timer timer("reading pictures");
        rgba = read();
    }
    return rgba;
}

void Texture::ReadAhead() {
    if (!unread || ahead) return;
    ahead = std::make_shared<std::future<std::vector<uint8_t>>>(
        std::async(std::launch::async, std::exchange(unread, nullptr)));
    unread = [reading = ahead] { return reading->get(); };
}

bool Texture::isReading() const {
    return unread && ahead && ahead->wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

// What `read` makes of the opened file; nothing when it is damaged, which the log tells.
template <class Read>
static auto FromPng(const std::string& address, const std::filesystem::path& file, Read read)
    -> decltype(read(std::declval<png_image&>())) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (png_image_begin_read_from_file(&image, file.c_str())) {
        auto result = read(image);
        png_image_free(&image);
        if (!PNG_IMAGE_FAILED(image)) return result;
    }
    Log::Error(address, ": ", image.message);
    return {};
}

Pin<Asset> Texture::Load(const std::string& address, const std::filesystem::path& file) {
    return FromPng(address, file, [&](png_image& opened) -> Pin<Asset> {
        return Create(int(opened.width), int(opened.height), [=] {
            return FromPng(address, file, [](png_image& image) {
                image.format = PNG_FORMAT_RGBA;
                std::vector<uint8_t> pixels(PNG_IMAGE_SIZE(image));
                png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
                return pixels;
            });
        });
    });
}

// Of what is kept for touches: that of every fourth pixel both ways is fine enough for a finger.
constexpr int coarse = 4;

void Texture::LetGoOfPixels() {
    opacities.clear();
    for (int y = 0; y < rows; y += coarse)
        for (int x = 0; x < columns; x += coarse)
            opacities.push_back(rgba[(size_t(y) * size_t(columns) + size_t(x)) * 4 + 3]);
    if (std::all_of(opacities.begin(), opacities.end(), [&](uint8_t one) { return one == opacities[0]; }))
        opacities.resize(1);
    opacities.shrink_to_fit();
    std::vector<uint8_t>().swap(rgba);
}

// OverlayDrawing takes mipmaps half a size larger than the screen's pixels. Of the world the lowest quality
// shows so few that half of the largest paintings looks the same, even from a step away.
bool Texture::halfIsEnough() const {
    if (windowHeight > 0) return windowHeight > 2.83f * float(Screen::height());
    return Renderer::quality() == 0 && address.ends_with(".paint") && columns * rows >= 1024 * 512;
}

// The window has grown, or the quality.
void Texture::ReadAgain() {
    device->half = false;
    auto file = Assets::Find(address);
    auto load = file.extension() == ".paint" ? PaintedTexture::Load : Load;
    auto again = file.empty() ? Pin<Texture>() : load(address, file).As<Texture>();
    if (!again || again->columns != columns || again->rows != rows) return;
    again->pixels();
    rgba = std::move(again->rgba);
    Ogre::TextureManager::getSingleton().remove(device->texture->getHandle());
    device->texture = nullptr;
    device->stale = true;
}

void Texture::Update(int x, int y, int width, int height, const uint8_t* part) {
    if (x < 0 || y < 0 || x + width > columns || y + height > rows)
        throw std::out_of_range("a picture does not fit into its texture");
    bool isWhole = device && device->texture && int(device->texture->getWidth()) == columns &&
                   int(device->texture->getHeight()) == rows;
    if (isWhole && pixels().empty()) {
        Ogre::Box place(Ogre::uint32(x), Ogre::uint32(y), Ogre::uint32(x + width), Ogre::uint32(y + height));
        Ogre::PixelBox box(Ogre::uint32(width), Ogre::uint32(height), 1, Ogre::PF_BYTE_RGBA,
                           const_cast<uint8_t*>(part));
        device->texture->getBuffer()->blitFromMemory(box, place);
        return;
    }
    pixels();
    rgba.resize(size_t(columns) * size_t(rows) * 4);
    for (int row = 0; row < height; row++)
        std::memcpy(&rgba[(size_t(y + row) * size_t(columns) + size_t(x)) * 4],
                    part + size_t(row) * size_t(width) * 4, size_t(width) * 4);
    if (device) device->stale = device->inParts = true;
}

bool Texture::Save(const std::string& file) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(columns);
    image.height = png_uint_32(rows);
    image.format = PNG_FORMAT_RGBA;
    return png_image_write_to_file(&image, file.c_str(), 0, pixels().data(), 0, nullptr) != 0;
}

float Texture::Opacity(Vector2 place) const {
    if ((pixels().empty() && opacities.empty()) || place.x < 0 || place.y < 0 || place.x > 1 || place.y > 1)
        return 0;
    size_t x = size_t(std::min(int(place.x * float(columns)), columns - 1)),
           y = size_t(std::min(int(place.y * float(rows)), rows - 1));
    if (!rgba.empty()) return float(rgba[(y * size_t(columns) + x) * 4 + 3]) / 255;
    if (opacities.size() == 1) return float(opacities[0]) / 255;
    return float(opacities[y / coarse * (size_t(columns + coarse - 1) / coarse) + x / coarse]) / 255;
}

// Each pixel the mean of four.
static std::vector<uint8_t> Halved(const std::vector<uint8_t>& rgba, size_t width, size_t height) {
    std::vector<uint8_t> half((width / 2) * (height / 2) * 4);
    for (size_t i = 0; i < half.size(); i++) {
        size_t x = i / 4 % (width / 2) * 2, y = i / 4 / (width / 2) * 2;
        const uint8_t* from = &rgba[(y * width + x) * 4 + i % 4];
        half[i] = uint8_t((from[0] + from[4] + from[width * 4] + from[width * 4 + 4] + 2) / 4);
    }
    return half;
}

Ogre::TexturePtr Graphics::Use(Texture* texture, TextureSize size) {
    if (!texture || !texture->device || (texture->pixels().empty() && !texture->device->texture))
        return Plain("white", 0xffffffff);
    auto& device = *texture->device;
    if (device.texture && device.half && !size.halved && !texture->halfIsEnough()) texture->ReadAgain();
    if (!device.texture) {
        Profile::Timer timer("sending pictures");
        static int count = 0;
        device.half = size.halved || texture->halfIsEnough();
        auto side = [&](int pixels) {
            auto part = Ogre::uint(pixels >> device.half);
            return size.rounded ? std::bit_ceil(part) : part;
        };
        device.texture = Ogre::TextureManager::getSingleton().createManual(
            texture->address + " " + std::to_string(count++), "General", Ogre::TEX_TYPE_2D,
            side(texture->columns), side(texture->rows), device.mipmaps ? Ogre::MIP_UNLIMITED : 0,
            Ogre::PF_BYTE_RGBA, Ogre::TU_DYNAMIC_WRITE_ONLY | (device.mipmaps ? Ogre::TU_AUTOMIPMAP : 0));
    }
    if (device.stale && !texture->rgba.empty()) {
        Profile::Timer timer("sending pictures");
        std::vector<uint8_t> half;
        if (device.half) half = Halved(texture->rgba, size_t(texture->columns), size_t(texture->rows));
        Ogre::PixelBox box(Ogre::uint(texture->columns >> device.half),
                           Ogre::uint(texture->rows >> device.half), 1, Ogre::PF_BYTE_RGBA,
                           device.half ? half.data() : texture->rgba.data());
        device.texture->getBuffer()->blitFromMemory(box);
        device.stale = false;
        if (device.mipmaps || device.inParts) texture->LetGoOfPixels();
    }
    return device.texture;
}

Ogre::RenderTarget* Graphics::Target(RenderTexture& texture) {
    if (!texture.device) texture.device = std::make_unique<Texture::Device>(texture);
    auto& device = texture.device->texture;
    if (!device) {
        static int count = 0;
        device = Ogre::TextureManager::getSingleton().createManual(
            "target" + std::to_string(count++), "General", Ogre::TEX_TYPE_2D, Ogre::uint(texture.width()),
            Ogre::uint(texture.height()), 0, Ogre::PF_BYTE_RGBA, Ogre::TU_RENDERTARGET);
        device->getBuffer()->getRenderTarget()->setAutoUpdated(false);
    }
    return device->getBuffer()->getRenderTarget();
}

void Graphics::LetGo(RenderTexture& texture) {
    auto& held = texture.device->texture;
    constexpr long ours = 1;
    if (!held || held.use_count() > Ogre::ResourceGroupManager::RESOURCE_SYSTEM_NUM_REFERENCE_COUNTS + ours)
        return;  // a material still shows it
    Ogre::TextureManager::getSingleton().remove(held);
    held = nullptr;
    now->root->getRenderSystem()->_cleanupDepthBuffers(false);  // each target gets one when it is drawn next
}

}  // namespace Engine
