#include "engine/input/Keyboard.h"

#include <algorithm>
#include <array>

namespace Engine {

static const std::array<std::string, 12> hand = {"Q", "W", "E", "R", "A", "S", "D", "F", "Z", "X", "C", "V"};

static bool isOfHand(const std::string& name) {
    return std::find(hand.begin(), hand.end(), name) != hand.end();
}

// A letter that the hand has given to one of its keys means what that key would have meant without it: so no
// two keys mean the same, and none is lost.
std::string Keyboard::NameOf(const std::string& place, const std::string& printed, const Print& print) {
    if (isOfHand(place)) return place;
    std::string name = printed;
    for (size_t i = 0; i < hand.size() && isOfHand(name); i++) name = print(name);
    return name;
}

std::string Keyboard::PrintedOn(const std::string& key, const Print& print) {
    if (isOfHand(key)) return print(key);
    std::string printed = key;
    for (size_t i = 0; i < hand.size(); i++) {
        auto taken =
            std::find_if(hand.begin(), hand.end(), [&](auto& place) { return print(place) == printed; });
        if (taken == hand.end()) break;
        printed = *taken;
    }
    return printed;
}

}  // namespace Engine
