#include "game/player/weapons/WeaponFuAttack.h"

#include "engine/physics/Collider.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/EffectPlay.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"

constexpr float warning = 0.3f;  // seconds from where one sees it until it hurts

void WeaponFuAttack::Fire(const Vector3&, const Ref<Weapon>& thrower) {
    weapon = thrower;
    Player::player->ChangeEnergy(-cost * thrower->attackExpend);
}

void WeaponFuAttack::OnDestroyed() {
    Async::StopAsync(this);
}

bool WeaponFuAttack::IsOver() const {
    return !weapon || !Player::player;
}

static Ref<IHurtObject> BodyOf(const IMonster& monster) {
    Ref<IHurtObject> body;
    for (auto& part : monster.sceneObject().GetComponentsInChildren<IMonsterPart>()) {
        auto hurt = part.As<IHurtObject>();
        if (hurt && (!body || part->partType() == MonsterPartType::Body)) body = hurt;
    }
    return body;
}

void WeaponFuAttack::StrikeMonsters(const std::function<bool(const IMonster&)>& isThere) {
    if (IsOver()) return;
    weapon->HitSomething(transform().position());
    for (auto& monster : IMonsterCtrl::Living()) {
        if (!monster || !isThere(*monster)) continue;  // another one's end may have taken it along
        if (auto body = BodyOf(*monster))
            weapon->Strike(body, body->transform().position(), transform().position(), 1);
    }
}

void WeaponFuAttack::SetOut(const Vector3& target) {
    transform().rotation(Quaternion::LookRotation(target - transform().position()));
    lastPlace = Player::player->evCamera->transform().position();
}

std::vector<Ref<Collider>> WeaponFuAttack::Fly(float distance, const Vector3& size) {
    Vector3 here = transform().position() + transform().forward() * distance, way = here - lastPlace;
    transform().position(here);
    Vector3 middle = lastPlace + way * 0.5f;
    lastPlace = here;
    return Physics::OverlapBox(middle, size + Vector3{0, 0, way.Length()}, Quaternion::LookRotation(way),
                               MaskLayer::PlayerShot);
}

void WeaponFuAttackHuo::Fire(const Vector3& target, const Ref<Weapon>& thrower) {
    WeaponFuAttack::Fire(target, thrower);
    SetOut(target);
    if (trailObj) trailObj->SetActive(true);
    _flyTime = 0;
    _playing = true;
}

void WeaponFuAttackHuo::OnAfterFrame() {
    if (!_playing) return;
    float seconds = TimeHelper::deltaTime();
    if (seconds <= 0) return;
    if (!Fly(speed * seconds, size).empty() || (_flyTime += seconds) >= lifeTime) Burst();
}

Method WeaponFuAttackHuo::Burst() {
    _playing = false;
    if (trailObj) trailObj->SetActive(false);
    if (effectTrans) {
        float scale = damageRange / scaleK;
        effectTrans->localScale({scale, scale, scale});
        effectTrans->sceneObject().SetActive(true);
    }
    AudioManager::Play(boomAudio, transform().position());
    co_await Async::WaitforSeconds(warning, this);
    StrikeMonsters([this](const IMonster& monster) {
        return Vector3::Distance(monster.transform().position(), transform().position()) <= damageRange / 2;
    });
    co_await Async::WaitforSeconds(boomLiftTime - warning, this);
    ObjectPool::ReturnToPool(this);
}

void WeaponFuAttackHuo::ReturnToPool() {
    _playing = false;
    if (trailObj) trailObj->SetActive(false);
    if (effectTrans) effectTrans->sceneObject().SetActive(false);
}

void WeaponFuAttackBing::Fire(const Vector3& target, const Ref<Weapon>& thrower) {
    WeaponFuAttack::Fire(target, thrower);
    if (!attackVolume)
        attackVolume =
            New<ConicalEyeSight>(transform(), volumeFarDis, volumeNearDis, volumeAngle, volumeAspect);
    if (effectTrans && effectDis != 0) effectTrans->localPosition({0, 0, effectDis});
    Freeze();
}

