#pragma once

#include <string>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/flow/BattleTypes.h"

// One kind of event with exactly these arguments.
struct TaskPredicataItem {
    LAMPLIT_DESCRIBE(TaskPredicataItem, (), predicate, arg)
    PredicateType predicate = PredicateType::AlwayFalse;
    std::vector<std::string> arg;
};

// Holds for an event that any of its items names.
struct TaskPredicate {
    LAMPLIT_DESCRIBE(TaskPredicate, (), tag, enterPredicate)
    std::string tag;  // for the level's designers
    std::vector<TaskPredicataItem> enterPredicate;
    bool Holds(PredicateType predicate, const std::vector<std::string>& args) const;
};

// A point of a mission's graph, written as {"class": "TaskNode", "name": "Lane", "outPort": ["Court"], …}.
class NodeBase : public Object {
    LAMPLIT_OBJECT(NodeBase, (), name, outPort)

public:
    std::string name;
    std::vector<std::string> outPort;     // names of the nodes that follow
    std::vector<Ref<NodeBase>> nextNode;  // the same, once the graph is loaded

    virtual const TaskPredicate* entry() const { return nullptr; }  // what leads here
    virtual bool IsFail(PredicateType, const std::vector<std::string>&) const { return false; }
    virtual bool IsSuccess(PredicateType, const std::vector<std::string>&) const { return false; }
};

class TaskStart : public NodeBase {
    LAMPLIT_OBJECT(TaskStart, (NodeBase))
};

class TaskEnd : public NodeBase {
    LAMPLIT_OBJECT(TaskEnd, (NodeBase), taskPredicate)

public:
    TaskPredicate taskPredicate;
    const TaskPredicate* entry() const override { return &taskPredicate; }
    bool IsSuccess(PredicateType predicate, const std::vector<std::string>& args) const override {
        return taskPredicate.Holds(predicate, args);
    }
};
