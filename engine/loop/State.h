#pragma once

#include <functional>
#include <string>

#include "engine/object/Json.h"

namespace Engine {

// What a scripted run can ask and do. Each room of the game tells its own part.
class State {
public:
    static void Add(const std::string& name, std::function<Json()> tell);
    static Json Tell();
    static Json Find(const std::string& path);  // "player.hp"; null while it isn't there
    // "player.hp > 50", "screen == MainUI", "screens has BagUI". Raises std::runtime_error when it makes no
    // sense.
    static bool Holds(const std::string& condition);

    // Developer actions, "do SkipNode 3": only with --developer. They raise std::runtime_error when they
    // fail.
    static void AddAction(const std::string& name, std::function<void(const std::string& arguments)> action);
    static void Do(const std::string& name, const std::string& arguments);

    // Steps that go on for a while, "walk 0 12". Begun, they are asked before each frame whether they are
    // over. They raise std::runtime_error, too.
    using Going = std::function<bool()>;
    static void AddStep(const std::string& name, std::function<Going(const std::string& arguments)> begin);
    static Going BeginStep(const std::string& name, const std::string& arguments);

    // Turns the player's view by degrees, right and down, by the means that the game gives the player.
    static void SetLook(std::function<void(float right, float down)> look);
    static void Look(float right, float down);

    static void Clear();
};

}  // namespace Engine
