/*
 * Starts the game's services one by one, loads a player into a practice yard and gives scripts the
 * means to place him and to count blows. PlayerEntry::Begin is the spine: every service must
 * report done before the next begins, then the battle controllers start, and the player comes
 * last. PracticeFigure adds its hits to two counters of this file, which the "practice" state
 * reads. AddPlayerSample registers the classes and script actions, and those of the room sample as
 * well.
 */
#include "game/samples/PlayerSample.h"

#include "engine/loop/State.h"
#include "engine/physics/Physics.h"
#include "engine/time/Tween.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/SystemUpdate.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/data/PlayerInfo.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/Setting.h"
#include "framework/ui/UIController.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleKeys.h"
#include "game/flow/GameInfo.h"
#include "game/player/PlayerCtrl.h"
#include "game/player/gifts/GiftCtrl.h"
#include "game/player/input/InputSystem.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"
#include "game/progression/Collection.h"
#include "game/samples/RoomSample.h"

namespace Samples {

Method PlayerEntry::Begin() {
    using Step = std::function<void(const Pin<AsyncLoadProcess>&)>;
    // Init is called on the DataMgr instance, so it needs a lambda to stand in one list with the
    // plain functions around it.
    Step openData = [](auto& process) { DataMgr::Instance().Init(process); };
    // The order of the list is the order of starting. All steps share one process, and each is
    // waited for before the next one uses it.
    for (auto& step :
         std::vector<Step>{AudioManager::Init, Setting::Init, openData, PlayerInfo::Init, Language::Init,
                           GameInfo::Init, InputSystem::Init, SpriteLoader::Init, PropEntity::Init,
                           SaveStore::Init, BagManager::Init, WeaponManager::Init, Collection::Init}) {
        step(process);
        std::function<bool()> isDone = [this] { return process->IsDone(); };
        co_await Async::WaitUntil(isDone, this);
    }
    BattleController::Practise(
        {"FaqiCtrl", "GiftCtrl", "AlchemyCtrl", "TimelineCtrl", "SpecialBuffCtrl", "MonsterCtrl"});
    auto artifacts = BattleController::GetCtrl<FaqiCtrl>();
    artifacts->StartBattle(EnterNodeType::Restart);
    artifacts->loadFaqi->BeginAction();
    // The wait also ends when the controller is gone, or the coroutine would wait for a list that
    // nobody fills any more.
    std::function<bool()> isLoaded = [artifacts] { return !artifacts || !artifacts->faqiList.empty(); };
    co_await Async::WaitUntil(isLoaded, this);
    BattleController::GetCtrl<GiftCtrl>()->OnRestart(EnterNodeType::Restart);
    // The player may arrive after this entry is gone, hence the Ref in the capture and the check
    // before anything is touched.
    PlayerCtrl::Load({}, false, [self = Ref<PlayerEntry>(this)](const Ref<Player>& player) {
        if (!self || !player) return;
        player->sceneObject().SetActive(true);
        player->Place(*self->start);
        player->ShowPlayer(EnterNodeType::Restart);
        BattleController::GetCtrl<GiftCtrl>()->initGift->BeginAction();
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

// Shared by all practice figures, so scripts read one sum over the whole yard. AddPlayerSample
// sets both back to zero.
static int blows = 0;
static float damageTaken = 0;

Damage& PracticeFigure::OnHurt(const Ref<ITarget>&, Damage& damage) {
    blows++;
    damageTaken += damage.damage;
    // It swings on its thread.
    Tweens::Kill(*this);
    // The tilt is taken from home, the rotation kept at creation, and not from the present pose.
    // Quick blows therefore never add up to a growing lean, and each swing ends at home.
    transform().localRotation(home * Quaternion::Euler({-11, 0, 6}));
    Tweens::RotateLocal(transform(), home, 0.9f).SetEase(Ease::OutBack).Id(*this);
    return damage;
}

void AddPlayerSample() {
    Classes::Add<PracticeFigure>();
    blows = 0, damageTaken = 0;
    State::AddAction("StandAt", [](const std::string& words) {  // "do StandAt 4.6 -5 0": x, z, heading
        auto place = ExtendUtil::ToFloatArray(words, ' ');
        // Missing numbers become 0 and surplus ones are dropped: "4.6 -5" gives x 4.6, z -5 and
        // heading 0.
        place.resize(3);
        auto& mark = SceneObject::Create("Mark");
        RaycastHit ground;
        Vector3 at{place[0], 4, place[1]};  // below roofs
        // Where no ground is found, the height of 4 stays, and the player is placed at 4.05.
        if (Physics::FindGround(at, 8, ground)) at = ground.point;
        mark.transform().position(at + Vector3{0, 0.05f, 0});
        mark.transform().localEulerAngles({0, place[2], 0});
        // Place wants a Transform, so the mark exists just to lend its position and heading, and
        // is destroyed right after. A player must have been loaded before.
        Player::player->Place(mark.transform());
        World::Destroy(mark);
    });
    State::Add("practice", [] { return Json{{"blows", blows}, {"damage", damageTaken}}; });
    Classes::Add<PlayerEntry>();
    State::AddAction("EnterThings", EnterThings);
    AddRoomSample();
}

}  // namespace Samples
