/*
 * Moves two figures that don't fight: one flags its escape, the other vanishes and has that saved.
 */
#include "game/monsters/MonsterPieces.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "game/data/SaveStore.h"
#include "game/player/Player.h"

void EscapeMonster::AddCtrl() {
    ctrlList.Add<AnimatorCtrl>(*this);
    if (!editorData.notNav) ctrlList.Add<NavMoveCtrl>(*this);
    ctrlList.Add<SimpleBehaviorCtrl>(*this);
}

bool EscapeMonster::OnUpdate() {
    if (!Monster::OnUpdate()) return false;
    // Only unbroken sight adds up: after 2.9 seconds, one frame without it starts the count again
    // from 0.
    seePlayerTime = isSeePlayer() ? seePlayerTime + TimeHelper::deltaTime() : 0;
    if (seePlayerTime >= seePlayerEscape) Escape();
    return true;
}

void EscapeMonster::Escape() {
    if (idleStyle) idleStyle->BreakFree();
    isEscape = true;
}

static constexpr int leaves = 1071;  // the level's event
static constexpr const char* left = "LiuPoLeft";

void LiuPo::OnCreated() {
    EventTools::ReceiveEvent(leaves, {this, &LiuPo::Hide});
    EventCenter::Register(Events::TimelinePoPoForceHide, {this, &LiuPo::ForceHide});
    // Calls Vanish and not Leave, as the manner is already saved; a saved "1" shows the blood
    // trace again.
    if (auto how = SaveStore::Read(left)) Vanish(*how);
}

void LiuPo::OnFrame() {
    if (animator && Player::player) animator->LookAt(Player::player->CenterPostion());
}

void LiuPo::Leave(const std::string& how) {
    SaveStore::Write(left, how, "");
    Vanish(how);
}

void LiuPo::Vanish(const std::string& how) {
    if (bloodTrace && how == bleeds) bloodTrace->SetActive(true);
    // Switches off the parent, and with it whatever else hangs below it.
    if (auto* figure = sceneObject().parent()) figure->SetActive(false);
}
