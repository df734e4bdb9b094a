#include "game/growth/ammunition/BulletBase.h"

#include "framework/core/events/EventKeys.h"
#include "game/player/weapons/Weapon.h"

void BulletBase::Init(const PropsInitLogical& logical, const Ref<PropEntity>& item,
                      const std::string& customData, EnterNodeType enterType) {
    bool isFirst = !isInit;
    InteractiveToBag::Init(logical, item, customData, enterType);
    if (!needCountShow || !isFirst || !bullet()) return;
    EventCenter::Register(Events::WeaponBulletChange, {this, &BulletBase::OnWeaponBullet});
    ShowWhile(bullet()->GetAllBulletCount() <= 0);
}

void BulletBase::ShowWhile(bool wanted) {
    RunLogicalOnSelf(wanted ? RunLogicalName::Show : RunLogicalName::Hide);
}

void BulletBase::OnWeaponBullet(const Ref<Weapon>& weapon, int count) {
    if (ContainStation(PropsStation::Destroyed) || !bullet() ||
        weapon->bulletType() != bullet()->bulletType())
        return;
    ShowWhile(count + bullet()->bagCount() <= 0);
}

void BulletBase::OnInteractive() {
    if (!needCountShow) return InteractiveToBag::OnInteractive();
    PropsBase::OnInteractive();
    entity->GetReward(float(count()), creator->id, creator->matchInfo, RewardFlag::None);
    ShowWhile(false);
}
