#pragma once

#include <map>

#include "engine/ui/Selectable.h"

// Menus without a mouse: a pad's stick moves the pointer, its cross and the arrow keys go from one control to
// the next. What they have chosen is framed, and the pointer stays on it while it moves; a screen that opens
// then begins with its next step.
class MenuPointer {
public:
    static std::vector<Engine::Ref<Engine::Selectable>> Pressable();  // what a finger could press now

    void Glide(Engine::Vector2 way);  // in pixels
    void Step(Engine::Vector2 way);   // each frame while it is held
    void LetGo() { untilNext = 0; }
    void Press(bool down);
    void OnFrame(bool isMenu);

private:
    void Choose(const Engine::Ref<Engine::Selectable>& control);
    void Follow();
    void Frame() const;
    Engine::Ref<Engine::Selectable> chosen;
    Engine::Vector2 at;                                           // where it put the pointer
    std::string screen;                                           // on top, when it was last looked at
    std::map<std::string, Engine::Ref<Engine::Selectable>> last;  // chosen on each screen
    bool guides = false;                                          // the mouse hasn't been moved since
    bool glides = false;                                          // a stick has put it where it is
    float untilNext = 0, hidden = 0;
};

// Keys begin here. On the refusal of whatever asks before it takes something away, so that a second press in
// a hurry does no harm; on the first of many lines; and where the vermilion button would spend something, on
// the list, which begins with its chosen line, or on a button that spends nothing.
class KeysBegin : public Engine::Component {
    LAMPLIT_OBJECT(KeysBegin, (Component))
};
