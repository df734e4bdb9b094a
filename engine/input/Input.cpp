#include "engine/input/Input.h"

#include <SDL.h>

#include <map>
#include <set>

#include "engine/object/World.h"
#include "engine/platform/Screen.h"

namespace Engine {

namespace {

struct Finger {
    Vector2 position, last;
    bool down = false, known = false;  // known: a frame has told of its beginning
};

std::map<int, Finger> fingers;
std::vector<Touch> shown;
std::set<std::string> down, pressed, released;     // keys now, and what happened since the last frame
std::set<std::string> wasPressed, wasReleased;     // … and in this frame
std::string typing, typed;
Vector2 mouse, wheel, turned;
bool quit = false;

// SDL counts from the top left.
Vector2 FromTop(float x, float y) { return {x, float(Screen::height()) - y}; }

void Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT: quit = true; break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                Input::SetFinger(0, FromTop(float(event.button.x), float(event.button.y)), event.type == SDL_MOUSEBUTTONDOWN);
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;
            mouse = FromTop(float(event.motion.x), float(event.motion.y));
            if (fingers[0].down) fingers[0].position = mouse;
            break;
        case SDL_MOUSEWHEEL: wheel += {float(event.wheel.x), float(event.wheel.y)}; break;
        case SDL_FINGERDOWN:
        case SDL_FINGERUP:
        case SDL_FINGERMOTION:
            Input::SetFinger(1 + int(event.tfinger.fingerId % 9),
                             FromTop(event.tfinger.x * float(Screen::width()), event.tfinger.y * float(Screen::height())), event.type != SDL_FINGERUP);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            if (!event.key.repeat || event.key.keysym.sym == SDLK_BACKSPACE) Input::SetKey(SDL_GetKeyName(event.key.keysym.sym), event.type == SDL_KEYDOWN);
            break;
        case SDL_TEXTINPUT: typing += event.text.text; break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) Screen::SetSize(event.window.data1, event.window.data2);
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST || event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
                bool focused = event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED;
                World::Notify([focused](Component& component) { component.OnApplicationFocus(focused); });
            }
            break;
        default: break;
    }
}

}  // namespace

const std::vector<Touch>& Input::touches() { return shown; }
Vector2 Input::pointer() { return fingers.count(0) && fingers[0].down ? fingers[0].position : mouse; }
bool Input::isDown(const std::string& key) { return down.count(key); }
bool Input::wentDown(const std::string& key) { return wasPressed.count(key); }
bool Input::wentUp(const std::string& key) { return wasReleased.count(key); }
bool Input::backPressed() { return wentDown("Escape") || wentDown("AC Back"); }
bool Input::quitRequested() { return quit; }
std::string Input::typedText() { return typed; }
Vector2 Input::wheelTurned() { return turned; }

void Input::SetFinger(int finger, Vector2 position, bool isDown) {
    Finger& one = fingers[finger];
    if (isDown && !one.down) one.last = position, one.known = false;
    one.position = position;
    one.down = isDown;
    if (finger == 0) mouse = position;
}

void Input::SetKey(const std::string& key, bool isDown) {
    if (isDown) pressed.insert(key), down.insert(key);
    else if (down.erase(key)) released.insert(key);
}

void Input::Listen(bool writing) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (writing) SDL_StartTextInput();
    else SDL_StopTextInput();
}

void Input::Type(const std::string& text) { typing += text; }

void Input::Update() {
    SDL_Event event;
    if (SDL_WasInit(SDL_INIT_VIDEO))
        while (SDL_PollEvent(&event)) Take(event);
    wasPressed = std::exchange(pressed, {});
    wasReleased = std::exchange(released, {});
    typed = std::exchange(typing, {});
    turned = std::exchange(wheel, {});

    shown.clear();
    for (auto at = fingers.begin(); at != fingers.end();) {
        auto& [id, finger] = *at;
        bool began = !finger.known && finger.down;
        if (finger.down || finger.known) {
            Touch touch{id, Touch::Phase::Still, finger.position, finger.position - finger.last};
            touch.phase = began ? Touch::Phase::Began : !finger.down ? Touch::Phase::Ended : touch.delta.SquaredLength() > 0 ? Touch::Phase::Moved : Touch::Phase::Still;
            shown.push_back(touch);
        }
        finger.last = finger.position;
        finger.known = finger.down;
        at = finger.down ? std::next(at) : fingers.erase(at);
    }
}

void Input::Clear() {
    fingers.clear();
    shown.clear();
    down.clear();
    pressed.clear();
    released.clear();
    quit = false;
}

}  // namespace Engine
