/*
 * Decides when to show the hint about striking an unaware monster, and for whom.
 * OnTeachingComplete arms it through showTip; from then on OnAfterFrame scans at intervals, names
 * the nearest target and slides the slip in or out. Closing it, striking often enough or reading
 * it often enough all end in OnCloseBtn, which stores that for later sessions. lastState and
 * isFight carry the result of one scan to the frames before the next.
 */
#include "game/screens/battle/AssMonsterTips.h"

#include "engine/physics/Physics.h"
#include "engine/platform/Screen.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/Language.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/player/Player.h"
#include "game/screens/battle/GameUI.h"

constexpr const char* closedForGood = "AssTipShow";
constexpr const char* blowsStruck = "AssTipBlows";
constexpr const char* timesRead = "AssTipRead";
constexpr int enoughBlows = 2;     // that of the lesson, and one of his own
constexpr int enoughReadings = 3;  // then he knows it, whether he likes to or not
constexpr float reach = 20;        // metres
constexpr float scanEvery = 0.1f;  // seconds: its rays are not for every frame

void AssMonsterTips::OnStart() {
    closeBtn->AddListener({this, &AssMonsterTips::OnCloseBtn});
    EventCenter::Register(Events::GameTeachComplete, {this, &AssMonsterTips::OnTeachingComplete});
    EventCenter::Register(Events::AssMonster, {this, &AssMonsterTips::OnAssMonster});
    // The lesson may have been completed before this existed, and then no event will come, so the
    // handler is called directly.
    if (AboveFlow::completeTeaching(TeachingName::AssTeaching)) OnTeachingComplete(TeachingName::AssTeaching);
}

void AssMonsterTips::OnTeachingComplete(TeachingName lesson) {
    if (lesson != TeachingName::AssTeaching) return;
    auto mission = BattleController::GetCurMission();
    // Without a mission the difficulty doesn't stand in the way.
    showTip = (!mission || mission->dbData.difficulte == 0) && !LocalFileMgr::GetInt(closedForGood);
}

void AssMonsterTips::OnCloseBtn() {
    showTip = false;
    Slide(false);
    LocalFileMgr::SetInt(closedForGood, 1);
}

// The count lives in the local store, so it adds up over sessions.
static int Count(const char* key) {
    int count = LocalFileMgr::GetInt(key) + 1;
    LocalFileMgr::SetInt(key, count);
    return count;
}

void AssMonsterTips::OnAssMonster() {
    // The first blow gives 1 and leaves the hint alone, the second gives 2 and closes it for good.
    if (Count(blowsStruck) >= enoughBlows) OnCloseBtn();
}

// One advice at a time, and none from before a scene. What a key is offered for is read first.
void AssMonsterTips::OnAfterFrame() {
    if (!showTip) return;
    auto screen = sceneObject().GetComponentInParent<GameUI>();
    if (AboveFlow::isTeaching() || screen->isNearScene() || screen->WithinReach()) {
        // Forgetting the target lets the next successful scan count as a new occasion and slide
        // the hint in again.
        lastState = false;
        return Slide(false);
    }
    float seconds = TimeHelper::deltaTimeIgnorePause();
    if (isShow) m_time += seconds;
    // At 60 frames a second this lets through about every sixth frame.
    if ((scanned += seconds) >= scanEvery) {
        scanned = 0;
        // Scan runs before the old value is handed out, so wasThere tells of the scan before this
        // one.
        bool wasThere = std::exchange(lastState, Scan());
        if (lastState) NameHim();
        // Only a newly found target brings the slip in. If it left because of longest, it stays
        // away until a scan has failed once.
        if (lastState && !wasThere) Slide(true);
    }
    // A fight ends it at once. After 6 seconds it goes if the target is lost, being past 5, but
    // stays up to 12 while somebody is there.
    if (isFight || m_time > (lastState ? longest : hideTime)) Slide(false);
}

// The slip is as long as the name needs.
void AssMonsterTips::NameHim() {
    constexpr float shortest = 500, around = 136;
    what->text = ExtendUtil::Format(Language::GetContent("3134"), {Language::GetContent(unaware)});
    auto& slip = RectTransform::Get(tipObj->transform());
    // A text 300 wide would need 436 and gets 500; one of 400 gets 536.
    slip.sizeDelta({std::max(shortest, what->preferredSize(0).x + around), slip.sizeDelta().y});
}

void AssMonsterTips::Slide(bool in) {
    constexpr float toRead = 3;  // seconds
    // Repeated calls with the same direction stop here, so OnAfterFrame may ask for it on each
    // frame without restarting the motion.
    if (std::exchange(isShow, in) == in) return;
    // The time shown is taken and reset in one step; past 3 seconds it counts as read.
    bool wasRead = std::exchange(m_time, 0.0f) > toRead;
    tipObj->sceneObject().SetActive(true);
    in ? tipObj->Restart() : tipObj->PlayBackwards();
    // OnCloseBtn calls Slide again, but isShow is already false by then, so that call returns at
    // the top.
    if (wasRead && !in && Count(timesRead) >= enoughReadings) OnCloseBtn();
}

// The nearest one is named. Nobody is to be fighting: then there are other things to think of.
bool AssMonsterTips::Scan() {
    auto monsters = BattleController::GetCtrl<MonsterCtrl>();
    isFight = false;
    // Starting from the reach makes it the limit as well: a target has to be closer than 20.
    float nearest = reach;
    if (monsters && Player::player && Player::player->IsAlive())
        for (auto& creator : monsters->exitMonster) {
            if (!creator || !creator->monster || !creator->monster->isAlive()) continue;
            isFight = creator->monster->fightState() != FightState::Normal;
            // One monster that has noticed something is enough, however far away it is.
            if (isFight) return false;
            auto fighter = creator->monster.As<AttackMonster>();
            // The cheap distance test comes before CanAss, which casts a ray.
            if (!fighter || fighter->toPlayerDistance() >= nearest || !CanAss(*fighter)) continue;
            nearest = fighter->toPlayerDistance();
            unaware = fighter->nameKey();
        }
    // The value has shrunk only if somebody was accepted.
    return nearest < reach;
}

bool AssMonsterTips::CanAss(const AttackMonster& monster) {
    if (!monster.sceneObject().activeInHierarchy()) return false;  // he hasn't come on yet
    // Not during a timeline, nor when he can be executed, sleeps, or has no point to strike at.
    if (monster.ContainStation(MonsterStation::TimeLine) || monster.canExc() ||
        monster.idleStatus() == MonsterIdleStatus::Sleep || !monster.assPoint())
        return false;
    Vector3 seen = Player::player->evCamera->WorldToScreen(monster.transform().position());
    // Depth is tested first: behind the camera the other two coordinates mean nothing.
    if (seen.z <= 0 || seen.x < 0 || seen.y < 0 || seen.x > float(Screen::width()) ||
        seen.y > float(Screen::height()))
        return false;
    // Scan has made sure that there is a player.
    Vector3 from = monster.assPoint()->position(), way = Player::player->cameraRoot->position() - from;
    RaycastHit hit;
    // The ray runs from the monster's point towards the player. If it meets something else in the
    // mask first, such as a wall, the layer differs and he is passed over.
    return Physics::Raycast({from, way.Normalized()}, reach, hit, MaskLayer::LookPointBlock) &&
           hit.collider && hit.collider->sceneObject().layer == MaskLayer::Playerlayer;
}
