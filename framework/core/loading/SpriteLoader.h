#pragma once

#include <functional>

#include "engine/ui/Sprite.h"
#include "framework/core/waits/AsyncLoadProcess.h"

namespace Module {

// Icons by key. An index tells which atlas holds each; an atlas is loaded for the requests that wait for it
// and let go again, unless its name says that it is shared ("Common", "Dynamic").
class SpriteLoader {
public:
    using Answer = std::function<void(const Pin<Sprite>&)>;

    static void Init(Pin<AsyncLoadProcess> process);  // a step of the start-up: reads the index
    // Answers without a sprite when there is none. Keeping it answers later requests at once.
    static void LoadIcon(const std::string& key, Answer callback, bool isCache = false);
    static void Clear();
};

}  // namespace Module
