#pragma once

#include <filesystem>

#include "engine/render/Texture.h"

namespace Engine {

// Textures drawn from a description (.paint):
//   {"size": [512, 512], "ground": {"ground": "Planks", …}, "layers": [outlines and writing …], "bumps": 0.8}
// Layers are measured in pixels. Besides outlines (engine/render/paint/Painting.h) there is writing with the
// brush:
//   {"write": "大山平安", "at": [18, 30], "size": 92, "step": [0, 152], "fill": "#140C0A"}
// and a picture may take its opacity from another: {"glowMask": true} makes what later layers cover stop
// glowing. What was drawn once is kept in the user's cache.
class PaintedTexture {
public:
    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);

    // Fills the cache beside the game: who plays for the first time doesn't wait for each new picture. What
    // nobody has used for a month goes.
    static void PaintAhead(const std::string& folder = "Paint");
    static void StopPainting();
};

}  // namespace Engine
