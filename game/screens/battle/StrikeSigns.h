#pragma once

#include "engine/ui/Canvas.h"
#include "game/flow/BattleTypes.h"

// While a blow is drawn back where the player doesn't look, the picture's edge glows on the side to which he
// has to turn.
class StrikeSigns : public Component {
    LAMPLIT_OBJECT(StrikeSigns, (Component), strikeLeft, strikeRight)

public:
    static constexpr bool bindsByName = true;
    Ref<CanvasGroup> strikeLeft, strikeRight;

    void OnFrame() override;
};
