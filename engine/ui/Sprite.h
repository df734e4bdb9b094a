#pragma once

#include "engine/render/Texture.h"

namespace Engine {

// A part of a texture that canvases show. Measures are in reference units.
class Sprite : public Asset {
    LAMPLIT_OBJECT(Sprite, (Asset))

public:
    std::string name;
    Pin<Texture> texture;
    Rect pixels;       // in the texture, from the top left
    float scale = 1;   // pixels for each unit
    float border = 0;  // corners that keep their size when the sprite is stretched; 0: stretches as a whole
    float margin = 0;  // how far it reaches beyond the rectangle it is shown in (shadows, glows)

    // Without the margin.
    Vector2 nativeSize() const {
        return Vector2{pixels.width, pixels.height} / scale - Vector2{margin, margin} * 2;
    }
    static Pin<Sprite> Whole(Pin<Texture> texture);
};

// Many sprites on one texture: "Art/ui.asset#Panel" is one of them.
class SpriteAtlas : public Asset {
    LAMPLIT_OBJECT(SpriteAtlas, (Asset), texture, scale, sprites)

public:
    struct Place {
        LAMPLIT_DESCRIBE(Place, (), rect, border, margin)
        Rect rect;
        float border = 0, margin = 0;
    };
    Pin<Texture> texture;
    float scale = 1;
    std::map<std::string, Place> sprites;

    Pin<Sprite> Find(const std::string& name);
    void Send();  // to the card, before one of them is first seen
    Pin<Asset> Part(const std::string& name) override { return Find(name); }

private:
    const Pin<Texture>& Sized();

    std::map<std::string, Pin<Sprite>> made;
};

}  // namespace Engine
