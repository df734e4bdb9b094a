#include "game/screens/PlayerInputCtrl.h"

#include <array>
#include <map>

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/platform/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selectable.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/player/IBattlePlayer.h"
#include "game/player/Player.h"
#include "game/player/input/InputSystem.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/GameUI.h"

using enum InputKeys;

// What taps a control of the battle screen. A second press closes the screen that the first one opened.
static const struct {
    InputKeys input;
    std::string control, screen;
} buttons[] = {{DodgeBtn, "dodgeBtn", ""},
               {CrouchBtn, "crouchBtn", ""},
               {JoystickLB, "changeBtn", ""},
               {PillBtn, "pillBtn", ""},
               {ViewBtn, "weaponBtn", ""},
               {BagBtn, "bagBtn", "BagUI"},
               {MapBtn, "mapBtn", "MapUI"},
               {ArtifactBtn, "faqiBtn", "FaqiUI"},
               {MenuBtn, "setBtn", "BattleSettingUI"},
               {StoreBtn, "storeBtn", "StoreUI"},
               {TaskBtn, "taskBtn", "AchievementUI"},
               {AtlasBtn, "lanternBtn", "MonsterAtlasUI"}};

// With a pad these have no button of their own, but one while the weapons are chosen.
static const struct {
    InputKeys input;
    std::string control;
} whileChoosing[] = {{JoystickLB, "mapBtn"},
                     {PillBtn, "faqiBtn"},
                     {JoystickX, "storeBtn"},
                     {JoystickY, "taskBtn"},
                     {JoystickRB, "lanternBtn"}};

// What works the other controls.
static const std::map<std::string, InputKeys> inputs = {{"attackBtn", AttackBtn},
                                                        {"UIInteractionNode", JoystickY}};

// What isn't called as it is printed there, with keys and with a pad. Numbers are keys of texts.
static const std::map<std::string, std::array<std::string, 2>> names = {
    {"rightJoyStick", {"3703", "3704"}}, {"leftJoyStick", {"", "3705"}},
    {"runRoot", {"Shift", "L3"}},        {"bagBtn", {"", "B"}},
    {"menus", {"4413", "4414"}},         {"fullScreen", {"F11", ""}},
    {"skipBtn", {"Esc", "B"}},           {"mapBtn", {"", "View LB"}},
    {"faqiBtn", {"", "View LT"}},        {"storeBtn", {"", "View X"}},
    {"taskBtn", {"", "View Y"}},         {"lanternBtn", {"", "View RB"}},
    {"Mouse Left", {"3702", ""}},        {"Pad RSD", {"", "R3"}}};

std::string PlayerInputCtrl::SourceOf(const std::string& control, Hands hands) {
    auto button = std::find_if(std::begin(buttons), std::end(buttons),
                               [&](auto& one) { return one.control == control; });
    if (button != std::end(buttons)) return InputSystem::SourceOf(button->input, hands == Hands::Pad);
    auto other = inputs.find(control);
    return other == inputs.end() ? "" : InputSystem::SourceOf(other->second, hands == Hands::Pad);
}

static std::string WalkKeys() {
    std::string keys;
    for (auto* key : {"W", "A", "S", "D"}) keys += (keys.empty() ? "" : " ") + Input::PrintedOn(key);
    return keys;
}

std::string PlayerInputCtrl::KeyOf(const std::string& control) {
    return KeyOf(control, hands);
}

std::string PlayerInputCtrl::KeyOf(const std::string& control, Hands hands) {
    if (hands == Hands::Touch) return "";
    if (hands == Hands::Keys && control == "leftJoyStick") return WalkKeys();
    std::string source = SourceOf(control, hands);
    auto named = names.find(source.empty() ? control : source);
    if (named == names.end()) return source.starts_with("Pad ") ? source.substr(4) : Input::PrintedOn(source);
    auto& name = named->second[hands == Hands::Pad];
    return std::isdigit(name[0]) ? Language::GetContent(name) : name;
}

PlayerInputCtrl::Hands PlayerInputCtrl::WhatMoves() const {
    using enum Hands;
    auto isPushed = [](auto... axes) { return ((Input::Axis(axes) != 0) || ...); };
    if (InputSystem::isUsed(true) || isPushed("LSH", "LSV", "RSH", "RSV", "DPadH", "DPadV")) return Pad;
    if (InputSystem::isUsed(false) || isPushed("Horizontal", "Vertical") ||
        (plays && Input::mouseMoved().SquaredLength() > 0))  // elsewhere a pad moves it, too
        return Keys;
    auto isThumb = [](auto& touch) { return touch.finger != 0 && !touch.isForKey(); };  // 0 is the mouse
    return std::any_of(Input::touches().begin(), Input::touches().end(), isThumb) ? Touch : hands;
}

