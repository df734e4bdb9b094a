#include "game/player/weapons/WeaponPaper.h"

#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/space/MaskLayer.h"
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

float WeaponPaper::ReservedEnergy() const {
    return IsPending() ? Cost() : 0;
}

bool WeaponPaper::CanPay() const {
    return attackExpend <= player->energy - ReservedEnergy();
}

void WeaponPaper::TellPoor() const {
    EventCenter::Dispatch(Events::ShowTextTip, TextTipType::Energy);
}

bool WeaponPaper::CanCharge() const {
    return (canCharge || Weapon::CanCharge()) && player->energy >= 2 * attackExpend;
}

void WeaponPaper::OnFrame() {
    Weapon::OnFrame();
    AimCheck(weaponAttribute.RangeRate);
}

void WeaponPaper::OnCharge(float seconds) {
    if (!std::exchange(isBurning, true)) PlayAudio(startChargeAudio);
    ShowBurning(Clamp01((seconds - fuAnimTime) / 0.125f));
    if (!charged) return;
    if (!_chargeSource)
        _chargeSource = AudioManager::Play(chargeAudio, *firePoint, AudioFlag::Loop, AudioGroup());
    if (!chargeEffect) return;
    chargeEffect->sceneObject().SetActive(true);
    if (seconds < scaleEffectTime || chargeEffect->isMax) return;
    chargeEffect->MaxCharge();
    PlayAudio(maxChargeAudio);
}

void WeaponPaper::OnLetGo() {
    StopAnimAudio();
    if (charged) PlayAudio(endChargeAudio);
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
    if (!Lands()) return;
    Weapon::Attack();
    auto part = isSeenComing ? aimMonster.As<IMonsterPart>() : Ref<IMonsterPart>();
    if (part && part->owner()) part->owner()->AimMonster();
    if (chargeEffect) chargeEffect->sceneObject().SetActive(false);
    ShowBurning(0);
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
        attackEffectPath, {}, [self = Ref<WeaponPaper>(this), target](const Ref<WeaponFuAttackNor>& paper) {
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

void WeaponPaper::EndSwing() {
    Weapon::EndSwing();
    isBurning = false;
    ShowBurning(0);
    if (chargeEffect) chargeEffect->sceneObject().SetActive(false);
}
