#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/flow/BattleTypes.h"

class Monster;

// Small movements of one that stands around.
class IdleStyle : public Component {
    LAMPLIT_OBJECT(IdleStyle, (Component), interval, range, styleKey, triggerKey, outFree, autoRandomIdle)

public:
    Ref<Monster> monster;  // beside it
    float interval = 5;    // seconds
    Vector2 range{1, 1};   // numbers of the movements: from, to
    std::string styleKey = "IdleStyle", triggerKey = "IdleTrigger", outFree = "OutFree";
    bool autoRandomIdle = true;

    void Style();
    void BreakFree();
    void OnCreated() override;
    void OnFrame() override;

private:
    float currTime = 0;
    bool isStyle = false;
};
