/*
 * Looks for the owner's targets on every fifth update and keeps onViewTarget in step with what it
 * sees. OnUpdate puts each target to SeeTarget, which wants it inside a sight and with a free ray
 * to it; AddToTarget and RemoveFromTarget then raise the event and change the list. The owner is
 * looked up on creation, and without one that can see no target is tested.
 */
#include "framework/kit/AgentSee.h"

#include <algorithm>

#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Physics.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/space/MaskLayer.h"

namespace Module {

AgentSee::AgentSee() : AgentSensor(MaskLayer::obstacal | Layers::Mask({"Cloth"})) {}

void AgentSee::OnCreated() {
    owner = sceneObject().GetComponentInParent<ISee>();
}

bool AgentSee::isBlind() const {
    return _isBlind && std::any_of(includeSights.begin(), includeSights.end(),
                                   [](auto& sight) { return sight->isBlind(); });
}

bool AgentSee::ContainPoint(int index, const Vector3& point) const {
    return index >= 0 && index < int(includeSights.size()) &&
           includeSights[size_t(index)]->ContainPoint(point);
}

bool AgentSee::SeeTarget(const Ref<ISensorTarget>& target) const {
    Vector3 from = center(), to = target->transform().position(), way = to - from;
    if (!ContainPoint(to)) return false;
    RaycastHit hit;
    // The ray runs 0.1 past the target's position, so a collider of these layers just behind the
    // point hides it too.
    bool hidden =
        Physics::Raycast({from, way.Normalized()}, way.Length() + 0.1f, hit, layerMask, Triggers::Pass);
    if (isLog)
        GameDebug::DrawLine(from, hidden ? hit.point : to, hidden ? Color{1, 0, 0} : Color{0, 1, 0}, 0.1f);
    if (!hidden) onSenserTarget(target);
    return !hidden;
}

void AgentSee::AddToTarget(const Ref<ISensorTarget>& target) {
    // Listeners hear of a newcomer before it is in onViewTarget, and of a loss while it is still
    // there.
    onFousTarget(target);
    onViewTarget.push_back(target);
}
void AgentSee::RemoveFromTarget(const Ref<ISensorTarget>& target) {
    onLoseTarget(target);
    std::erase(onViewTarget, target);
}

// One loss a round: whoever lost sight of one point of a body may still see the others.
void AgentSee::OnUpdate() {
    if (isLog) DrawGizmos({1, 0.8f, 0.4f});
    triggerCount = (triggerCount + 1) % 5;
    if (triggerCount || !owner || !owner->canSee()) return;
    // Walks a copy, because listeners called in the loop could change the owner's list.
    for (auto& target : std::vector(owner->seeTargetList())) {
        bool known = std::find(onViewTarget.begin(), onViewTarget.end(), target) != onViewTarget.end();
        if (target && target->isSenserable() && SeeTarget(target)) {
            if (!known) AddToTarget(target);
        } else if (known) {
            return RemoveFromTarget(target);
        }
    }
    // Catches entries that the owner no longer lists and the loop therefore didn't meet. At most
    // one goes each round, without onLoseTarget.
    auto gone = std::find_if(onViewTarget.begin(), onViewTarget.end(),
                             [](auto& target) { return !target || !target->isSenserable(); });
    if (gone != onViewTarget.end()) onViewTarget.erase(gone);
}

}  // namespace Module
