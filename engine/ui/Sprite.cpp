#include "engine/ui/Sprite.h"

#include "engine/render/Renderer.h"

namespace Engine {

Pin<Sprite> Sprite::Whole(Pin<Texture> texture) {
    auto sprite = New<Sprite>();
    sprite->pixels = {0, 0, float(texture->width()), float(texture->height())};
    texture->windowHeight = 1080;
    sprite->texture = std::move(texture);
    return sprite;
}

const Pin<Texture>& SpriteAtlas::Sized() {
    if (texture) texture->windowHeight = 1080 * scale;
    return texture;
}

void SpriteAtlas::Send() {
    if (texture) Renderer::Send(*Sized());
}

Pin<Sprite> SpriteAtlas::Find(const std::string& name) {
    auto place = sprites.find(name);
    if (place == sprites.end()) return {};
    auto& sprite = made[name];
    if (!sprite) {
        sprite = New<Sprite>();
        sprite->address = address + "#" + name;
        sprite->name = name;
        sprite->texture = Sized();
        sprite->pixels = place->second.rect;
        sprite->scale = scale;
        sprite->border = place->second.border;
        sprite->margin = place->second.margin;
        if (sprite->texture) Renderer::SendSoon(*sprite->texture);
    }
    return sprite;
}

}  // namespace Engine
