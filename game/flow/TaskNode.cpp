/*
 * Matches events against the conditions of nodes, finds the player's creator and flash points
 * through the node's parent, and says under which file, group and key a node's state is stored.
 */
#include "game/flow/TaskNode.h"

#include "game/data/SaveStore.h"
#include "game/flow/BattleKeys.h"
#include "game/flow/NodeParent.h"

// One fitting condition is enough, but its arguments must be equal in number, order and text.
bool TaskPredicate::Holds(PredicateType predicate, const std::vector<std::string>& args) const {
    if (predicate == PredicateType::AlwayTrue) return true;
    if (predicate == PredicateType::AlwayFalse) return false;
    for (auto& item : enterPredicate)
        if (item.predicate == predicate && item.arg == args) return true;
    return false;
}

// When several nodes fit, the order of nextNode decides. The station of the returned node is left
// alone.
Ref<NodeBase> TaskNode::TryGetNextNode(PredicateType predicate, const std::vector<std::string>& args) {
    for (auto& next : nextNode) {
        if (!next->IsSuccess(predicate, args)) continue;
        CompleteNode();
        return next;
    }
    return {};
}

Ref<PlayerCreator> TaskNode::playerCreator() const {
    return nodeParent ? nodeParent->playerCreator() : Ref<PlayerCreator>();
}

Ref<Transform> TaskNode::GetPlayerFlashPoint(int index) const {
    auto creator = playerCreator();
    if (!creator) return {};
    if (index < 0 || index >= int(creator->flashPoints.size())) {
        Log::Error("node ", name, " has no flash point ", index);
        return {};
    }
    return creator->flashPoints[index];
}

std::string TaskNode::localFileName() const {
    return SaveStore::savePath;
}
OptionalText TaskNode::localGroup() const {
    return SaveKey::NodeGroup;
}
// The id alone tells the records of two nodes apart.
OptionalText TaskNode::localUid() const {
    return SaveKey::Node + std::to_string(id);
}

// Searched until one is found, then kept.
const Ref<PlayerCreator>& NodeParent::playerCreator() {
    if (!creator) creator = sceneObject().GetComponentInChildren<PlayerCreator>(true);
    return creator;
}
