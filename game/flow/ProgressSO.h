#pragma once

#include "engine/asset/Asset.h"
#include "game/flow/BattleTypes.h"

LAMPLIT_DEFINE_ENUM(ProgressNextLogic, And, Or)

struct ProgressNode {
    LAMPLIT_DESCRIBE(ProgressNode, (), nextLogic, creatorIdList)
    ProgressNextLogic nextLogic = ProgressNextLogic::And;
    std::vector<int> creatorIdList;
};

struct ProgressOption {
    int index = -1;
};

// A designers' plan of a level: which creators belong to each of its steps.
class ProgressSO : public Asset {
    LAMPLIT_OBJECT(ProgressSO, (Asset), nodeList)

public:
    std::vector<ProgressNode> nodeList;

    void ChangeCreatorId(int oldId, int newId) {
        for (auto& node : nodeList)
            std::replace(node.creatorIdList.begin(), node.creatorIdList.end(), oldId, newId);
    }
    const ProgressNode& GetCurNode(int index) const { return nodeList.at(index); }
    const std::vector<int>* GetCreatorListByIndex(int index) const {
        return index >= 0 && index < int(nodeList.size()) ? &nodeList[index].creatorIdList : nullptr;
    }
    bool IsInProgress(int id) const {
        return std::any_of(nodeList.begin(), nodeList.end(), [=](auto& node) {
            return std::count(node.creatorIdList.begin(), node.creatorIdList.end(), id) > 0;
        });
    }
};
