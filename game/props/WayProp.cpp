/*
 * Lets the player move the mission on at a way of the current node. A look point is bound to the
 * way at the start; without one, each frame measures the distance to the camera instead.
 */
#include "game/props/WayProp.h"

#include "framework/ui/Language.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"

void WayProp::OnStart() {
    node = sceneObject().GetComponentInParent<NodeParent>();
    if (lookPoint) lookPoint->Init(Ref<InteractiveObject>(this));
}

bool WayProp::isActive() const {
    // Usable only while the level has no result and the way's own node is the current one.
    auto& level = BattleController::ctrlProcedure();
    return level && !level->isResult && node && node->node == level->currentNode;
}

std::string WayProp::tips() const {
    return tipsKey.empty() ? "" : Language::GetContent(tipsKey);
}

void WayProp::OnFrame() {
    if (lookPoint || !isActive()) return;
    auto eye = AboveFlow::playerCamera();
    if (eye && (eye->transform().position() - transform().position()).Length() <= reach) Interactive(false);
}

bool WayProp::Interactive(bool) {
    if (!isActive()) return false;
    if (opening) opening->Play();
    // The id goes as text, as the graph's conditions write it: creatorId 1 becomes "1".
    BattleController::TryNextNode(PredicateType::Intaractive, {std::to_string(creatorId)});
    return true;
}
