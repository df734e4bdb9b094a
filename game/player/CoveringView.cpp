/*
 * Closes the player's camera while a covering screen is open; a pausing one also halts the battle,
 * under its own window name.
 */
#include "game/player/CoveringView.h"

#include "game/flow/BattleController.h"
#include "game/player/Player.h"

void CoveringView::OnOpenStart() {
    if (Player::player) Player::player->ClosePlayerCamera();
}

void CoveringView::OnCloseStart() {
    if (Player::player) Player::player->OpenPlayerCamera();
}

void PausingView::OnOpenStart() {
    BattleController::Pause(winName);
    CoveringView::OnOpenStart();
}

void PausingView::OnCloseStart() {
    BattleController::Continue(winName);
    CoveringView::OnCloseStart();
}
