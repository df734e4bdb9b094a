#pragma once

#include "engine/object/Object.h"
#include "game/flow/BattleTypes.h"

// What strikes the player.
class IMonster {
public:
    virtual ~IMonster() = default;
    virtual bool isAlive() const = 0;
};

// One blow at the player.
struct PlayerDamage {
    Ref<IMonster> monster;  // absent: something in the level
    float damage = 0;
    int attackType = 0;
    bool excuteAnim = false;  // has a scene of its own when it kills
    bool outAnim = false;     // a grip that the player breaks
    std::string skill;        // that it comes from
};
