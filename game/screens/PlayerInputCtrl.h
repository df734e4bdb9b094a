#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class BattleScreen;
class GameUI;

namespace Module {
class UIBtnBase;
}

// For who plays with keys and mouse, or with a pad: they put fingers on the battle screen's own controls, so
// that the game knows touches only. Scripts bring fingers of their own, unless they ask for these ("do
// UseKeys").
class PlayerInputCtrl : public Engine::Component {
    LAMPLIT_OBJECT(PlayerInputCtrl, (Engine::Component), mouseSpeed, padSpeed)

public:
    float mouseSpeed = 0.45f;  // a mouse counts finer than a finger moves
    float padSpeed = 1300;     // of a look with the stick pushed all the way, as a finger's way each second

    // The key that stands for a control of the battle screen, by the control's name: "dodgeBtn", "Space".
    // Absent where one plays with thumbs.
    static inline std::function<std::string(const std::string& control)> keyOf;
    static inline bool usesPad = false;  // it was a pad that moved last: then these are its buttons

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

    void MoveInput(Engine::Vector2 way);
    void RotateInput(Engine::Vector2 way);
    void Attack();
    void Tap(const Module::UIBtnBase& button);
    void OnViewBtn();
    void OnMenuBtn();
    void LiftAll();

    Finger left{11}, right{12}, attack{13};
    std::vector<Finger> taps;  // of this frame
    int tapped = 0;
    bool plays = false;  // nothing lies over the world, and the mouse looks around
    bool attacks = false;
    bool holdsRun = false, keepsRunning = false, asksToRun = false;
    float still = 0;  // seconds since the last look
};
