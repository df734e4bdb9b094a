#include "game/props/LookPoint.h"

#include "engine/physics/Collider.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/PhysicsTools.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"
#include "game/player/IBattlePlayer.h"
#include "game/props/PropsBase.h"
#include "game/props/PropsCtrl.h"
#include "game/props/things/SimpleProps.h"

void LookPoint::OnFrame() {
    auto camera = AboveFlow::playerCamera();
    if (!target || !camera) return CloseInteractionNode();
    auto& eye = camera->transform();
    Vector3 toEye = eye.position() - position();
    isCircle = true;
    isForward = Vector3::Dot(toEye, eye.forward()) <= 0 || IsUnderfoot();
    currInterDistance = toEye.Length();
    auto& player = IBattlePlayer::current;
    if (currInterDistance >= circleDistance * distanceFix || (player && player->isDead()))
        return CloseInteractionNode();
    inCamera = IsInVisiable(1) || camera->Sees(position(), 0.3f);  // what lies at one's feet counts, too
    if (!canInteractive() || !RayPlayer(eye.position())) return CloseInteractionNode();
    OpenInteractionNode();
    if (uiNode) isCircle = !IsInVisiable(1);
}

bool LookPoint::IsAtHand(float k) const {
    auto camera = AboveFlow::playerCamera();
    return camera && Flat(position() - camera->transform().position()).Length() < 0.8f * k;
}

// Steeper below his eyes than his neck bends, which is 60 degrees. In a fight his key is for who stands
// before him, unless he looks down.
bool LookPoint::IsUnderfoot() const {
    constexpr float widest = 0.7f;  // metres
    if (IBattlePlayer::current && IBattlePlayer::current->condition().isFighting) return false;
    auto camera = AboveFlow::playerCamera();
    Vector3 way = camera ? position() - camera->transform().position() : Vector3();
    return Flat(way).Length() < std::min(-way.y * 0.5f, widest);
}

// He looks ahead over what lies low, and not past what lies beside it.
float LookPoint::Aside() const {
    auto camera = AboveFlow::playerCamera();
    if (!camera) return 0;
    constexpr float steepest = 60;
    auto& eye = camera->transform();
    Vector3 way = position() - eye.position(), ahead = Flat(eye.forward()).Normalized();
    auto steepness = [](const Vector3& look) { return std::atan2(-look.y, Flat(look).Length()) * toDegrees; };
    auto look = [&](float down) {
        return ahead * std::cos(down * toRadians) - Vector3::up * std::sin(down * toRadians);
    };
    float gaze = steepness(eye.forward());
    if (IsUnderfoot())  // of several, the one below him
        return std::abs(steepest - gaze) / 2 + 10 * Flat(way).Length();
    return Vector3::Angle(way, look(gaze + std::max(0.0f, steepness(way) - gaze) / 2));
}

// A second tap, when the first has begun a scene, is none.
bool LookPoint::Interactive() {
    return target && !UICommpont::isFreezed() && target->Interactive(false);
}

bool LookPoint::CanInteractive() {
    auto prop = target.As<PropsBase>();
    if (prop && !prop->ContainStation(canInteractiveStation)) return false;
    if (!inCamera || !isForward || !target->canInteractive()) return false;
    auto camera = AboveFlow::playerCamera();
    isLookAtPlayer =
        camera && Vector3::Dot(camera->transform().position() - position(), transform().forward()) > 0;
    return !forwardShow || isLookAtPlayer;
}

bool LookPoint::IsInVisiable(float k) {
    auto camera = AboveFlow::playerCamera();
    if (!camera) {
        currInterDistance = 0;
        return false;
    }
    if (currInterDistance >= reach() * k) return false;
    return IsAtHand(k) || Vector3::Angle(Flat(position() - camera->transform().position()),
                                         Flat(camera->transform().forward())) < interactiveAngle * k;
}

bool LookPoint::IsOwn(const Collider& collider) const {
    return collider.sceneObject().IsPartOf(target->gameObject());
}

bool LookPoint::RayPlayer(const Vector3& eye) {
    Vector3 way = eye - position();
    int count =
        Physics::RaycastAll({position(), way.Normalized()}, std::min(way.Length(), 50.0f), hitBuffer.data(),
                            int(hitBuffer.size()), MaskLayer::LookPointBlock, Triggers::Pass);
    std::sort(hitBuffer.begin(), hitBuffer.begin() + count,
              [](auto& a, auto& b) { return PhysicsTools::SortRayCastHit(a, b) < 0; });
    for (int i = 0; i < count; i++) {
        auto& collider = hitBuffer[i].collider;
        if (!collider || IsOwn(*collider)) continue;
        return collider->sceneObject().layer == MaskLayer::Playerlayer;
    }
    return true;
}

void LookPoint::OpenInteractionNode() {
    if (uiNode || isLoadNode || PropsCtrl::onShowLookPoint.Empty()) return;
    isLoadNode = true;
    // Its page may have large pictures of its own, and a press is to be answered at once.
    if (auto prop = target.As<OnlyInteractiveOpenUI>()) UIController::Get(prop->OpenUIName)->Prepare();
    PropsCtrl::OnShowLookPoint(true, this, [self = Ref<LookPoint>(this)] {
        if (self) self->isLoadNode = false;
    });
}

void LookPoint::CloseInteractionNode() {
    isLoadNode = false;  // one that is still to come is not wanted any more
    if (!uiNode) return;
    PropsCtrl::OnShowLookPoint(false, this, nullptr);
    ObjectPool::ReturnToPool(uiNode.Get());
    uiNode = {};
}