void PlayerInputCtrl::OnCreated() {
    hands = Hands::Touch;
    State::AddAction("UseKeys", [self = Ref<PlayerInputCtrl>(this)](auto&) { self->InitInput(); });
    if (Stage::hasWindow() && Stage::options().script.empty()) InitInput();
}

void PlayerInputCtrl::InitInput() {
    hands = Hands::Keys;
    if (std::exchange(isWired, true)) return;
    InputSystem::RegisterGetInput(LeftJoyStick, {this, &PlayerInputCtrl::MoveInput});
    InputSystem::RegisterGetInput(RightJotStick, {this, &PlayerInputCtrl::RotateInput});
    InputSystem::RegisterKeyDown(LeftJoyStick, [this] { keepsRunning = true, StandToRun(); });
    InputSystem::RegisterKeyDown(RunBtn, [this] { holdsRun = true, StandToRun(); });
    InputSystem::RegisterKeyUp(RunBtn, [this] { holdsRun = false; });
    InputSystem::RegisterKeyDown(AttackBtn, [this] {
        Attack();
        attacks = plays || attack.on;  // what chooses a weapon or a remedy is no blow
        if (auto* screen = Active(); screen && plays && !attack.on) screen->TellWhyNot("attackBtn");
    });
    InputSystem::RegisterKeyUp(AttackBtn, [this] { attacks = false, attack.Lift(); });
    for (auto& one : buttons)
        InputSystem::RegisterKeyDown(one.input, [this, &one] {
            if (auto* screen = GameUIActive(); screen && plays) screen->Know(one.control);
            if (one.input == ViewBtn && LeadsToMap())
                GameUIActive()->WeaponBtnDown();
            else if (Active())
                Tap(one.control);
            else if (!one.screen.empty() && !CommonPopup::isPopup)
                Leave(one.control, one.screen);
        });
    InputSystem::RegisterKeyDown(JoystickY, [this] {
        if (auto* screen = Active(); screen && plays) screen->InterfaceBtn();
    });
    for (auto& one : whileChoosing)
        InputSystem::RegisterKeyDown(one.input, [this, &one] {
            auto* screen = GameUIActive();
            if (screen && hands == Hands::Pad && screen->weaponGiftSlot->sceneObject().activeSelf())
                Tap(one.control);
        });
    InputSystem::RegisterKeyDown(JoystickA, [this] { PressPointer(true); });
    InputSystem::RegisterKeyUp(JoystickA, [this] { PressPointer(false); });
    InputSystem::RegisterKeyDown(JoystickB, {this, &PlayerInputCtrl::OnBackBtn});
}

BattleScreen* PlayerInputCtrl::Active() {
    auto top = UIController::currentUI();
    return top && IBattlePlayer::current ? dynamic_cast<BattleScreen*>(top->viewBase().Get()) : nullptr;
}
GameUI* PlayerInputCtrl::GameUIActive() {
    return dynamic_cast<GameUI*>(Active());
}

// Where a finger can look around, in parts of the screen: something small may lie on one of these places.
static constexpr Vector2 lookPlaces[] = {{0.7f, 0.75f}, {0.6f, 0.6f}, {0.9f, 0.7f}, {0.55f, 0.3f}};

static Vector2 Pixels(Vector2 part) {
    return part * Vector2{float(Screen::width()), float(Screen::height())};
}

static SceneObject* Touched(Vector2 place) {
    auto hits = Canvases::HitTest(place);
    return hits.empty() ? nullptr : hits[0].Get();
}

static bool CanBeReached(const Component& control, Vector2 place) {
    auto screen = control.sceneObject().GetComponentInParent<BattleScreen>();
    for (auto& hit : Canvases::HitTest(place)) {
        if (hit->IsPartOf(control.sceneObject())) return true;
        if (!screen || !screen->IsWayOpen(*hit)) return false;
    }
    return false;
}

// A question, a choice or a lesson lies over the world.
static bool IsCovered(const BattleScreen& screen) {
    if (!screen.uiCanvas->blocksTouches) return false;  // for a moment
    return std::all_of(std::begin(lookPlaces), std::end(lookPlaces), [&](Vector2 place) {
        for (auto& hit : Canvases::HitTest(Pixels(place))) {
            if (!screen.IsWayOpen(*hit)) return true;
            if (hit->IsPartOf(screen.rightJoyStick->sceneObject())) return false;
        }
        return false;
    });
}

