#pragma once

#include "game/flow/BattleSystem.h"
#include "game/player/Player.h"

// The player's part of a level of the Black mode: the body is made and placed, wakes in the scene that stands
// there for it, and the plain screen opens. Nothing of it is kept.
class BlackPlayerCtrl : public BattleSystem {
    LAMPLIT_OBJECT(BlackPlayerCtrl, (BattleSystem), loadPlayer, bronPlayer, bronAnim, openGameUi)

public:
    Ref<Player> player;  // once loadPlayer is over
    Pin<RunTimeAction> loadPlayer, bronPlayer, bronAnim, openGameUi;

    void StartBattle(EnterNodeType enterType) override;
    void OnNodeEnter(NodeBase& node, EnterNodeType enterType) override;
    void ExitBattle(OutGameStation station) override;

private:
    void LoadPlayer();
    void BronPlayer();
    void BronAnim();
    void OpenGameUi();

    EnterNodeType enterType{};
};
