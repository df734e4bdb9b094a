#include "game/player/weapons/WeaponSword.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "framework/core/EventKeys.h"
#include "framework/core/ExtendLists.h"
#include "framework/core/MaskLayer.h"
#include "framework/kit/EffectPlay.h"
#include "game/player/Player.h"

void WeaponSword::Init(const Ref<Player>& owner, bool readData) {
    Weapon::Init(owner, readData);
    _hitTransInfos.clear();
    for (auto& point : hitPointRoot->sceneObject().children())
        if (int(_hitTransInfos.size()) < hitPiontCount) _hitTransInfos.push_back({point->transform(), {}});
}

void WeaponSword::AttackBtnUp() {
    if (!std::exchange(attackBtnDown, false)) return;
    if (!waitAttack) {
        waitAttack = true;
        if (attackType != AttackType::ChargeAttack) return PlayAttackAnim(AttackType::NormalAttak);
        damageRatio = Clamp01((float(Time::sinceStart()) - pressedTime - chargeAttack) / maxChargeTime);
        PlayAttackAnim(AttackType::ChargeAttack);
    } else if (attackType != AttackType::ChargeAttack && attackCount > 0 &&
               animator->currentState().IsTag("CombeAttack")) {
        PlayAttackAnim(AttackType::CombeAttack);
    }
}

void WeaponSword::PlayAttackAnim(AttackType type) {
    attackType = type;
    if (!weakAttack)
        player->ChangeStrength(type == AttackType::ChargeAttack ? -2 * attackExpend : -attackExpend);
    if (type != AttackType::NormalAttak) return animator->SetTrigger("Attack");
    player->AddStation(PlayerStation::MeleeAttack);
    animator->CrossFadeInSeconds("NorAttack0", 0.1f);
}

void WeaponSword::OnFrame() {
    Weapon::OnFrame();
    if (!attackBtnDown || !player->canCharge || attackType != AttackType::None) return;
    if (float(Time::sinceStart()) - pressedTime < chargeAttack) return;
    attackType = AttackType::ChargeAttack;
    player->AddStation(PlayerStation::MeleeAttack);
    animator->CrossFadeInSeconds("ChargeAttack", 0.1f);
    Glow(0.35f);
}

// After the hand has moved.
void WeaponSword::OnAfterFrame() {
    if (needCheckAttack) AttackCheck();
}

void WeaponSword::MeleeAttackStart() {
    if (!waitAttack) return;  // a swing that was broken off and only fades
    atkAudio = false;
    for (auto& point : _hitTransInfos) point.lastPos = point.trans->position();
    hurtObjs.clear();
    animator->ResetTrigger("Attack");
    needCheckAttack = true;
    if (attackType != AttackType::ChargeAttack && attackCount < int(jianqiEffect.size()))
        if (auto& effect = jianqiEffect[size_t(attackCount)]) effect->SetActive(true);
    attackCount++;
}

void WeaponSword::MeleeAttackEnd() {
    if (needCheckAttack) AttackCheck();  // the rest of the way
    needCheckAttack = false;
}

void WeaponSword::AttackCheck() {
    if (!player->IsAlive() || _hitTransInfos.empty()) return;
    auto cut = [this](const Vector3& from, const Vector3& to) {
        RaycastHit hit;
        Vector3 way = to - from;
        if (Physics::Raycast({from, way.Normalized()}, way.Length(), hit, MaskLayer::PlayerShot)) Hit(hit);
    };
    for (auto& point : _hitTransInfos) {
        Vector3 from = std::exchange(point.lastPos, point.trans->position());
        cut(from, point.lastPos);
    }
    // What stands right before the eyes has the whole blade inside, and a ray from there would miss it.
    cut(player->evCamera->transform().position(), _hitTransInfos[_hitTransInfos.size() / 2].lastPos);
}

void WeaponSword::Hit(const RaycastHit& hit) {
    if (ExtendUtil::Contains(hurtObjs, hit.collider)) return;
    hurtObjs.push_back(hit.collider);
    auto& struck = hit.collider->sceneObject();
    auto target = struck.GetComponent<IHurtObject>();
    EffectPlay::Play("Hit_qiangti", hit.point, Quaternion::LookRotation(hit.normal).EulerAngles());
    if (!std::exchange(atkAudio, true)) {
        bool isMeat = target && target->hurtMaterial() == Hurtmaterial::Meat;
        PlayAudio(GetAuioName(isMeat ? "hitMeat" : "hitObj"), hit.point);
    }
    if (!target) return;

    Damage record = player->CreateDamage(*this, target, false);
    record.hitPoint = hit.point;
    record.dir = hit.point - firePoint->position();
    if (attackType == AttackType::ChargeAttack && weaponArgs) {
        auto scale = [this](float& value, float factor) { value *= 1 + damageRatio * (factor - 1); };
        scale(record.damage, weaponArgs->attackValue);
        scale(record.lagDamage, weaponArgs->paralysisValue);
        scale(record.ripDamage, weaponArgs->flawValue);
        scale(record.fireValue, weaponArgs->fireDebuffValue);
        scale(record.electicValue, weaponArgs->thunderDebuffValue);
        scale(record.iceValue, weaponArgs->iceDebuffValue);
    }
    record.damage = std::ceil(record.damage);
    target->OnHurt(player, record);
    if (struck.GetComponent<IAimObject>())
        EventCenter::Dispatch(Events::HitMonster, true, Ref<MonsterPart>());
}

void WeaponSword::AttackAudio(const std::string& key) {
    PlayAudio(GetAuioName(key));
}

std::string WeaponSword::GetAuioName(const std::string& key) const {
    for (auto& audio : atkAudios)
        if (audio.key == key) return audio.audioName;
    return "";
}

void WeaponSword::Glow(float strength) {
    if (handeRender) handeRender->flash = strength;
}

void WeaponSword::ResetState() {
    waitAttack = needCheckAttack = false;
    attackCount = 0;
    attackType = AttackType::None;
    animator->ResetTrigger("Attack");
    Glow(0);
    for (auto& effect : jianqiEffect)
        if (effect) effect->SetActive(false);
}

void WeaponSword::EndAttack() {
    ResetState();
    player->RemoveStation(PlayerStation::MeleeAttack);
}

// While the sword comes back, a tap already begins the next chain: what ends then is the old one alone.
void WeaponSword::OnAnimStateEnter(const std::string& stateName) {
    Weapon::OnAnimStateEnter(stateName);
    if (stateName == "AttackEnd") ResetState();
    if (stateName == "NorIdle" || stateName == "Dodge") EndAttack();
}

void WeaponSword::OnAnimStateExit(const std::string& stateName) {
    Weapon::OnAnimStateExit(stateName);
    if (stateName == "AttackEnd" && !waitAttack) EndAttack();
}
