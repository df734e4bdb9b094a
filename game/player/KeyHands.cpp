#include "game/player/KeyHands.h"

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/platform/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleKeys.h"
#include "game/screens/AboveScreens.h"
#include "game/screens/GameUI.h"

// What a key or a pad's button taps on the battle screen, and how the screen names the key.
static const struct {
    const char* control;
    Ref<UIBtnBase> GameUI::*button;
    const char *key, *pad;
} buttons[] = {{"dodgeBtn", &GameUI::dodgeBtn, "Space", "Pad X"},
               {"crouchBtn", &GameUI::crouchBtn, "C", "Pad RSD"},
               {"changeBtn", &GameUI::changeBtn, "Q", "Pad LB"},
               {"pillBtn", &GameUI::pillBtn, "R", "Pad LT"},
               {"weaponBtn", &GameUI::weaponBtn, "Tab", "Pad View"}};

static std::string KeyOf(const std::string& control) {
    for (auto& button : buttons)
        if (button.control == control) return button.key;
    return control == "UIInteractionNode" ? "F" : control == "exitBtn" ? "Esc" : "";
}

void KeyHands::OnCreated() {
    for (int number = 14; taps.size() < std::size(buttons); number++) taps.push_back({number});
    State::AddAction("UseKeys", [self = Ref<KeyHands>(this)](auto&) { self->Begin(); });
    if (Stage::hasWindow() && Stage::options().script.empty()) Begin();
}

void KeyHands::Begin() {
    AboveScreens::keyOf = KeyOf;
    Input::hands = [self = Ref<KeyHands>(this)] { self->Play(); };
}

void KeyHands::OnDestroyed() {
    Input::hands = nullptr;
    LiftAll();
}

// The controls forget their fingers, too.
void KeyHands::OnApplicationFocus(bool focused) {
    if (!focused) LiftAll();
}

bool KeyHands::Finger::Put(const Component& control, Vector2 place) {
    auto hits = Canvases::HitTest(place);
    SceneObject* hit = hits.empty() ? nullptr : hits[0].Get();
    while (hit && hit != &control.sceneObject()) hit = hit->parent();
    if (!hit) return false;
    on = Ref<SceneObject>(hit);
    Move(place);
    return true;
}

void KeyHands::Finger::Move(Vector2 place) {
    Input::SetFinger(number, at = place, true);
}

void KeyHands::Finger::Lift() {
    if (std::exchange(on, nullptr)) Input::SetFinger(number, at, false);
}

void KeyHands::LiftAll() {
    for (auto* finger : {&left, &right, &attack}) finger->Lift();
    for (auto& finger : taps) finger.Lift();
}

// The mouse is free wherever there is something to point at.
void KeyHands::Play() {
    auto top = UIController::currentUI();
    auto* screen = top ? dynamic_cast<GameUI*>(top->viewBase().Get()) : nullptr;
    bool chooses = screen && screen->weaponGiftSlot->activeSelf();
    if (chooses && (Input::wentDown("Tab") || Input::wentDown("Pad View")))
        return screen->CloseWeaponSelect();
    bool wanted = screen && !chooses && AboveScreens::player() && !CommonPopup::isPopup;
    if (wanted != plays) {
        Input::HoldMouse(plays = wanted);
        return LiftAll();
    }
    if (!plays) return;
    for (auto* finger : {&left, &right, &attack})  // a control that was away forgot its finger
        if (finger->on && !finger->on->activeInHierarchy()) finger->Lift();
    Walk(*screen);
    Look(*screen);
    Press(*screen);
}

// The thumb goes round its stick, and up to the lantern above it to run.
void KeyHands::Walk(GameUI& screen) {
    Vector2 way{Input::Axis("Horizontal"), Input::Axis("Vertical")};
    for (auto [h, v] : {std::pair{"LSH", "LSV"}, {"DPadH", "DPadV"}})
        if (way.SquaredLength() == 0) way = {Input::Axis(h), Input::Axis(v)};
    if (way.SquaredLength() == 0) return runs = false, left.Lift();
    auto& stick = *screen.leftJoyStick;
    auto& half = static_cast<RectTransform&>(stick.transform());
    auto place = [&](Vector2 fromMiddle) {
        Vector3 corner{half.rect().x, half.rect().y, 0};
        Vector3 at = half.TransformPoint(corner + stick.defaultJoyStickAnchoredPos +
                                         Vector3{fromMiddle.x, fromMiddle.y, 0});
        return Vector2{at.x, at.y};
    };
    if (!left.on && !left.Put(stick, place({}))) return;

    if (Input::wentDown("Pad LSD")) runs = true;
    auto now = AboveScreens::player()->condition();
    bool fast =
        (runs || Input::isDown("Left Shift") || Input::isDown("Right Shift")) && way.y > 0 && !now.notRun;
    Vector2 thumb = way.Normalized() * stick.maxRadius;
    if (fast && now.isRun)
        thumb = {way.x * 110, 130};             // the lantern is wide now
    else if (fast && (asksToRun = !asksToRun))  // again and again: who turns round can't run yet
        thumb = {way.x * 40, 190};
    left.Move(place(thumb));
}

void KeyHands::Look(GameUI& screen) {
    auto push = [](const char* axis) {  // slow near the middle
        float value = Input::Axis(axis);
        return value * std::abs(value);
    };
    float seconds = Time::unscaledDeltaTime();
    Vector2 way = Input::mouseMoved() * mouseSpeed + Vector2{push("RSH"), push("RSV")} * padSpeed * seconds;
    if (way.SquaredLength() == 0) {
        if ((still += seconds) > 0.3f) right.Lift();
        return;
    }
    still = 0;
    Vector2 size{float(Screen::width()), float(Screen::height())};
    for (Vector2 free : {Vector2{0.7f, 0.75f}, {0.6f, 0.6f}, {0.9f, 0.7f}, {0.55f, 0.3f}})
        if (!right.on) right.Put(*screen.rightJoyStick, free * size);
    if (right.on) right.Move(right.at + way);
}

void KeyHands::Press(GameUI& screen) {
    bool strikes = false;
    for (const char* key : {"Mouse Left", "Pad A", "Pad RB", "Pad RT"}) strikes |= Input::isDown(key);
    if (!strikes)
        attack.Lift();
    else if (!attack.on)
        attack.Put(*screen.attackBtn, Canvases::CenterOf(screen.attackBtn->sceneObject()));

    for (size_t i = 0; i < taps.size(); i++) {
        auto& button = *(screen.*buttons[i].button);
        taps[i].Lift();
        if (Input::wentDown(buttons[i].key) || Input::wentDown(buttons[i].pad))
            taps[i].Put(button, Canvases::CenterOf(button.sceneObject()));
    }
    if (Input::wentDown("F") || Input::wentDown("Pad Y")) screen.InterfaceBtn();
}
