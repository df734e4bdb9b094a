#pragma once

#include "game/flow/BattleSystem.h"

// Of a level that isn't kept: what one finds or loses there is gone with it. The bag and the save of the
// other levels are afterwards as they were.
class Borrowed : public BattleSystem {
    LAMPLIT_OBJECT(Borrowed, (BattleSystem))

public:
    void BattlePrepare(EnterNodeType) override;
    void ExitBattle(OutGameStation) override;

private:
    std::vector<std::string> bag;
};
