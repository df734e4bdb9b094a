#pragma once

#include <functional>
#include <optional>

#include "game/data/SaveTables.h"

// Makes the player known to the game's server, as a visitor.
class ServerLogin {
public:
    static constexpr const char* loginUrl = "api/v1/user/login";

    void Login(std::function<void()> callback);  // runs after a success
    void GetTime() {}
    static std::optional<Project::Data::PlayerSaveData> Account();  // none before the first start

private:
    void Ask(std::function<void()> callback, bool again);
};
