#include "game/player/PlayerClasses.h"

#include "engine/loop/State.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/Setting.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleSystems.h"
#include "game/flow/GamePlay.h"
#include "game/player/BlackPlayerCtrl.h"
#include "game/player/DeadPopUI.h"
#include "game/player/PlayerCtrl.h"
#include "game/player/PlayerDialogCtrl.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/player/artifacts/ArtifactClasses.h"
#include "game/player/body/PlayerDeath.h"
#include "game/player/body/PlayerDodge.h"
#include "game/player/cameras/CameraCtrl.h"
#include "game/player/cameras/GameCameraCtrl.h"
#include "game/player/gifts/GiftClasses.h"
#include "game/player/input/InputSystem.h"
#include "game/player/input/PadInputLogger.h"
#include "game/player/scenes/PlayerScene.h"
#include "game/player/scenes/StoryTimelines.h"
#include "game/player/scenes/TimelineCtrl.h"
#include "game/player/weapons/WeaponClasses.h"
#include "game/progression/AboveProgression.h"
#include "game/progression/MoneyInfo.h"

static Json TellPlayer() {
    auto& player = Player::player;
    if (!player) return Json();
    auto souls = MoneyInfo::GetMoneyEntity(MoneyType::Soul);
    Json stations = Json::array();
    for (int flag = 1; flag <= int(PlayerStation::GodState); flag *= 2)
        if (player->ContainStation(PlayerStation(flag))) stations.push_back(EnumName(PlayerStation(flag)));
    Vector3 at = player->transform().position(), eyes = player->evCamera->transform().position();
    return Json{{"x", at.x},
                {"y", at.y},
                {"z", at.z},
                {"eyes", eyes.y - at.y},
                {"heading", player->transform().eulerAngles().y},
                {"pitch", std::remainder(player->cameraRoot->localEulerAngles().x, 360.0f)},
                {"speed", player->currentSpeed()},
                {"grounded", player->characterController->isGrounded()},
                {"ground", Gait::GroundAt(at)},
                {"hp", player->hp},
                {"stamina", player->strength},
                {"energy", player->energy},
                {"pills", player->pillCount},
                {"souls", souls ? souls->count() : 0},
                {"inScene", player->inTimeline},
                {"stations", stations},
                {"fights", player->fightState == PlayerFightState::Fight},
                {"canStand", player->canStand},
                {"crouches", player->isSquat},
                {"runs", player->IsRun}};
}

// "until timeline.asks == true": it waits for an answer, a dodge or a blow.
static Json TellScene() {
    auto& scene = TimelineController::current;
    if (!scene || !scene->isPlaying()) return Json();
    return Json{{"name", scene->sceneObject().name},
                {"time", scene->playable->time()},
                {"asks", scene->playable->isPlaying() && scene->playable->speed == 0}};
}

// What rooms above ask of the player.
static void FillHooks() {
    AboveUI::registerKey = [](InputKeys key, bool down, auto& action) {
        down ? InputSystem::RegisterKeyDown(key, action) : InputSystem::RegisterKeyUp(key, action);
    };
    AboveUI::unRegisterKey = [](InputKeys key, bool down, auto& action) {
        down ? InputSystem::UnRegisterKeyDown(key, action) : InputSystem::UnRegisterKeyUp(key, action);
    };
    AboveProgression::isPlayerHurt = [] {
        return Player::player && Player::player->hp < Player::player->maxHp;
    };
    AboveProgression::addMaxHp = [](int more) {
        if (Player::player) Player::player->AddMaxHp(more);
        return bool(Player::player);
    };
    AboveProgression::addMaxStrength = [](int more) {
        if (Player::player) Player::player->AddMaxStrength(more);
        return bool(Player::player);
    };
    AboveProgression::isDoubleGetBySoul = SpecialBuffCtrl::IsDoubleGetBySoul;
    AboveProgression::isDoubleGetByHerbs = SpecialBuffCtrl::IsDoubleGetByHerbs;
    AboveProgression::useMorphine = [](float health) { Player::player->ChangeHp(health); };
    AboveFlow::playerCamera = [] { return Player::player ? Player::player->evCamera : Ref<Camera>(); };
    AboveFlow::isInScene = [] { return Player::player && Player::player->InScene(); };
    AboveFlow::playStory = [](auto& key) {
        if (Player::player) Player::player->PlayStoryTimeline(key);
    };
    AboveFlow::runPlayerLogical = [](auto& action) {
        if (Player::player) Player::player->RunLogical(action.logical, action.args);
    };
}

// For scripts and developers.
static void AddAids() {
    State::SetLook([](float right, float down) { Player::player->Turn({right, -down}); });
    State::Add("player", TellPlayer);
    State::Add("timeline", TellScene);
    State::AddAction("HurtPlayer", [](auto& health) {
        Player::player->OnHurt(ExtendUtil::ToFloat(health) / Player::player->maxHp, 0);
    });
    State::AddAction("Souls", [](auto& count) {
        auto souls = MoneyInfo::GetMoneyEntity(MoneyType::Soul);
        if (souls->count() > 0) souls->SpendMoney(souls->count());
        MoneyInfo::OwnMoney(MoneyType::Soul, ExtendUtil::ToFloat(count));
    });
    State::AddAction("Bless", [](auto& index) { SpecialBuffCtrl::Give(ExtendUtil::ToInt(index), 600); });
    State::AddAction("Struck", [](auto& words) {  // by the latest monster: a damage, or "grip"
        PlayerDamage blow;
        for (auto& monster : IMonsterCtrl::Living()) blow.monster = monster;
        blow.outAnim = words == "grip";
        blow.damage = blow.outAnim ? 5 : ExtendUtil::ToFloat(words);
        blow.excuteAnim = true;
        Player::player->OnHurt(blow);
    });
    // A scene of the story where the player stands: by its key, or from Timeline/Story/.
    State::AddAction("Scene", [](auto& name) {
        auto timelines = BattleController::GetCtrl<TimelineCtrl>();
        if (timelines->GetStoryTimeline(name)) return void(Player::player->PlayStoryTimeline(name));
        AssetLoad::LoadSceneObject<TimelineController>(
            "Timeline/Story/" + name + ".prefab", BattleController::timelineRoot(), [](auto& made) {
                auto scene = made ? PlayerScene::Take(*Player::player, PlayerScene::Story) : nullptr;
                if (!scene) return;
                made->transform().position(Player::player->transform().position());
                made->transform().rotation(Player::player->transform().rotation());
                scene->whenOver = [made] {
                    BlackMaskChange::Instance->Close(0);  // an ending leaves it to the result
                    World::Destroy(made->sceneObject());
                };
                scene->Play(made);
            });
    });
    State::AddAction("Fight", [](auto& on) { Player::player->inPrisonFog = ExtendUtil::ToBool(on); });
}

void AddPlayerClasses() {
    Classes::Add<Player, PlayerDodge, PlayerDeath, Gait, GameCameraCtrl, CameraCtrl, PlayerArgConfig,
                 PlayerDodgePart, PlayerSensorPoint, PlayerDeadTrigger, PlayerTimelineModel, PlayerDialogCtrl,
                 PadInputLogger, PlayerTimelineConfig, TimelineController, AssExcuteTimeline>();
    AddWeaponClasses();
    AddArtifactClasses();
    AddGiftClasses();
    AddStoryTimelines();
    Bindings::Add<DeadPopUI>();
    BattleSystems::Add<PlayerCtrl, BlackPlayerCtrl, TimelineCtrl, SpecialBuffCtrl>();
    GamePlay::AddStep("InputSystem", InputSystem::Init);
    FillHooks();
    AddAids();
}
