#pragma once

#include "engine/ui/Canvas.h"
#include "game/flow/BattleTypes.h"
#include "game/player/PlayerDamage.h"

// While a blow is drawn back where the player doesn't look, and for a while after it has hit him, the
// picture's edge glows on the side to which he has to turn.
class StrikeSigns : public Component {
    LAMPLIT_OBJECT(StrikeSigns, (Component), strikeLeft, strikeRight)

public:
    static constexpr bool bindsByName = true;
    Ref<CanvasGroup> strikeLeft, strikeRight;

    void OnStart() override;
    void OnFrame() override;

private:
    void OnPlayerHurt(int type, const PlayerDamage& blow);

    Ref<IMonster> striker;  // the last who hit him
    double struckAt = -100;
};
