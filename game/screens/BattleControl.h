#pragma once

#include "framework/ui/UILocation.h"
#include "game/flow/BattleTypes.h"
#include "game/screens/PlayerInputCtrl.h"

// A control of the battle screen. Under a thumb it stands as designed, or where the player put it. For keys,
// mouse and pad it has another place or isn't seen, and its "Key" tells what to press.
class BattleControl : public UILocationRead {
    LAMPLIT_OBJECT(BattleControl, (UILocationRead), place, scale, isSeen, key)

public:
    Vector2 place;  // for keys; 0, 0: the same
    float scale = 1;
    bool isSeen = true;
    std::string key;  // the control whose key it names; empty: its own

    void NameKeyOf(const std::string& control);
    void OnCreated() override;
    void OnEnabled() override { Arrange(); }
    void OnFrame() override;

private:
    void Arrange();
    void ShowKey();
    Vector2 designed;
    PlayerInputCtrl::Hands shownFor = PlayerInputCtrl::Hands::Touch;
};
