#pragma once

#include <functional>
#include <string>

namespace Engine {

// Loads scene files (Scenes/<name>.scene) into the world: alone, replacing all others, or beside them.
class Scenes {
public:
    // Answers in a later frame, in the order of asking; false when the file is missing or broken.
    static void Load(const std::string& name, bool additive, std::function<void(bool loaded)> answer);
    // While somebody watches, what comes to the world takes many steps, so that no frame is held up.
    static inline std::function<bool()> isWatched = [] { return true; };
    static void Unload(const std::string& name, std::function<void()> answer);
    static void FinishLoads(int steps = 1);  // by the frame
    static void Clear();
};

}  // namespace Engine
