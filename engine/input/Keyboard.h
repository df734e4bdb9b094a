#pragma once

#include <functional>
#include <string>

namespace Engine {

// Private to this room: which key is which, whatever is printed on it. Keys are named as the usual keyboard
// prints them. Those around W A S D keep their places on every keyboard, so that a hand can rest there. All
// others go by what is printed on them: M is M.
class Keyboard {
public:
    using Print = std::function<std::string(const std::string& place)>;  // on this keyboard

    static std::string NameOf(const std::string& place, const std::string& printed, const Print& print);
    static std::string PrintedOn(const std::string& key, const Print& print);
};

}  // namespace Engine
