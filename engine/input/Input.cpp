#include "engine/input/Input.h"

#include <set>

namespace Engine {

static std::set<std::string> down;

void Input::Update() {}
void Input::Clear() { down.clear(); }
bool Input::quitRequested() { return false; }
bool Input::backPressed() { return false; }
void Input::SetFinger(int, Vector2, bool) {}
void Input::SetKey(const std::string& key, bool isDown) {
    if (isDown) down.insert(key);
    else down.erase(key);
}

}  // namespace Engine
