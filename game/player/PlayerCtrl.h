#pragma once

#include "game/flow/BattleSystem.h"
#include "game/player/Player.h"

// The player's part of a level: the body is made, put at its place and shown, the battle screen opens; at the
// end the result is told.
class PlayerCtrl : public BattleSystem {
    LAMPLIT_OBJECT(PlayerCtrl, (BattleSystem), loadPlayer, bronPlayer, bronAnim, openGameUi, endAction)

public:
    Ref<Player> player;  // once loadPlayer is over
    Pin<RunTimeAction> loadPlayer, bronPlayer, bronAnim, openGameUi, endAction;

    void StartBattle(EnterNodeType enterType) override;
    void OnNodeEnter(NodeBase& node, EnterNodeType enterType) override;
    void OnTaskResult(bool result) override;

private:
    void LoadPlayer();
    void BronPlayer();
    void BronAnim();
    void OpenGameUi();
    void EndAction();
    bool hasWon = false;
};
