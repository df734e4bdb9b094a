#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <future>
#include <vector>

#include "engine/asset/Asset.h"
#include "engine/math/Shapes.h"

namespace Engine {

// A picture of 8-bit RGBA pixels, from the top left. Loaded from .png, or made at run time. A loaded one
// keeps only its opacity, for touches, once the graphics card has it. Without a window it is only its pixels.
class Texture : public Asset {
    LAMPLIT_OBJECT(Texture, (Asset))

public:
    Texture();
    ~Texture() override;
    static Pin<Texture> Create(int width, int height, std::vector<uint8_t> rgba = {}, bool mipmaps = false);
    // Its pixels are read when somebody first wants them.
    using Pixels = std::function<std::vector<uint8_t>()>;
    static Pin<Texture> Create(int width, int height, Pixels read);
    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);

    virtual int width() const { return columns; }
    virtual int height() const { return rows; }
    const std::vector<uint8_t>& pixels() const;
    // Reads them on another core. Who asks for them meanwhile waits.
    void ReadAhead();
    bool isReading() const;
    // Replaces a part, given tightly packed. Raises std::out_of_range for one that doesn't fit.
    void Update(int x, int y, int width, int height, const uint8_t* part);
    // The bumps that belong to a painted surface, its gloss in blue. Materials take them by themselves.
    Pin<Texture> normals;
    // The height of the windows that the pieces on it were drawn for; 0 for what can be seen from near by.
    // Where the window is so much lower that its largest size would never show, the card gets half of it.
    float windowHeight = 0;

    bool Save(const std::string& file) const;  // as PNG
    // Opacity at a place given from 0 to 1, from the top left.
    float Opacity(Vector2 place) const;

protected:
    friend class Renderer;
    friend class Graphics;
    struct Device;  // the graphics card's side
    int columns = 0, rows = 0;
    mutable std::vector<uint8_t> rgba;
    mutable Pixels unread;
    std::shared_ptr<std::future<std::vector<uint8_t>>> ahead;  // what is being read
    std::vector<uint8_t> opacities;
    std::unique_ptr<Device> device;

private:
    bool halfIsEnough() const;
    void LetGoOfPixels();
    void ReadAgain();
};

}  // namespace Engine
