#include "game/player/weapons/WeaponSword.h"

#include "engine/math/Scalar.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/kit/EffectPlay.h"
#include "game/player/Player.h"
#include "game/player/cameras/GameCameraCtrl.h"

constexpr float swingStep = 1 / 240.0f;  // seconds of the clip

void WeaponSwordChargeEffect::Show() {
    _time = 0;
    isShow = true;
    if (chargeEffect) chargeEffect->SetActive(true);
}

void WeaponSwordChargeEffect::OnFrame() {
    if (isShow && (_time += TimeHelper::deltaTime()) >= lifeTime) OnDisabled();
}

void WeaponSwordChargeEffect::OnDisabled() {
    isShow = false;
    if (chargeEffect) chargeEffect->SetActive(false);
}

void WeaponSword::Init(const Ref<Player>& owner, bool readData) {
    Weapon::Init(owner, readData);
    LearnSwings();
}

void WeaponSword::LearnSwings() {
    std::vector<Ref<Transform>> points;
    for (auto& point : hitPointRoot->sceneObject().children())
        if (int(points.size()) < hitPiontCount) points.emplace_back(point->transform());

    auto controller = animator->controller;
    for (auto& state : controller->layers[0].states) {
        if (state.motions.size() != 1) continue;
        auto& clip = *state.motions[0].clip;
        auto when = [&](const char* operation) {
            for (auto& event : clip.events)
                if (event.operation == operation) return event.time;
            return -1.0f;
        };
        float begin = when("MeleeAttackStart"), end = when("MeleeAttackEnd");
        if (begin < 0 || end <= begin) continue;
        Swing& learned = swings[state.name];
        learned = {begin, clip.length, {}};
        for (float time = begin; time <= end; time += swingStep) {
            animator->Play(state.name, 0, time / clip.length);
            animator->Apply();
            auto& places = learned.way.emplace_back();
            for (auto& point : points) places.push_back(transform().InverseTransformPoint(point->position()));
        }
    }
    // Nothing of this is left to be played.
    animator->controller = nullptr;
    animator->Apply();
    animator->controller = controller;
}

void WeaponSword::OnFrame() {
    Weapon::OnFrame();
    AimCheck(reach);
    stuck = std::max(stuck - TimeHelper::unscaledDeltaTime(), 0.0f);
    animator->speed = stuck > 0 ? 0.12f : 1;
}

// One sees how strong it is by now, and hears when it is full.
void WeaponSword::OnCharge(float) {
    Glow(0.04f + 0.16f * charge);
    if (charge < 1 || std::exchange(isFull, true)) return;
    if (fullCharge) fullCharge->Show();
    PlayAudio(GetAuioName("full"));
}

// After the hand has moved.
void WeaponSword::OnAfterFrame() {
    if (!swing.empty()) AttackCheck(false);
}

void WeaponSword::OnSwing() {
    if (!isWeak) player->ChangeStrength(-Cost());
}

void WeaponSword::MeleeAttackStart(const AnimationEvent& event) {
    if (!Lands()) return;
    atkAudio = false;
    swing = event.clip;
    swung = 0;
    lastEyes = transform().position();
    lastLook = transform().rotation();
    hurtObjs.clear();
    hurtMonster.clear();
    if (rim && isFull) rim->ShowMaxEffect();
    if (!charged && attackCount <= int(jianqiEffect.size()))
        if (auto& effect = jianqiEffect[size_t(attackCount - 1)]) effect->SetActive(true);
    Attack();
}

void WeaponSword::MeleeAttackEnd() {
    if (!swing.empty()) AttackCheck(true);
    swing.clear();
}

void WeaponSword::AttackCheck(bool toItsEnd) {
    if (!player->IsAlive()) return;
    auto& [begin, length, way] = swings[swing];
    auto state = animator->isInTransition() && animator->nextState().IsName(swing) ? animator->nextState()
                                                                                   : animator->currentState();
    size_t until = way.size();
    if (!toItsEnd && state.IsName(swing)) {
        float gone = state.normalizedTime * length - begin;
        until = std::min(until, size_t(std::max(gone / swingStep, 0.0f)) + 1);
    }
    Vector3 eyes = transform().position();
    Quaternion look = transform().rotation();
    // Whoever turns meanwhile draws the blade along.
    for (size_t first = swung; swung < until; swung++) {
        float part = float(swung - first + 1) / float(until - first);
        Vector3 from = Vector3::Lerp(lastEyes, eyes, part);
        Quaternion turn = Quaternion::Slerp(lastLook, look, part);
        for (auto& point : way[swung]) Cut({from, (turn * point).Normalized()});
    }
    lastEyes = eyes;
    lastLook = look;
}

// A look fits through the gap beside a closed door, a blade doesn't.
static bool IsBesideDoor(const Ray& way) {
    constexpr float breadth = 0.03f;
    RaycastHit wall;
    return Physics::SphereCast({way.origin, way.direction.Normalized()}, breadth, way.direction.Length(),
                               wall, MaskLayer::obstacal);
}

void WeaponSword::Cut(const Ray& ray) {
    RaycastHit hit;
    if (!Physics::Raycast(ray, reach, hit, MaskLayer::PlayerShot)) return;
    if (ExtendUtil::Contains(hurtObjs, hit.collider)) return;
    auto target = hit.collider->sceneObject().GetComponent<IHurtObject>();
    if (target.As<IMonsterPart>() && IsBesideDoor({ray.origin, hit.point - ray.origin})) return;
    if (!target && (hit.point - ray.origin).Length() > sceneryReach) return;
    hurtObjs.push_back(hit.collider);
    if (auto part = target.As<IMonsterPart>()) {
        if (ExtendUtil::Contains(hurtMonster, part->owner())) return;
        hurtMonster.push_back(part->owner());
        // Of its parts the one that the player looks at takes it, or every cut from above would be for the
        // head.
        if (auto aimed = aimMonster.As<IMonsterPart>(); aimed && aimed->owner() == part->owner())
            return Hit(hits, aimed.As<IHurtObject>());
    }
    Hit(hit, target);
}

void WeaponSword::Hit(const RaycastHit& hit, const Ref<IHurtObject>& target) {
    bool isMeat = target && target->hurtMaterial() == Hurtmaterial::Meat;
    Vector3 outward = Quaternion::LookRotation(hit.normal).EulerAngles();
    if (isMeat)
        EffectPlay::Play("Hit_routi", Ref(hit.collider->transform()), hit.point, outward, 1);
    else
        EffectPlay::Play("Hit_qiangti", hit.point, outward);
    if (!std::exchange(atkAudio, true)) PlayAudio(GetAuioName(isMeat ? "hitMeat" : "hitObj"), hit.point);
    if (!target) return;
    if (Strike(target, hit.point, firePoint->position(), charge)) FeelHit(1 + charge);
}

// The blade is held up for an instant, and the arm shakes.
void WeaponSword::FeelHit(float strength) {
    stuck = 0.05f * strength;
    if (player->cameraCtrl) player->cameraCtrl->ShakeCamera(0.09f * strength, 0.008f * strength);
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

void WeaponSword::EndSwing() {
    Weapon::EndSwing();
    swing.clear();
    stuck = 0;
    isFull = false;
    if (rim) rim->Reset();
    Glow(0);
    for (auto& effect : jianqiEffect)
        if (effect) effect->SetActive(false);
}
