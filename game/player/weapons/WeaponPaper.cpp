#include "game/player/weapons/WeaponPaper.h"

#include "framework/core/AssetLoad.h"
#include "framework/core/EventKeys.h"
#include "framework/core/MaskLayer.h"
#include "game/flow/TextTipType.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponFuAttackNor.h"

void WeaponPaper::Init(const Ref<Player>& owner, bool readData) {
    Weapon::Init(owner, readData);
    ObjectPool::Cache(attackEffectPath, 3);
}

void WeaponPaper::AttackBtnDown() {
    if (attackExpend > player->energy - norAtkExpend - combeAtkExpend)
        return EventCenter::Dispatch(Events::ShowTextTip, TextTipType::Energy);
    PressAttack();
}

void WeaponPaper::AttackBtnUp() {
    if (!std::exchange(attackBtnDown, false)) return;
    if (!std::exchange(waitAttack, true))
        PlayAttackAnim(AttackType::NormalAttak);
    else if (attackCount > 0 && animator->currentState().IsTag("CombeAttack"))
        PlayAttackAnim(AttackType::CombeAttack);
}

void WeaponPaper::PlayAttackAnim(AttackType type) {
    if (type == AttackType::CombeAttack && waitCombe) return;
    attackType = type;
    if (type == AttackType::CombeAttack) {
        waitCombe = true;
        combeAtkExpend = attackExpend;
        return animator->SetTrigger("Attack");
    }
    norAtkExpend = attackExpend;
    player->AddStation(PlayerStation::WaitingAttack);
    animator->CrossFadeInSeconds("NorAttack0", 0.1f);
}

void WeaponPaper::OnFrame() {
    Weapon::OnFrame();
    AimCheck(weaponAttribute.RangeRate);
}

// What the middle of the screen is on when that is near, or the hand would throw past it.
Vector3 WeaponPaper::TargetPoint() const {
    auto& eyes = player->evCamera->transform();
    RaycastHit hit;
    bool isNear = Physics::Raycast({eyes.position(), eyes.forward()}, 2, hit, MaskLayer::PlayerShot);
    return isNear ? hit.point : eyes.position() + eyes.forward() * 10;
}

void WeaponPaper::Attack() {
    if (!waitAttack) return;  // a throw that was broken off and only fades
    Weapon::Attack();
    (attackType == AttackType::CombeAttack ? combeAtkExpend : norAtkExpend) = 0;
    attackCount++;
    AssetLoad::LoadSceneObject<WeaponFuAttackNor>(
        attackEffectPath, {},
        [self = Ref<WeaponPaper>(this), target = TargetPoint()](const Ref<WeaponFuAttackNor>& paper) {
            if (!paper) return;
            if (!self) return ObjectPool::ReturnToPool(paper.Get());
            self->PlayAudio("Fu_throw");
            paper->transform().position(self->firePoint->position());
            paper->Fire(target, self);
        });
}

void WeaponPaper::EndAttack() {
    waitAttack = waitCombe = false;
    attackCount = 0;
    attackType = AttackType::None;
    norAtkExpend = combeAtkExpend = 0;
    animator->ResetTrigger("Attack");
    player->RemoveStation(PlayerStation::WaitingAttack);
}

void WeaponPaper::OnAnimStateEnter(const std::string& stateName) {
    Weapon::OnAnimStateEnter(stateName);
    if (stateName == "CombeAttack") waitCombe = false;
    if (stateName == "NorIdle" || stateName == "AttackEnd" || stateName == "Dodge") EndAttack();
}
