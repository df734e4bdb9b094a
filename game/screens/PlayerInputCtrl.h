#pragma once

#include <optional>

#include "engine/input/Input.h"
#include "engine/object/Component.h"
#include "game/screens/MenuPointer.h"

class BattleScreen;
class GameUI;

// For who plays with keys and mouse, or with a pad: they put fingers on the battle screen's own controls, so
// that the game knows touches only. Where something lies over the world, a MenuPointer does what a mouse
// would. Scripts bring fingers of their own, unless they ask for these ("do UseKeys").
class PlayerInputCtrl : public Engine::Component {
    LAMPLIT_OBJECT(PlayerInputCtrl, (Engine::Component), mouseSpeed, padSpeed, pointerSpeed)

public:
    float mouseSpeed = 0.45f;    // a mouse counts finer than a finger moves
    float padSpeed = 1300;       // of a look with the stick pushed all the way, as a finger's way each second
    float pointerSpeed = 0.85f;  // of the mouse that a pad moves, in heights of the screen each second

    // What the player has in hand: whatever moved last.
    enum class Hands { Touch, Keys, Pad };
    static inline Hands hands = Hands::Touch;
    static bool byTouch() { return hands == Hands::Touch; }
    // What is to be pressed for a control of the battle screen, by the control's name: "dodgeBtn", "Space".
    // Empty for what has no key, and where one plays by touch.
    static std::string KeyOf(const std::string& control);
    static std::string KeyOf(const std::string& control, Hands hands);
    static std::string SourceOf(const std::string& control, Hands hands);  // as Input knows it: "Pad X"

    void InitInput();
    static BattleScreen* Active();  // the battle screen, while it is on top
    static GameUI* GameUIActive();  // the same, where one fights

    void OnCreated() override;
    void OnFrame() override;
    void OnApplicationFocus(bool focused) override;

private:
    struct Finger {
        int number;
        Engine::Vector2 at{};
        Engine::Ref<Engine::SceneObject> on{};  // absent: not down
        // Comes down only where this control can be touched.
        void Put(const Engine::Component& control, Engine::Vector2 place);
        void Move(Engine::Vector2 place);
        void Lift();
    };

    Hands WhatMoves() const;
    void MoveInput(Engine::Vector2 way);
    void RotateInput(Engine::Vector2 way);
    void PullMiddle(Engine::Vector2 way);
    void StandToRun();
    bool LeadsToMap() const;
    void Attack();
    void Tap(const std::string& control);
    void KeepPointer(int frames);
    void Leave(const std::string& control, const std::string& screen);
    void GoOn();
    void OnBackBtn();
    void MovePointer(Engine::Vector2 way);
    void PressPointer(bool down);
    void LiftAll();

    static constexpr int first = Engine::Touch::firstForKeys;
    Finger left{first}, right{first + 1}, attack{first + 2};
    std::vector<Finger> taps;  // of this frame
    int tapped = 0;
    MenuPointer pointer;
    std::optional<Engine::Vector2> pointed;  // where the pointer was, which goes along with fingers
    int pointedFor = 0;                      // frames
    std::string next;                        // control to be tapped when the battle screen is back
    bool isWired = false;
    bool plays = false;  // nothing lies over the world, and the mouse looks around
    bool attacks = false;
    bool walked = false;  // as something came over the world: until it rests the stick moves no pointer
    bool holdsRun = false, keepsRunning = false, asksToRun = false;
    float still = 0;  // seconds since the last look
};
