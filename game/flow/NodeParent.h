#pragma once

#include "game/flow/PlayerCreator.h"
#include "game/flow/TaskNode.h"

// The root of what a task node puts into the level.
class NodeParent : public Component {
    LAMPLIT_OBJECT(NodeParent, (Component))

public:
    Ref<TaskNode> node;
    const Ref<PlayerCreator>& playerCreator();  // absent when the node has none

private:
    Ref<PlayerCreator> creator;
};
