#include "game/props/things/Rite.h"

#include "engine/physics/Physics.h"
#include "engine/time/Tween.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "game/player/Player.h"

bool GongProp::CanInteractiveDeep(bool) {
    if (!ContainStation(PropsStation::Locked)) return true;
    EventCenter::Dispatch(Events::piao1, notYet, std::string());
    return false;
}

Damage& GongProp::OnHurt(const Ref<ITarget>&, Damage& damage) {
    if (canInteractive()) Interactive(false);
    return damage;
}

Method GongProp::Sound() {
    swings = true;
    AudioManager::Play("Gong", transform().position());
    Tweens::RotateLocal(*disc, Quaternion::Euler(-24, 0, 0), 0.12f).With(*disc).OnComplete([swung = disc] {
        if (swung) Tweens::RotateLocal(*swung, Quaternion::Euler(0, 0, 0), 1.4f).With(*swung);
    });
    co_await Async::WaitforSeconds(rest, this);
    swings = false;
}

void GuestsProp::OnInitLogical(const LevelAction& action) {
    OnlyReceiveEventProp::OnInitLogical(action);
    Pose();
}

void GuestsProp::OnRunPerformance(const LevelAction& action) {
    OnlyReceiveEventProp::OnRunPerformance(action);
    if (action.logical == RunLogicalName::On) bows = bowTime, seen = 0;
    Pose();
}

void GuestsProp::Pose() {
    for (auto& row : sceneObject().GetComponentsInChildren<Animator>()) {
        row->SetBool("Bow", bows > 0);
        row->SetBool("Over", ContainStation(PropsStation::Locked));
    }
}

bool GuestsProp::Sees() const {
    auto& player = Player::player;
    if (!eye || !player || !player->IsAlive() || player->inTimeline ||
        player->fightState == PlayerFightState::Fight)
        return false;
    Vector3 from = eye->position(), way = player->cameraRoot->position() - from;
    RaycastHit wall;
    return floor.Contains(transform().InverseTransformPoint(player->transform().position())) &&
           !Physics::Raycast({from, way.Normalized()}, way.Length(), wall, MaskLayer::obstacal);
}

void GuestsProp::Notice() {
    constexpr float elsewhere = 4;  // seconds that they look away then
    if (!eye || seen < 0 || !isActive() || ContainStation(PropsStation::Locked)) return;
    seen = -elsewhere;
    creator->TrySendEvent(SendEventCondition::Interactive, {});
}

void GuestsProp::OnFrame() {
    float passed = TimeHelper::deltaTime();
    if (bows > 0 && (bows -= passed) <= 0) Pose();
    if (bows > 0 || !isActive() || ContainStation(PropsStation::Locked)) return;
    if (seen < 0) {
        seen = std::min(0.0f, seen + passed);
    } else if (!Sees()) {
        seen = std::max(0.0f, seen - passed);
    } else if ((seen += passed) >= patience) {
        Notice();
    }
}

Damage& GuestBody::OnHurt(const Ref<ITarget>& source, Damage& damage) {
    auto guests = sceneObject().GetComponentInParent<GuestsProp>();
    if (guests && Player::player->fightState != PlayerFightState::Fight) guests->Notice();
    return PaperBody::OnHurt(source, damage);
}
