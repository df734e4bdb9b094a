#pragma once

#include "game/flow/BattleTypes.h"

// Components of a node's object that want to know how the level is entered: creators of props and monsters.
// They are told before anything of the level begins, inactive ones too.
class IMissionEditor {
public:
    virtual ~IMissionEditor() = default;
    virtual void OnEnterBattle(EnterNodeType type) = 0;
};
