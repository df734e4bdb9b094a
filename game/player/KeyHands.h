#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class GameUI;

// For who plays with keys and mouse, or with a pad: they put fingers on the battle screen's own controls, so
// that the game knows touches only. Scripts bring fingers of their own, unless they ask for these ("do
// UseKeys").
class KeyHands : public Engine::Component {
    LAMPLIT_OBJECT(KeyHands, (Engine::Component), mouseSpeed, padSpeed)

public:
    float mouseSpeed = 0.45f;  // a mouse counts finer than a finger moves
    float padSpeed = 1300;     // of a look with the stick pushed all the way, as a finger's way each second

    void OnCreated() override;
    void OnApplicationFocus(bool focused) override;
    void OnDestroyed() override;

private:
    struct Finger {
        int number;
        Engine::Vector2 at{};
        Engine::Ref<Engine::SceneObject> on{};  // absent: not down
        // Comes down only where this control can be touched.
        bool Put(const Engine::Component& control, Engine::Vector2 place);
        void Move(Engine::Vector2 place);
        void Lift();
    };

    void Begin();
    void Play();  // in each frame, before its touches are known
    void Walk(GameUI& screen);
    void Look(GameUI& screen);
    void Press(GameUI& screen);
    void LiftAll();

    Finger left{11}, right{12}, attack{13};
    std::vector<Finger> taps;  // one for each button
    bool plays = false, runs = false, asksToRun = false;
    float still = 0;  // seconds since the last look
};