Method WeaponFuAttackBing::Freeze() {
    co_await Async::WaitforSeconds(warning, this);
    StrikeMonsters([this](const IMonster& monster) {
        return attackVolume->ContainPoint(monster.transform().position());
    });
    co_await Async::WaitforSeconds(liftTime - warning, this);
    ObjectPool::ReturnToPool(this);
}

void WeaponFuAttackDian::Fire(const Vector3& target, const Ref<Weapon>& thrower) {
    WeaponFuAttack::Fire(target, thrower);
    hitObjs.clear();
    Strikes();
}

Method WeaponFuAttackDian::Strikes() {
    float left = liftTime;
    std::vector<Vector3> places;
    for (auto& point : points) {
        Vector3 place = transform().TransformPoint(point);
        RaycastHit ground;
        if (Physics::Raycast({place + Vector3{0, downDis, 0}, {0, -1, 0}}, downDis + 20, ground,
                             MaskLayer::obstacal))
            place = ground.point;
        places.push_back(place);
    }
    for (auto& place : places) {
        EffectPlay::Play(effectPrefab, place, {});
        AttackCheck(place);
        left -= attackDelay;
        co_await Async::WaitforSeconds(attackDelay, this);
    }
    if (left > 0) co_await Async::WaitforSeconds(left, this);
    ObjectPool::ReturnToPool(this);
}

void WeaponFuAttackDian::AttackCheck(const Vector3& place) {
    if (IsOver()) return;
    weapon->HitSomething(place);
    for (auto& collider : Physics::OverlapSphere(place, damgeRange / 2, MaskLayer::PlayerShot)) {
        auto target = collider ? collider->sceneObject().GetComponent<IHurtObject>() : Ref<IHurtObject>();
        if (!target) continue;
        auto part = target.As<IMonsterPart>();
        if (part && ExtendUtil::Contains(hitObjs, part->owner())) continue;
        if (weapon->Strike(target, target->transform().position(), transform().position(), part ? 1 : 0) &&
            part)
            hitObjs.push_back(part->owner());
    }
}

void WeaponFuPaperJian::Fire(const Vector3& target, const Ref<Weapon>& thrower) {
    WeaponFuAttack::Fire(target, thrower);
    auto& body = Player::player->transform();
    if (!attackEffect.empty())
        EffectPlay::Play(attackEffect, body.TransformPoint(damageBound.center), body.eulerAngles());
    Bounds zone{damageBound.center, damageBound.size};
    StrikeMonsters([&](const IMonster& monster) {
        return zone.Contains(body.InverseTransformPoint(monster.targetPoint()));
    });
}

void WeaponFuPaperTS::Fire(const Vector3& target, const Ref<Weapon>& thrower) {
    WeaponFuAttack::Fire(target, thrower);
    SetOut(target);
    if (trailObj) trailObj->SetActive(true);
    hitMonsters.clear();
    flyTime = 0;
    flying = true;
}

void WeaponFuPaperTS::OnAfterFrame() {
    if (!flying || IsOver()) return;
    float seconds = TimeHelper::deltaTime();
    if (seconds <= 0) return;
    bool ends = (flyTime += seconds) >= lifeTime;
    for (auto& collider : Fly(speed * seconds, size))
        if (collider) ends = Strike(*collider) || ends;
    if (ends) Burst();
}

bool WeaponFuPaperTS::Strike(const Collider& touched) {
    auto target = touched.sceneObject().GetComponent<IHurtObject>();
    auto part = target.As<IMonsterPart>();
    if (!part) {
        if (target) weapon->Strike(target, touched.transform().position(), transform().position());
        return true;
    }
    if (!ExtendUtil::Contains(hitMonsters, part->owner()) &&
        weapon->Strike(target, touched.transform().position(), transform().position(), 1))
        hitMonsters.push_back(part->owner());
    return hitMonsterDestory;
}

Method WeaponFuPaperTS::Burst() {
    flying = false;
    weapon->HitSomething(transform().position());
    if (boomEffect) {
        if (trailObj) trailObj->SetActive(false);
        boomEffect->SetActive(true);
        co_await Async::WaitforSeconds(boomLiftTime, this);
    }
    ObjectPool::ReturnToPool(this);
}

void WeaponFuPaperTS::ReturnToPool() {
    flying = false;
    if (boomEffect) boomEffect->SetActive(false);
}
