#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// For who plays with keyboard and mouse: they put fingers on the battle screen's own controls, so that the
// game knows touches only. Scripts bring fingers of their own, unless they ask for these ("do UseKeys").
class KeyHands : public Engine::Component {
    LAMPLIT_OBJECT(KeyHands, (Engine::Component))

public:
    void OnCreated() override;
    void OnFrame() override;

private:
    void Begin();
    struct Finger {
        int number;
        Engine::Vector2 at{};
        bool isDown = false;
        // Comes down only on this control, wherever that can be touched now.
        void Put(const char* control, Engine::Vector2 place);
        void Move(Engine::Vector2 place);
        void Lift();
    };
    void Walk();
    void Look();
    void Press();

    Finger left{11}, right{12}, attack{13}, tap{14};
    bool plays = false;
};
