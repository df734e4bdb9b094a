#include "game/monsters/status/Buffs.h"

#include <algorithm>

#include "framework/core/events/Announce.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCtrl.h"

Ref<AttackMonster> MonsterBuff::monster() const {
    return owner.As<AttackMonster>();
}

void FireBuff::OnInit(IBuffObject& owner, BuffType type, const Args& args) {
    MonsterBuff::OnInit(owner, type, args);
    damage = args.at(0).As<Damage>();
}
void FireBuff::OnAdd() {
    MonsterBuff::OnAdd();
    if (auto& flames = monster()->fire) flames->SetActive(true);
}
void FireBuff::OnRemove() {
    MonsterBuff::OnRemove();
    if (auto body = monster(); body && body->fire) body->fire->SetActive(false);
}
void FireBuff::OnInterval(int) {
    monster()->OnHurt(damage);
}

void FreezeBuff::OnAdd() {
    MonsterBuff::OnAdd();
    monster()->SetSkin("frost", 1);
    int frozen = 1;  // this one isn't in the list yet
    if (auto ctrl = BattleController::GetCtrl<MonsterCtrl>())
        for (auto& other : ctrl->fighters()) frozen += other->isFrozen();
    Announce(Events::FreezeMonster, frozen);
    monster()->SetTimescale(0);
}
void FreezeBuff::OnRemove() {
    MonsterBuff::OnRemove();
    if (!monster()) return;
    monster()->SetSkin("frost", 0);
    monster()->SetTimescale(1);
}
