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
    EventCenter::Register(Events::TimelinePoPoForceHide, {this, &LiuPo::Leave});
    Show(!SaveStore::Read(left));
}

void LiuPo::OnFrame() {
    if (animator && Player::player) animator->LookAt(Player::player->CenterPostion());
}

void LiuPo::Leave() {
    SaveStore::Write(left, "1", "");
    Show(false);
}

void LiuPo::Show(bool isThere) {
    if (bloodTrace) bloodTrace->SetActive(!isThere);
    if (auto* figure = sceneObject().parent()) figure->SetActive(isThere);
}
