#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/loop/State.h"
#include "engine/object/SceneObject.h"

// Opens screens as an author may leave them. "without_parts BagUI MapUI" shows them again and again, each
// time without another one of the parts that the code knows by name; without a name, all screens. Whatever is
// missing, the game goes on.
namespace Autoplay {

using namespace Engine;

class MissingParts {
public:
    MissingParts();
    ~MissingParts();
    static void AddStep();

private:
    struct Part {
        std::string screen, owner, name;  // the class that knows it
    };
    void List(const std::string& screen);
    void TakeOut(SceneObject& made) const;
    void Show() const;
    bool Step();

    std::deque<Part> parts;  // the first one is missing now
    int frames = 0;
    std::function<void(SceneObject&)> complete;  // as it was
};

}  // namespace Autoplay
