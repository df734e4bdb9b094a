#include "game/lessons/TeachingManager.h"

#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/ui/UICommpont.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleProcedure.h"
#include "game/flow/TaskNode.h"
#include "game/lessons/CombatLessons.h"
#include "game/lessons/GaugeLessons.h"
#include "game/lessons/MoveLessons.h"
#include "game/lessons/ScreenLessons.h"
#include "game/lessons/TeachingMaskUI.h"
#include "game/player/PlayerLife.h"

static std::vector<Pin<Teaching>> All() {
    return {New<RotateTeaching>(),
            New<WeakExecutionTeaching>(),
            New<RangedAttackTeaching>(),
            New<DodgeTeaching>(),
            New<RunTeaching>(),
            New<CrouchTeaching>(),
            New<AssTeaching>(),
            New<FaqiTeaching>(),
            New<ChangeWeaponTeaching>(),
            New<PageTeaching>(TeachingName::DenglongTeaching, "LanternUI"),
            New<WeaponRandomTeaching>(),
            New<WeaponEquipTeaching>(),
            New<WeaponUpgradeTeaching>(),
            New<MpTeaching>(),
            New<StrengthTeaching>(),
            New<BagTeaching>(),
            New<PageTeaching>(TeachingName::MapTeaching, "MapUI"),
            New<PageTeaching>(TeachingName::TurntableTeaching, "TurntableUI"),
            New<PageTeaching>(TeachingName::CupTeaching, "CupUI"),
            New<TaleTeaching>(),
            New<HealTeaching>(),
            New<DeBuffTeaching>(),
            New<RedEyeMonTeaching>()};
}

void TeachingManager::Init(const Pin<AsyncLoadProcess>& process) {
    process->Reset();
    lastEnd = peaceUntil = -60;
    EndOfRun::Add([] { teachingDic.clear(), CurTeaching = nullptr; });
    EventCenter::Register(Events::OnPlayerComplete, &OnPlayerComplete);
    EventCenter::Register(Events::OnPlayerResurgence, &OnPlayerWakes);
    EventCenter::Register(Events::HitMonster, &OnHit);
    EventCenter::Register(Events::PlayerFightStateChange, &OnFight);
    auto canvas = UICommpont::UICanvas();
    AssetLoad::Instantiate("UI/GameTeaching/TeachingMaskUI.prefab",
                           canvas ? canvas->transform() : Ref<Transform>(), [process](auto&) {
                               for (auto& lesson : All()) {
                                   teachingDic[lesson->teachingName] = lesson;
                                   lesson->InitTeaching();
                               }
                               process->SetComplete();
                           });
}

bool TeachingManager::CompleteTeaching(TeachingName name) {
    auto lesson = teachingDic.find(name);
    return lesson == teachingDic.end() || lesson->second->IsComplete();
}

bool TeachingManager::TeachingIsStart(TeachingName name) {
    auto lesson = teachingDic.find(name);
    return lesson == teachingDic.end() || lesson->second->IsDue();
}

void TeachingManager::EndTeaching(TeachingName name) {
    if (!CompleteTeaching(name)) teachingDic[name]->EndTeaching();
}

void TeachingManager::Know(TeachingName name) {
    bool isTaught = CurTeaching && CurTeaching->teachingName == name;
    if (!isTaught || !CurTeaching->isFree()) EndTeaching(name);
}

void TeachingManager::EditorCompleteAllTeaching() {
    for (auto& [name, lesson] : teachingDic) EndTeaching(name);
}

// The first level teaches these on its first stretch. Whoever is past it has all controls, however he got
// there, and whoever goes on behind that stretch is taught what came to nothing there.
void TeachingManager::OnPlayerComplete() {
    hasStoodStill = false;
    auto mission = BattleController::GetCurMission();
    if (!mission) return;
    if (BattleController::ctrlProcedure()->enterType == EnterNodeType::FromSave) OnPlayerWakes();
    auto first = BattleController::GetNode(1);
    bool isInFirst = mission == Mission::missionList.front();
    if (isInFirst && first && first->station != NodeStation::Complete) return;
    using enum TeachingName;
    for (auto name : {RunTeaching, CrouchTeaching, RangedAttackTeaching, AssTeaching, WeakExecutionTeaching})
        if (auto lesson = teachingDic.find(name); lesson != teachingDic.end())
            isInFirst ? void(lesson->second->StartSoon()) : lesson->second->Remember();
}

static void KeepPeace(double seconds) {
    TeachingManager::peaceUntil = std::max(TeachingManager::peaceUntil, Time::sinceStart() + seconds);
}

// Nobody is taught before he has looked round.
void TeachingManager::OnPlayerWakes() {
    KeepPeace(8);
}

// He sees whom he has felled fall.
static constexpr double fall = 2;

void TeachingManager::OnHit(bool isAlive, const Ref<IMonsterPart>& part) {
    if (!isAlive && part) KeepPeace(fall);
}

void TeachingManager::OnFight(PlayerFightState state) {
    if (state == PlayerFightState::Fight) return;
    hasStoodStill = false;
    KeepPeace(fall);
}
