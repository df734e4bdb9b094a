#pragma once

#include "engine/ui/Canvas.h"
#include "framework/core/loading/ObjectPool.h"
#include "game/flow/BattleTypes.h"

// Something that the battle screen shows for a while: it hides itself then, or goes back to its pool. Showing
// it again begins its time anew. Covered by another screen, it ends.
class GameUIEffect : public Component, public IPoolObject {
    LAMPLIT_OBJECT(GameUIEffect, (Component), time, isContinue, fades, restarts)

public:
    float time = 1;           // seconds
    bool isContinue = false;  // its time stands still with the battle
    bool fades = false;       // by its CanvasGroup, in half a second
    bool restarts = false;    // its movements begin anew as well

    void Show();
    void OnFrame() override;
    void OnDisabled() override { tempTime = 0; }

private:
    static constexpr float fadeTime = 0.5f;
    float tempTime = 0;
};
