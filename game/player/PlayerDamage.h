#pragma once

#include "game/flow/IMonster.h"

// One blow at the player.
struct PlayerDamage {
    Ref<IMonster> monster;  // absent: something in the level
    float damage = 0;
    int attackType = 0;
    bool excuteAnim = false;  // has a scene of its own when it kills
    bool outAnim = false;     // a grip that the player breaks
    bool isHeavy = false;     // it was announced by a gong
    std::string skill;        // that it comes from
    std::string cause;        // key of what the page of his death says, when it was no monster
};
