#include "game/samples/PlayerSample.h"

#include "engine/loop/State.h"
#include "framework/core/Async.h"
#include "framework/core/SpriteLoader.h"
#include "framework/core/SystemUpdate.h"
#include "framework/data/DataClasses.h"
#include "framework/data/PlayerInfo.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/Setting.h"
#include "framework/ui/UIClasses.h"
#include "framework/ui/UIController.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleKeys.h"
#include "game/flow/GameInfo.h"
#include "game/player/InputSystem.h"
#include "game/player/PlayerCtrl.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"
#include "game/samples/RoomSample.h"

namespace Samples {

Method PlayerEntry::Begin() {
    ConnectDataToCore();
    JoinUI();
    using Step = std::function<void(const Pin<AsyncLoadProcess>&)>;
    Step openData = [](auto& process) { DataMgr::Instance().Init(process); };
    for (auto& step :
         std::vector<Step>{AudioManager::Init, Setting::Init, openData, PlayerInfo::Init, Language::Init,
                           GameInfo::Init, InputSystem::Init, SpriteLoader::Init, PropEntity::Init,
                           SaveStore::Init, BagManager::Init, WeaponManager::Init}) {
        step(process);
        std::function<bool()> isDone = [this] { return process->IsDone(); };
        co_await Async::WaitUntil(isDone, this);
    }
    BattleController::Practise({"FaqiCtrl", "GiftCtrl", "AlchemyCtrl", "TimelineCtrl", "SpecialBuffCtrl", "MonsterCtrl"});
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

// The yard of things is a level that no menu lists.
static void EnterThings(const std::string&) {
    constexpr int yard = 17900;
    if (!Mission::Find(yard)) {
        Project::Data::MissionData row;
        row.ID = yard;
        Mission::missionList.push_back(New<Mission>(row));
    }
    BattleController::EnterBattle(Mission::Find(yard),
                                  SaveStore::hasSave() ? EnterNodeType::FromSave : EnterNodeType::Restart);
}

void AddPlayerSample() {
    Classes::Add<PlayerEntry>();
    State::AddAction("EnterThings", EnterThings);
    AddRoomSample();
}

}  // namespace Samples
