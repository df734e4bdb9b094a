#pragma once

#include <functional>

// Makes the player known to the game's server, as a visitor.
class ServerLogin {
public:
    static constexpr const char* loginUrl = "api/v1/user/login";

    void Login(std::function<void()> callback);  // runs after a success
    void GetTime() {}

private:
    void Ask(std::function<void()> callback, bool again);
};
