#include "game/props/things/WayProp.h"

#include "engine/physics/Physics.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/ui/Language.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/player/IBattlePlayer.h"

void WayProp::OnCreated() {
    if (lookPoint) lookPoint->Init(Ref<InteractiveObject>(this));
}

void WayProp::OnStart() {
    node = sceneObject().GetComponentInParent<NodeParent>();
}

bool WayProp::isActive() const {
    auto& level = BattleController::ctrlProcedure();
    return level && !level->isResult && node && node->node == level->currentNode;
}

std::string WayProp::tips() const {
    return tipsKey.empty() ? "" : Language::GetContent(tipsKey);
}

std::string WayProp::question() const {
    return asks.empty() ? "" : Language::GetContent(asks);
}

std::string WayProp::deed() const {
    return Language::GetContent("3178");
}

void WayProp::OnFrame() {
    if (opening && !isOpen) Open();
    if (!lookPoint && isActive() && IsReached()) Interactive(false);
}

// Also when the level is continued.
void WayProp::Open() {
    isOpen = node && node->node && node->node->station == NodeStation::Complete;
    if (isOpen) opening->Play();
}

// A closed door keeps what lies behind it from beginning. Who falls before it may come to lie with his head
// through it.
bool WayProp::IsReached() const {
    auto eye = AboveFlow::playerCamera();
    auto player = IBattlePlayer::current;
    if (!eye || !player || player->isDead()) return false;
    Vector3 from = eye->transform().position(), way = transform().position() - from;
    RaycastHit wall;
    return way.Length() <= reach &&
           !Physics::Raycast({from, way.Normalized()}, way.Length(), wall, MaskLayer::obstacal);
}

bool WayProp::Interactive(bool) {
    if (!isActive()) return false;
    BattleController::TryNextNode(PredicateType::Intaractive, {std::to_string(creatorId)});
    return true;
}
