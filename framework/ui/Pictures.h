#pragma once

#include <functional>

#include "engine/ui/Image.h"
#include "framework/core/loading/SpriteLoader.h"

namespace Module {
using namespace Engine;

// Where the answer to a request for a picture goes. The latest request counts: a place of a list may have
// been filled anew meanwhile.
//     item.GetIcon("Normal", Pictures::Into(icon));
struct Pictures {
    using Answer = std::function<void(const Pin<Sprite>&)>;

    static Answer Into(const Ref<Image>& image) {
        return [image, mine = ++image->awaited](const Pin<Sprite>& sprite) {
            if (image && image->awaited == mine) image->sprite = sprite;
        };
    }
    // Hidden until it is there, and when there is none.
    static Answer Reveal(const Ref<Image>& image) {
        Hide(image);
        return [image, put = Into(image), mine = image->awaited](const Pin<Sprite>& sprite) {
            put(sprite);
            if (image && image->awaited == mine) image->enabled(bool(sprite));
        };
    }
    // An icon is drawn twice: its strokes, and what is lit of it.
    static void RevealIcon(const std::string& key, const Ref<Image>& strokes, const Ref<Image>& lit) {
        SpriteLoader::LoadIcon(key, Reveal(strokes));
        SpriteLoader::LoadIcon(key + ".lit", Reveal(lit));
    }
    static void Hide(const Ref<Image>& image) {
        image->awaited++;
        image->enabled(false);
    }
};

}  // namespace Module
