#include "game/props/WayProp.h"

#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"

void WayProp::OnStart() {
    node = sceneObject().GetComponentInParent<NodeParent>();
    if (lookPoint) lookPoint->onInteractive.Add({this, &WayProp::Interactive});
}

// The objects of all nodes stand in the level all the time, and count only while their own is played.
bool WayProp::isReached() const {
    auto& level = BattleController::ctrlProcedure();
    if (!level || level->isResult || !node || !(node->node == level->currentNode)) return false;
    auto eye = AboveFlow::playerCamera();
    if (!eye) return false;
    return (eye->transform().position() - transform().position()).Length() <= reach;
}

void WayProp::OnFrame() {
    bool near = isReached();
    if (!lookPoint && near) return Interactive();
    if (lookPoint && near != lookPoint->isNear) lookPoint->Reach(near);
}

void WayProp::Interactive() {
    if (opening) opening->Play();
    BattleController::TryNextNode(PredicateType::Intaractive, {std::to_string(creatorId)});
}