void PlayerInputCtrl::Finger::Put(const Component& control, Vector2 place) {
    if (!CanBeReached(control, place)) return;
    on = Ref<SceneObject>(control.sceneObject());
    Pointers::Aim(number, *on);
    Move(place);
}

void PlayerInputCtrl::Finger::Move(Vector2 place) {
    Input::SetFinger(number, at = place, true);
}

void PlayerInputCtrl::Finger::Lift() {
    if (std::exchange(on, nullptr)) Input::SetFinger(number, at, false);
}

void PlayerInputCtrl::LiftAll() {
    for (auto* finger : {&left, &right, &attack}) finger->Lift();
}

// The controls forget their fingers, too.
void PlayerInputCtrl::OnApplicationFocus(bool focused) {
    if (!focused) LiftAll();
}

void PlayerInputCtrl::OnFrame() {
    if (isWired) hands = WhatMoves();
    for (auto& finger : taps) finger.Lift();
    taps.clear();
    auto* screen = Active();
    if (bool now = screen && !IsCovered(*screen); now != plays) {
        plays = now;
        walked = bool(left.on);
        left.Lift(), right.Lift();
        if (!now) attack.Lift();  // a blow that a lesson asked for goes on: it is not another one
    }
    GoOn();
    if (plays && hands == Hands::Pad && Input::wentDown("Pad Gone")) Tap("setBtn");  // the battle waits
    if (pointed) Input::Point(*pointed);
    if (--pointedFor <= 0) pointed.reset();
    pointer.OnFrame(!plays);
    Input::HoldMouse(plays && !byTouch());         // it is free wherever there is something to point at
    for (auto* finger : {&left, &right, &attack})  // a control that was away forgot its finger
        if (finger->on && !finger->on->activeInHierarchy()) finger->Lift();
    if (attacks && !attack.on) Attack();
}

// Nobody runs crouched.
void PlayerInputCtrl::StandToRun() {
    auto* active = plays ? Active() : nullptr;
    if (!active) return;
    auto* screen = GameUIActive();
    if (!screen) return active->TellWhyNot("runRoot");
    screen->Know("runRoot");
    if (IBattlePlayer::current->condition().isSquat) Tap("crouchBtn");
}

// The thumb goes round its stick, and up to the lantern above it to run.
void PlayerInputCtrl::MoveInput(Vector2 way) {
    auto* screen = Active();
    if (way.SquaredLength() == 0) walked = false;
    if (!plays && !byTouch() && !walked) MovePointer(way);
    if (way.y <= 0) keepsRunning = false;
    if (!screen || way.SquaredLength() == 0) return left.Lift();
    auto& stick = *screen->leftJoyStick;
    auto& half = RectTransform::Get(stick.transform());
    auto place = [&](Vector2 fromMiddle) {
        Vector3 corner{half.rect().x, half.rect().y, 0};
        Vector3 at = half.TransformPoint(corner + stick.defaultJoyStickAnchoredPos +
                                         Vector3{fromMiddle.x, fromMiddle.y, 0});
        return Vector2{at.x, at.y};
    };
    if (!left.on) left.Put(stick, place({}));
    if (!left.on) return;

    auto now = IBattlePlayer::current->condition();
    bool fast = (holdsRun || keepsRunning) && way.y > 0 && !now.notRun;
    Vector2 thumb = way.Normalized() * stick.maxRadius;
    if (fast && now.isRun)
        thumb = {way.x * 110, 130};             // the lantern is wide now
    else if (fast && (asksToRun = !asksToRun))  // again and again: who turns round can't run yet
        thumb = {way.x * 40, 190};
    left.Move(place(thumb));
}

void PlayerInputCtrl::RotateInput(Vector2 way) {
    if (!plays) return PullMiddle(way);
    auto* screen = Active();
    if (!screen || !Player::player) return;
    float seconds = Time::unscaledDeltaTime();
    auto& curve = Player::player->argConfig->rotateCurve;
    way.x *= curve.Evaluate(std::abs(way.x));
    way.y *= curve.Evaluate(std::abs(way.y)) / 2;  // up and down one looks less far
    way = way * padSpeed * seconds + Input::mouseMoved() * mouseSpeed;
    if (way.SquaredLength() == 0) {
        if ((still += seconds) > 0.3f) right.Lift();
        return;
    }
    still = 0;
    for (Vector2 place : lookPlaces)
        if (!right.on) right.Put(*screen->rightJoyStick, Pixels(place));
    if (right.on) right.Move(right.at + way);
}

