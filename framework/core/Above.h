#pragma once

#include <functional>
#include <string>

#include "engine/audio/Audio.h"
#include "framework/core/DateTime.h"

namespace Module {

// What core needs from the rooms and floors above it. The entry object hands it all in at start; until then
// nothing happens.
struct Above {
    // Services of every frame, see SystemUpdate.
    static inline std::function<void()> updateSetting = [] {};
    static inline std::function<void()> updateViewStack = [] {};
    static inline std::function<void()> updateLevel = [] {};

    // Screens take no touches while a key is held.
    static inline std::function<void(const std::string& key)> freezeUI = [](auto&) {};
    static inline std::function<void(const std::string& key)> unFreezeUI = [](auto&) {};
    // The entry object ends: the view stack and the fixed parts of the screens end with it.
    static inline std::function<void()> endUI = [] {};

    // All that sound in the world; a room that knows its sounds better may choose among them.
    static inline std::function<void()> pauseSounds = [] { Engine::Audio::paused(true); };
    static inline std::function<void()> resumeSounds = [] { Engine::Audio::paused(false); };

    static inline std::function<DateTime(const std::string& key)> getPreferenceDate = [](auto&) {
        return DateTime();
    };
    static inline std::function<void(const std::string& key, const DateTime&)> setPreferenceDate =
        [](auto&, auto&) {};
    static inline std::function<void()> clearPreferences = [] {};

    // The stored text of the icon index, made readable.
    static inline std::function<std::string(const std::string& text)> readIconIndex = [](auto& text) {
        return text;
    };
    static inline std::function<std::string(const std::string& bytes)> hashMD5 = [](auto&) {
        return std::string();
    };
};

}  // namespace Module
