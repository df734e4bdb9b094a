/*
 * Brings the player into a level in steps: load the body, place and show it, let it wake, open the
 * screen. StartBattle and OnNodeEnter only set the steps up, and each step clears its own handle
 * when it runs. The first three report their end to BattleController by name, so each way through
 * them has to reach that report.
 */
#include "game/player/BlackPlayerCtrl.h"

#include "framework/core/events/Announce.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/flow/PlayerCreator.h"
#include "game/player/PlayerCtrl.h"
#include "game/player/scenes/PlayerScene.h"
#include "game/player/scenes/TimelineCtrl.h"

void BlackPlayerCtrl::StartBattle(EnterNodeType) {
    loadPlayer = Step(&BlackPlayerCtrl::LoadPlayer);
    openGameUi = Step(&BlackPlayerCtrl::OpenGameUi);
}

void BlackPlayerCtrl::OnNodeEnter(NodeBase&, EnterNodeType type) {
    // From one stretch to the next the body is neither placed nor woken again.
    if (type == EnterNodeType::NextNode || type == EnterNodeType::SkipNode) return;
    enterType = type;
    bronPlayer = Step(&BlackPlayerCtrl::BronPlayer);
    bronAnim = Step(&BlackPlayerCtrl::BronAnim);
}

void BlackPlayerCtrl::ExitBattle(OutGameStation) {
    Async::StopAsync(this);
}

void BlackPlayerCtrl::LoadPlayer() {
    loadPlayer = nullptr;
    PlayerCtrl::Load(BattleController::heroRoot(), false, [self = Ref<BlackPlayerCtrl>(this)](auto& loaded) {
        // The body may arrive when this system is already gone.
        if (!self) return;
        self->player = loaded;
        BattleController::NextFinishAction("LoadPlayer");
    });
}

void BlackPlayerCtrl::BronPlayer() {
    bronPlayer = nullptr;
    auto node = BattleController::currNode();
    auto start = node ? node->playerCreator() : Ref<PlayerCreator>();
    if (player) {
        // Without a start the body stays where it was made.
        if (start) player->Place(start->transform());
        player->sceneObject().SetActive(true);
        player->ShowPlayer(enterType);
        AudioManager::UseListener(false);
        Announce(Events::OnPlayerComplete);
    }
    // Reported without a body, too, so that the flow goes on.
    BattleController::NextFinishAction("BronPlayer");
}

void BlackPlayerCtrl::BronAnim() {
    bronAnim = nullptr;
    auto next = [] { BattleController::NextFinishAction("BronAnim"); };
    BattleController::TrySendEvent(SendEventCondition::PlayerBorn);
    if (auto game = GamePlay::Instance()) game->firstGame = false;
    auto timelines = BattleController::GetCtrl<TimelineCtrl>();
    auto scene = player ? PlayerScene::Take(*player, PlayerScene::Story) : Pin<PlayerScene>();
    if (!scene) return next();  // the level began with a story
    // Set before Play, so that even a scene that ends at once reports.
    scene->whenOver = next;
    scene->Play(timelines ? timelines->GetReviveAnimtion(player->transform().position())
                          : Ref<TimelineController>());
}

void BlackPlayerCtrl::OpenGameUi() {
    openGameUi = nullptr;
    PlayerCtrl::OpenScreen(this);
}
