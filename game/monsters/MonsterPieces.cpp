#include "game/monsters/MonsterPieces.h"

#include "framework/core/EventKeys.h"
#include "framework/core/TimeHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"

void EscapeMonster::AddCtrl() {
    ctrlList.Add<AnimatorCtrl>(*this);
    if (!editorData.notNav) ctrlList.Add<NavMoveCtrl>(*this);
    ctrlList.Add<SimpleBehaviorCtrl>(*this);
}

bool EscapeMonster::OnUpdate() {
    if (!Monster::OnUpdate()) return false;
    seePlayerTime = isSeePlayer() ? seePlayerTime + TimeHelper::deltaTime() : 0;
    if (seePlayerTime >= seePlayerEscape) Escape();
    return true;
}

void EscapeMonster::Escape() {
    if (idleStyle) idleStyle->BreakFree();
    isEscape = true;
}

static constexpr int leaves = 1071;  // the level's event

void LiuPo::OnCreated() {
    EventTools::ReceiveEvent(leaves, {this, &LiuPo::Hide});
    EventCenter::Register(Events::TimelinePoPoForceHide, {this, &LiuPo::ForceHide});
    bool blood = BattleController::missionId() == Mission::secondNight &&
                 LocalFileMgr::GetInt("LiuShiSonIsDeadBlood") != 0;
    if (bloodTrace) bloodTrace->SetActive(blood);
    if (auto* figure = sceneObject().parent()) figure->SetActive(!blood);
}

void LiuPo::OnFrame() {
    if (animator && Player::player) animator->LookAt(Player::player->CenterPostion());
}

void LiuPo::Hide(const std::string&, const Ref<IEventCallback>&) {
    if (auto* figure = sceneObject().parent()) figure->SetActive(false);
}

void LiuPo::ForceHide() {
    if (bloodTrace) bloodTrace->SetActive(true);
    Hide({}, {});
}
