#pragma once

#include "framework/kit/IAgentCtrl.h"
#include "game/flow/BattleTypes.h"
#include "game/flow/MonsterTypes.h"

class AttackMonster;

// One side of a fighting monster, beside those that every agent has. It is never paused by itself: it
// measures the monster's own time.
class FighterCtrl : public IAgentCtrl {
public:
    explicit FighterCtrl(AttackMonster& monster) : monster(&monster) {}
    const Ref<AttackMonster> monster;

    bool OnUpdate() override { return true; }
    bool isPause() const override { return false; }
    void Pause() override {}
    void Continue() override {}
};
