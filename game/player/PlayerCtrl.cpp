#include "game/player/PlayerCtrl.h"

#include "framework/core/AssetLoad.h"
#include "framework/core/EventKeys.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/flow/NodeParent.h"

void PlayerCtrl::StartBattle(EnterNodeType) {
    loadPlayer = Step(&PlayerCtrl::LoadPlayer);
    openGameUi = Step(&PlayerCtrl::OpenGameUi);
}

void PlayerCtrl::OnNodeEnter(NodeBase&, EnterNodeType enterType) {
    if (enterType == EnterNodeType::NextNode || enterType == EnterNodeType::SkipNode) return;
    bronPlayer = Step(&PlayerCtrl::BronPlayer);
    bronAnim = Step(&PlayerCtrl::BronAnim);
}

void PlayerCtrl::OnTaskResult(bool result) {
    hasWon = result;
    endAction = Step(&PlayerCtrl::EndAction);
}

void PlayerCtrl::LoadPlayer() {
    loadPlayer = nullptr;
    AssetLoad::LoadSceneObject<Player>("Agent/Player/Player.prefab", BattleController::heroRoot(),
                                       [self = Ref<PlayerCtrl>(this)](const Ref<Player>& loaded) {
                                           if (!self) return;
                                           self->player = loaded;
                                           if (loaded) loaded->sceneObject().SetActive(false);
                                           BattleController::NextFinishAction("LoadPlayer");
                                       });
}

static Ref<PlayerCreator> Creator() {
    auto node = BattleController::currNode();
    return node && node->nodeParent ? node->nodeParent->playerCreator() : Ref<PlayerCreator>();
}

void PlayerCtrl::BronPlayer() {
    bronPlayer = nullptr;
    if (player) {
        if (auto start = Creator()) {
            player->transform().position(start->transform().position());
            player->transform().eulerAngles(start->transform().eulerAngles());
        }
        player->sceneObject().SetActive(true);
        AudioManager::UseListener(false);
        EventCenter::Dispatch(Events::OnPlayerComplete);
    }
    BattleController::NextFinishAction("BronPlayer");
}

void PlayerCtrl::BronAnim() {
    bronAnim = nullptr;
    if (auto start = Creator()) start->TrySendEvent(SendEventCondition::PlayerBorn);
    if (auto game = GamePlay::Instance()) game->firstGame = false;
    BattleController::NextFinishAction("BronAnim");
}

void PlayerCtrl::OpenGameUi() {
    UIController::Open(ScreenName::GameUI, UITweenType::Fade);
    openGameUi = nullptr;
    BattleController::NextFinishAction("openGameUi");
}

void PlayerCtrl::EndAction() {
    endAction = nullptr;
    Callback<> leave = [] { BattleController::NextFinishAction("EndAction"); };
    auto screen = UIController::Get(hasWon ? "SuccessUI" : "FailUI");
    if (!screen->exists()) return leave();
    UIController::Open(screen->m_winName, UITweenType::Fade, {leave});
}
