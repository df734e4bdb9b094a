#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/flow/BattleTypes.h"

// Life, stamina and energy of the player.
class GameUIPlayerState : public Component {
    LAMPLIT_OBJECT(GameUIPlayerState, (Component), hpBar, hpLost, strengthBar, flames)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> hpBar, hpLost;  // what was lost a moment ago stays lit
    Ref<Image> strengthBar;
    std::vector<Ref<SceneObject>> flames;  // one for each 10 of energy; below it what burns

    void Refesh();
    void OnCreated() override;
    void OnFrame() override;

private:
    float lost = 1, rest = 0;
};
