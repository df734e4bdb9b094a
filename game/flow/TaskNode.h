#pragma once

#include "engine/asset/Template.h"
#include "framework/data/ISaveStore.h"
#include "game/flow/NodeBase.h"
#include "game/flow/NodeSetting.h"

class NodeParent;
class PlayerCreator;

// A stretch of a level: it is played until an event fits the entry of a following node.
class TaskNode : public NodeBase, public ISaveStore {
    LAMPLIT_OBJECT(TaskNode, (NodeBase), id, nodeSetting, successPredicate, failPredicate, station, mapID,
                   parentPrefab)

public:
    int id = -1;  // unique in its graph
    NodeSetting nodeSetting;
    TaskPredicate successPredicate{"成功条件", {}};  // to enter it
    TaskPredicate failPredicate{"失败条件", {}};     // to lose the level in it
    NodeStation station = NodeStation::Locked;
    std::string mapID;
    Pin<Template> parentPrefab;  // its props, monsters and start point
    Ref<NodeParent> nodeParent;  // made from it

    const TaskPredicate* entry() const override { return &successPredicate; }
    bool IsFail(PredicateType predicate, const std::vector<std::string>& args) const override {
        return failPredicate.Holds(predicate, args);
    }
    bool IsSuccess(PredicateType predicate, const std::vector<std::string>& args) const override {
        return successPredicate.Holds(predicate, args);
    }
    // The first following node that this event opens; this one is then complete.
    Ref<NodeBase> TryGetNextNode(PredicateType predicate, const std::vector<std::string>& args);

    void LockNode() { station = NodeStation::Locked; }
    void RunningNode() { station = NodeStation::Running; }
    void CompleteNode() { station = NodeStation::Complete; }

    Ref<PlayerCreator> playerCreator() const;  // absent when the node has none
    // Where a flash of this number puts the player; absent when the node has no such point.
    Ref<Transform> GetPlayerFlashPoint(int index) const;

    std::string localFileName() const override;
    OptionalText localGroup() const override;
    OptionalText localUid() const override;
    std::string GetWriteDate() override { return EnumName(station); }
};
