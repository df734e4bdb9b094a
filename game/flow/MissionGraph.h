#pragma once

#include "engine/asset/Asset.h"
#include "engine/object/Reader.h"
#include "game/flow/TaskNode.h"

// How a mission goes: "LevelEditor/17001.asset". The order of the nodes and of their connections counts.
class MissionGraph : public Asset {
    LAMPLIT_OBJECT(MissionGraph, (Asset), nodes, partsRandom, lightMap)

public:
    std::vector<Pin<NodeBase>> nodes;
    Vector2 partsRandom;
    std::string lightMap;

    void InitNodeStation(EnterNodeType type);  // connects the nodes; their states as this entry wants them
    void LoadEditor(EnterNodeType type);       // puts the nodes' objects into the battle scene
    Ref<TaskStart> startNode() const;
    // Where play begins or goes on; in the last stretch when only its end is left.
    Ref<TaskNode> GetFirstNode();
    static Ref<TaskNode> GetRunningNode(const std::vector<Ref<NodeBase>>& list);
    Ref<TaskNode> GetNode(int id) const;
    std::vector<Ref<TaskNode>> TaskNodes() const;
};

void ReadValue(Engine::Reader& reader, const Engine::Json& json,
               Engine::Pin<NodeBase>& node);  // of any kind, by its "class"
