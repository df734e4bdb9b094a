#include "game/samples/PlayerSample.h"

#include "framework/core/Async.h"
#include "framework/core/SpriteLoader.h"
#include "framework/core/SystemUpdate.h"
#include "framework/data/DataClasses.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/Setting.h"
#include "framework/ui/UIClasses.h"
#include "framework/ui/UIController.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleKeys.h"
#include "game/flow/GameInfo.h"
#include "game/player/PlayerCtrl.h"

namespace Samples {

Method PlayerEntry::Begin() {
    ConnectDataToCore();
    JoinUI();
    std::function<void(Pin<AsyncLoadProcess>)> data = [](auto process) { DataMgr::Instance().Init(process); };
    for (auto& step : std::vector{decltype(data)(AudioManager::Init), decltype(data)(Setting::Init), data,
                                  decltype(data)(Language::Init), decltype(data)(GameInfo::Init),
                                  decltype(data)(SpriteLoader::Init), decltype(data)(SaveStore::Init)}) {
        step(process);
        std::function<bool()> isDone = [this] { return process->IsDone(); };
        co_await Async::WaitUntil(isDone, this);
    }
    PlayerCtrl::Load({}, false, [self = Ref<PlayerEntry>(this)](const Ref<Player>& player) {
        if (!self || !player) return;
        player->sceneObject().SetActive(true);
        player->Place(*self->start);
        player->ShowPlayer(EnterNodeType::Restart);
        AudioManager::UseListener(false);
        UIController::Open(ScreenName::GameUI, UITweenType::Fade);
    });
}

void PlayerEntry::OnFrame() {
    GameEntry::OnFrame();
    SystemUpdate::Update();
}

void PlayerEntry::Back() {
    if (UIController::PhysicalBack()) OnBack();
}

void AddPlayerSample() {
    Classes::Add<PlayerEntry>();
}

}  // namespace Samples
