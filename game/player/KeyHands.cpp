#include "game/player/KeyHands.h"

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Canvases.h"
#include "framework/core/TimeHelper.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleKeys.h"
#include "game/screens/AboveScreens.h"

static const struct {
    const char *control, *key, *label;
} buttons[] = {{"dodgeBtn", "Space", "Space"}, {"crouchBtn", "C", "C"},     {"changeBtn", "Q", "Q"},
               {"pillBtn", "R", "R"},          {"weaponBtn", "Tab", "Tab"}, {"UIInteractionNode", "F", "F"},
               {"exitBtn", "", "Esc"}};  // that one is the device's back key

void KeyHands::OnCreated() {
    State::AddAction("UseKeys", [self = Ref<KeyHands>(this)](auto&) { self->Begin(); });
    if (Stage::hasWindow() && Stage::options().script.empty())
        Begin();
    else
        enabled(false);
}

void KeyHands::Begin() {
    enabled(true);
    AboveScreens::keyOf = [](const std::string& control) {
        for (auto& button : buttons)
            if (button.control == control) return std::string(button.label);
        return std::string();
    };
}

void KeyHands::Finger::Put(const char* control, Vector2 place) {
    auto hits = Canvases::HitTest(place);
    if (hits.empty() || !hits[0]->Path().ends_with(control)) return;
    isDown = true;
    Move(place);
}

void KeyHands::Finger::Move(Vector2 place) {
    Input::SetFinger(number, at = place, true);
}

void KeyHands::Finger::Lift() {
    if (std::exchange(isDown, false)) Input::SetFinger(number, at, false);
}

void KeyHands::OnFrame() {
    auto top = UIController::currentUI();
    bool wanted =
        top && top->m_winName == ScreenName::GameUI && AboveScreens::player() && !TimeHelper::isPause();
    if (wanted != plays) Input::HoldMouse(plays = wanted);
    if (!plays) {
        for (auto* finger : {&left, &right, &attack, &tap}) finger->Lift();
        return;
    }
    Walk();
    Look();
    Press();
}

// The thumb goes round its stick, and up to the lantern above it to run.
void KeyHands::Walk() {
    float unit = float(Screen::height()) / 1080;
    Vector2 middle = Vector2{276, 224} * unit;
    Vector2 way{Input::Axis("Horizontal"), Input::Axis("Vertical")};
    if (way.Length() < 0.1f) return left.Lift();
    if (!left.isDown) return left.Put("leftJoyStick", middle);
    bool runs = Input::isDown("Left Shift") && way.y > 0;
    left.Move(middle + (runs ? Vector2{way.x * 40, 196} : way.Normalized() * 100) * unit);
}

void KeyHands::Look() {
    if (right.isDown)
        right.Move(right.at + Input::mouseMoved());
    else
        right.Put("rightJoyStick", {float(Screen::width()) * 0.7f, float(Screen::height()) * 0.75f});
}

void KeyHands::Press() {
    if (!Input::isDown("Mouse Left"))
        attack.Lift();
    else if (!attack.isDown)
        if (auto button = Canvases::FindVisible("attackBtn"))
            attack.Put("attackBtn", Canvases::CenterOf(*button));

    if (tap.isDown) return tap.Lift();
    for (auto& [control, key, label] : buttons)
        if (*key && Input::wentDown(key))
            if (auto button = Canvases::FindVisible(control)) {
                tap.isDown = true;
                tap.Move(Canvases::CenterOf(*button));
            }
}
