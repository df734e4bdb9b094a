#include "engine/input/Input.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "engine/input/Devices.h"
#include "engine/input/Pads.h"
#include "engine/object/Log.h"

namespace Engine {

namespace {

struct Finger {
    int id;
    bool isReal;  // of the device, not put in by a script or a control
    Vector2 position, last;
    bool down = true, known = false;  // known: a frame has told of its beginning
};

std::vector<Finger> fingers;
std::vector<Touch> shown;
std::set<std::string> down[2];                  // keys now: put in, real
std::set<std::string> pressed, released;        // since the last frame
std::set<std::string> wasPressed, wasReleased;  // in this frame
std::map<std::string, float> axes;
std::string typing, typed;
Vector2 pointing, wheel, turned, moving, moved;
bool quit = false, isWriting = false;

}  // namespace

const std::vector<Touch>& Input::touches() {
    return shown;
}
Vector2 Input::pointer() {
    return pointing;
}
bool Input::isDown(const std::string& key) {
    return down[0].count(key) || down[1].count(key);
}
bool Input::wentDown(const std::string& key) {
    return wasPressed.count(key);
}
bool Input::wentUp(const std::string& key) {
    return wasReleased.count(key);
}
bool Input::backPressed() {
    return wentDown("Escape") || wentDown("AC Back");
}
bool Input::quitRequested() {
    return quit;
}
std::string Input::typedText() {
    return typed;
}
Vector2 Input::wheelTurned() {
    return turned;
}
Vector2 Input::mouseMoved() {
    return moved;
}

float Input::Axis(const std::string& name) {
    auto keys = [](const char* low, const char* low2, const char* high, const char* high2) {
        return float(isDown(high) || isDown(high2)) - float(isDown(low) || isDown(low2));
    };
    if (auto found = axes.find(name); found != axes.end() && found->second != 0) return found->second;
    if (name == "Horizontal") return keys("A", "Left", "D", "Right");
    if (name == "Vertical") return keys("S", "Down", "W", "Up");
    return Pads::Axis(name);
}

// A finger that is down belongs to whoever put it down: a hand on the mouse doesn't drag a script's finger
// along.
void Devices::Finger(int id, Vector2 position, bool isDown, bool isReal) {
    auto found =
        std::find_if(fingers.begin(), fingers.end(), [&](auto& one) { return one.id == id && one.down; });
    if (found == fingers.end()) {
        if (isDown) fingers.push_back({id, isReal, position, position});
    } else if (found->isReal == isReal) {
        found->position = position;
        found->down = isDown;
    }
}

void Devices::Key(const std::string& key, bool isDown, bool isReal) {
    // What is written into a line is no command.
    if (isReal && isDown && isWriting && (key.size() == 1 || key == "Space")) return;
    bool before = Input::isDown(key);
    if (isDown)
        down[isReal].insert(key);
    else if (!down[isReal].erase(key))
        return;
    if (isDown && (isReal || !before))
        pressed.insert(key);  // a real one also when it repeats
    else if (before && !Input::isDown(key))
        released.insert(key);
}

void Devices::LiftAll() {
    for (auto& finger : fingers)
        if (finger.isReal) finger.down = false;
    for (auto& key : std::set(down[true])) Key(key, false);
}

void Devices::Point(Vector2 position) {
    pointing = position;
}
void Devices::Move(Vector2 way) {
    moving += way;
}
void Devices::Turn(Vector2 way) {
    wheel += way;
}
void Devices::Quit() {
    quit = true;
}

void Input::SetFinger(int finger, Vector2 position, bool isDown) {
    Devices::Finger(finger, position, isDown, false);
}
void Input::SetKey(const std::string& key, bool isDown) {
    Devices::Key(key, isDown, false);
}
void Input::SetAxis(const std::string& name, float value) {
    axes[name] = std::clamp(value, -1.0f, 1.0f);
}
std::string Input::PrintedOn(const std::string& key) {
    return Devices::PrintedOn(key);
}
void Input::HoldMouse(bool held) {
    Devices::HoldMouse(held);
}
void Input::Point(Vector2 to) {
    Devices::Warp(to);
}
void Input::Listen(bool writing) {
    isWriting = writing;
    Devices::Listen(writing);
}

void Input::Type(const std::string& text) {
    typing += text;
}

void Input::Update() {
    Devices::Poll();
    wasPressed = std::exchange(pressed, {});
    wasReleased = std::exchange(released, {});
    typed = std::exchange(typing, {});
    turned = std::exchange(wheel, {});
    moved = std::exchange(moving, {});
    if (hands) Guarded("hands", hands);

    shown.clear();
    for (auto& finger : fingers) {
        // One that came and went between two frames is told of twice all the same: a quick tap is a tap.
        bool ends = !finger.down && finger.known;
        Touch touch{finger.id, Touch::Phase::Still, finger.position, finger.position - finger.last};
        if (!finger.known)
            touch.phase = Touch::Phase::Began;
        else if (ends)
            touch.phase = Touch::Phase::Ended;
        else if (touch.delta.SquaredLength() > 0)
            touch.phase = Touch::Phase::Moved;
        // While a number is still in use by a finger that ends, the next one of it waits.
        bool waits = std::any_of(shown.begin(), shown.end(),
                                 [&](auto& other) { return other.finger == touch.finger; });
        if (waits) continue;
        shown.push_back(touch);
        finger.last = finger.position;
        finger.known = true;
        if (ends) finger.id = -1;
    }
    std::erase_if(fingers, [](auto& finger) { return finger.id < 0; });
    if (!shown.empty()) pointing = shown[0].position;
}

void Input::Clear() {
    fingers.clear();
    shown.clear();
    axes.clear();
    for (auto* set : {&down[0], &down[1], &pressed, &released, &wasPressed, &wasReleased}) set->clear();
    typing = typed = {};
    wheel = turned = moving = moved = {};
    quit = isWriting = false;
    hands = nullptr;
    Devices::Clear();
}

}  // namespace Engine
