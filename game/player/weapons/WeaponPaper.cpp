#include "game/player/weapons/WeaponPaper.h"

#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "framework/core/AssetLoad.h"
#include "framework/core/EventKeys.h"
#include "framework/core/MaskLayer.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/IMonster.h"
#include "game/flow/TextTipType.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponFuAttackNor.h"

void WeaponFuChargeEffect::MaxCharge() {
    isMax = true;
    if (boomEffect) boomEffect->SetActive(true);
    Tweens::Scale(transform(), Vector3(growth, growth, growth), 0.25f).With(*this);
}

void WeaponFuChargeEffect::OnDisabled() {
    isMax = false;
    if (boomEffect) boomEffect->SetActive(false);
    transform().localScale({1, 1, 1});
}

void WeaponPaper::Init(const Ref<Player>& owner, bool readData) {
    Weapon::Init(owner, readData);
    ObjectPool::Cache(attackEffectPath, 3);
    if (!CAEffectPath.empty()) ObjectPool::Cache(CAEffectPath, 1);
}

void WeaponPaper::AttackBtnDown() {
    if (attackExpend > player->energy - ReservedEnergy())
        return EventCenter::Dispatch(Events::ShowTextTip, TextTipType::Energy);
    if (attackType == AttackType::ChargeAttack && !waitAttack) return;
    PressAttack();
    bool goesOn = waitAttack && attackType != AttackType::ChargeAttack && attackCount > 0 &&
                  animator->currentState().IsTag("CombeAttack");
    if (!goesOn) return;
    attackBtnDown = false;  // this press has its throw
    PlayAttackAnim(AttackType::CombeAttack);
}

void WeaponPaper::AttackBtnUp() {
    if (!std::exchange(attackBtnDown, false) || std::exchange(waitAttack, true)) return;
    PlayAttackAnim(attackType == AttackType::ChargeAttack ? attackType : AttackType::NormalAttak);
}

void WeaponPaper::PlayAttackAnim(AttackType type) {
    if (type == AttackType::CombeAttack && waitCombe) return;
    attackType = type;
    if (type == AttackType::CombeAttack) {
        waitCombe = true;
        combeAtkExpend = attackExpend;
        return animator->SetTrigger("Attack");
    }
    player->AddStation(PlayerStation::WaitingAttack);
    if (type == AttackType::ChargeAttack) {
        StopAnimAudio();
        if (maxCharge) {
            PlayAudio(endChargeAudio);
            return animator->SetTrigger("Attack");
        }
        return void(animator->CrossFadeInSeconds("NorAttack0", 0.1f));  // too early: a plain one
    }
    norAtkExpend = attackExpend;
    BeginAttack();
}

void WeaponPaper::OnFrame() {
    Weapon::OnFrame();
    AimCheck(weaponAttribute.RangeRate);
    if (attackBtnDown && !waitAttack) UpdateCharge();
}

void WeaponPaper::UpdateCharge() {
    float charged = HeldFor() - chargeAttack;
    bool may = (player->canCharge || canCharge) && player->energy >= 2 * attackExpend;
    if (may && attackType == AttackType::None && charged >= 0) {
        attackType = AttackType::ChargeAttack;
        chargeAtkExpend = attackExpend;
        player->AddStation(PlayerStation::WaitingAttack);
        animator->CrossFadeInSeconds("ChargeAttack", 0.1f);
        PlayAudio(startChargeAudio);
    }
    if (attackType != AttackType::ChargeAttack) return;
    if (may && !maxCharge && charged > maxChargeTime) {
        maxCharge = true;
        chargeAtkExpend = 2 * attackExpend;
        _chargeSource = AudioManager::Play(chargeAudio, *firePoint, AudioFlag::Loop, AudioGroup());
    }
    ShowBurning(Clamp01((charged - fuAnimTime) / 0.125f));
    if (!chargeEffect || !maxCharge) return;
    chargeEffect->sceneObject().SetActive(true);
    if (charged < scaleEffectTime || chargeEffect->isMax) return;
    chargeEffect->MaxCharge();
    PlayAudio(maxChargeAudio);
}

void WeaponPaper::ShowBurning(float part) {
    if (meshRenderer) meshRenderer->flash = 0.5f * part;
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
    if (auto part = aimMonster.As<IMonsterPart>(); part && part->owner()) part->owner()->AimMonster();
    (attackType == AttackType::CombeAttack    ? combeAtkExpend
     : attackType == AttackType::ChargeAttack ? chargeAtkExpend
                                              : norAtkExpend) = 0;
    attackCount++;
    if (chargeEffect) chargeEffect->sceneObject().SetActive(false);
    ShowBurning(0);
    bool charged = attackType == AttackType::ChargeAttack && std::exchange(maxCharge, false);
    charged ? LetGo(TargetPoint()) : Throw(TargetPoint());
}

void WeaponPaper::LetGo(const Vector3& target) {
    if (tsChargeAtkEffect) {
        tsChargeAtkEffect->Fire(target, this);
        return EventCenter::Dispatch(Events::PaperCharge, Ref<Weapon>(this));
    }
    AssetLoad::LoadSceneObject<WeaponFuAttack>(
        CAEffectPath, {}, [self = Ref<WeaponPaper>(this), target](const Ref<WeaponFuAttack>& attack) {
            if (!attack) return;
            if (!self) return ObjectPool::ReturnToPool(attack.Get());
            const Transform& place = self->aroundPlayer ? self->player->transform() : *self->firePoint;
            attack->transform().position(place.position());
            attack->transform().rotation(place.rotation());
            attack->Fire(target, self);
            EventCenter::Dispatch(Events::PaperCharge, Ref<Weapon>(self));
        });
}

void WeaponPaper::Throw(const Vector3& target) {
    AssetLoad::LoadSceneObject<WeaponFuAttackNor>(
        attackEffectPath, {},
        [self = Ref<WeaponPaper>(this), target](const Ref<WeaponFuAttackNor>& paper) {
            if (!paper) return;
            if (!self) return ObjectPool::ReturnToPool(paper.Get());
            self->PlayAudio("Fu_throw");
            paper->transform().position(self->firePoint->position());
            paper->isTrack = self->player->faqiCtrl->faqiFuTrack;
            paper->trackDot = self->trackDot;
            paper->Fire(target, self);
        });
}

void WeaponPaper::StopAnimAudio() {
    Weapon::StopAnimAudio();
    _chargeSource = nullptr;
}

void WeaponPaper::EndAttack() {
    waitAttack = waitCombe = maxCharge = false;
    attackCount = 0;
    attackType = AttackType::None;
    norAtkExpend = combeAtkExpend = chargeAtkExpend = 0;
    animator->ResetTrigger("Attack");
    ShowBurning(0);
    if (chargeEffect) chargeEffect->sceneObject().SetActive(false);
    player->RemoveStation(PlayerStation::WaitingAttack);
}

void WeaponPaper::OnAnimStateEnter(const std::string& stateName) {
    Weapon::OnAnimStateEnter(stateName);
    if (stateName == "CombeAttack") waitCombe = false;
    if (stateName == "NorIdle" || stateName == "AttackEnd" || stateName == "Dodge") EndAttack();
}