// Where something lies over the world, one looks around by pulling what is in the middle the other way.
void PlayerInputCtrl::PullMiddle(Vector2 way) {
    if (way.SquaredLength() == 0 && !right.on) return;
    KeepPointer(1);
    if (way.SquaredLength() == 0) return right.Lift();
    float height = float(Screen::height());
    way = way * (pointerSpeed * height * Time::unscaledDeltaTime());
    if (!right.on) {
        Vector2 middle = Pixels({0.5f, 0.5f});
        if (!Pointers::CanDrag(middle)) return;
        right.on = Ref<SceneObject>(Touched(middle));
        right.Move(middle);
        way = way.Normalized() * (height / 50);  // so far that it is no tap
    }
    right.Move(right.at - way);
}

// A pad gets to the map by the weapons, also before there is a choice of them.
bool PlayerInputCtrl::LeadsToMap() const {
    auto* screen = GameUIActive();
    return screen && (plays || screen->weaponGiftSlot->sceneObject().activeSelf()) && hands == Hands::Pad &&
           !screen->hasChoice() && screen->topBtnsGroup->mapBtn->sceneObject().activeSelf();
}

void PlayerInputCtrl::Attack() {
    if (auto* screen = GameUIActive())
        attack.Put(*screen->attackBtn, Canvases::CenterOf(screen->attackBtn->sceneObject()));
}

void PlayerInputCtrl::KeepPointer(int frames) {
    if (!pointed) pointed = Input::pointer();
    pointedFor = frames;
}

void PlayerInputCtrl::Tap(const std::string& name) {
    auto& screen = *Active();
    if (!plays) KeepPointer(3);  // until the finger is gone
    bool isUsable = false;
    for (auto& control : screen.sceneObject().GetComponentsInChildren<BattleControl>())
        if (control->sceneObject().name == name) {
            bool isTapped = std::any_of(taps.begin(), taps.end(), [&](auto& finger) {
                return finger.on == Ref<SceneObject>(control->sceneObject());
            });
            if (isTapped) return;  // two keys that mean the same
            taps.push_back({first + 3 + tapped++ % 8});
            taps.back().Put(*control, Canvases::CenterOf(control->sceneObject()));
            auto button = control->sceneObject().GetComponent<Selectable>();
            isUsable = isUsable || !button || button->CanBeUsed();
        }
    if (plays && !isUsable) screen.TellWhyNot(name);
}

// From a screen that has a key: back to the battle, and on to the screen of another key.
void PlayerInputCtrl::Leave(const std::string& control, const std::string& screen) {
    auto top = UIController::currentUI();
    // The store has a longer name in some countries.
    auto isTop = [&](auto& name) { return top && !name.empty() && top->m_winName.starts_with(name); };
    bool hasKey =
        std::any_of(std::begin(buttons), std::end(buttons), [&](auto& one) { return isTop(one.screen); });
    if (!hasKey || !UIController::PhysicalBack()) return;
    if (!isTop(screen)) next = control;
}

void PlayerInputCtrl::GoOn() {
    if (next.empty() || UIController::isBusy()) return;
    if (plays) Tap(next);
    if (plays || !Active()) next = "";  // the other screen is still there: it had something to say first
}

// Opens the bag. Elsewhere it is the way back.
void PlayerInputCtrl::OnBackBtn() {
    if (plays) return Tap("bagBtn");
    for (bool down : {true, false}) Input::SetKey("Escape", down);
}

// The stick glides, the cross and the arrow keys go from one control to the next.
void PlayerInputCtrl::MovePointer(Vector2 way) {
    bool steps = Input::Axis("DPadH") != 0 || Input::Axis("DPadV") != 0;
    for (auto* arrow : {"Left", "Right", "Up", "Down"}) steps = steps || Input::isDown(arrow);
    if (steps) return pointer.Step(way.Normalized());
    pointer.LetGo();
    if (hands == Hands::Pad && way.SquaredLength() > 0)
        pointer.Glide(way * (pointerSpeed * Screen::height() * Time::unscaledDeltaTime()));
    if (Input::isDown("Pad A")) PressPointer(true);
}

void PlayerInputCtrl::PressPointer(bool down) {
    if (!plays || !down) pointer.Press(down);
}
