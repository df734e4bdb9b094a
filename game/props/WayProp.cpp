#include "game/props/WayProp.h"

#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"

void WayProp::OnStart() {
    node = sceneObject().GetComponentInParent<NodeParent>();
    if (lookPoint) lookPoint->onInteractive.Add({this, &WayProp::Interactive});
}

// All nodes' objects stand in the level from its beginning; each counts only in its own.
bool WayProp::isReached() const {
    auto eye = AboveFlow::playerCamera();
    if (!eye || !node || !(node->node == BattleController::currNode())) return false;
    return (eye->transform().position() - transform().position()).Length() <= reach;
}

void WayProp::OnFrame() {
    bool near = isReached();
    if (!lookPoint && near) return Interactive();
    if (lookPoint && near != lookPoint->isNear) lookPoint->Reach(near);
}

void WayProp::Interactive() {
    BattleController::TryNextNode(PredicateType::Intaractive, {std::to_string(creatorId)});
}
