#pragma once

#include <functional>
#include <string>

class MapUI;

// Opens the map, and reads it in both languages, from near and afar, pulled to its edges, with each of its
// marks chosen: nothing that is written there may lie over something else that is, over the story's sign, or
// below the buttons.
namespace Autoplay {

class MapReader {
public:
    // True once it is closed again.
    bool IsDone(const std::function<void(const std::string& fault)>& blame);

private:
    bool isOpen = false, isRead = false;
};

}  // namespace Autoplay
