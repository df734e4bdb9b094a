#pragma once

#include <string>

#include "engine/audio/Audio.h"
#include "framework/core/run/Hook.h"
#include "framework/core/time/DateTime.h"

namespace Module {

// What core needs from the rooms and floors above it.
struct Above {
    // Services of every frame, see SystemUpdate.
    static inline Hook<void()> updateSetting{"updateSetting"};
    static inline Hook<void()> updateViewStack{"updateViewStack"};
    static inline Hook<void()> updateLevel{"updateLevel"};

    // Screens take no touches while a key is held.
    static inline Hook<void(const std::string& key)> freezeUI{"freezeUI"};
    static inline Hook<void(const std::string& key)> unFreezeUI{"unFreezeUI"};
    // The entry object ends: the view stack and the fixed parts of the screens end with it.
    static inline Hook<void()> endUI{"endUI"};

    // All that sound in the world; a room that knows its sounds better may choose among them.
    static inline Hook<void()> pauseSounds{"pauseSounds", [] { Engine::Audio::paused(true); }};
    static inline Hook<void()> resumeSounds{"resumeSounds", [] { Engine::Audio::paused(false); }};

    static inline Hook<DateTime(const std::string& key)> getPreferenceDate{"getPreferenceDate"};
    static inline Hook<void(const std::string& key, const DateTime&)> setPreferenceDate{"setPreferenceDate"};
    static inline Hook<void()> clearPreferences{"clearPreferences"};

    // The stored text of the icon index, made readable.
    static inline Hook<std::string(const std::string& text)> readIconIndex{"readIconIndex",
                                                                           [](auto& text) { return text; }};
    static inline Hook<std::string(const std::string& bytes)> hashMD5{"hashMD5"};
};

}  // namespace Module
