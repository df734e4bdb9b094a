#pragma once

#include "engine/object/Component.h"
#include "game/props/things/SimpleProps.h"

// Beside the creator of a trigger: an area of the map, which knows when the player is in it.
class MapAreaMark : public Component, public IMapAreaMark {
    LAMPLIT_OBJECT(MapAreaMark, (Component))

public:
    static inline std::vector<int> playerStayAreaCreatorIdList;  // in the order in which they were entered

    static int GetLastStayId() {
        return playerStayAreaCreatorIdList.empty() ? 0 : playerStayAreaCreatorIdList.back();
    }
    void Enter(int creatorId) override { playerStayAreaCreatorIdList.push_back(area = creatorId); }
    void Exit(int creatorId) override {
        auto& all = playerStayAreaCreatorIdList;
        auto found = std::find(all.begin(), all.end(), creatorId);
        if (found != all.end()) all.erase(found);
    }
    // The level may end while he is there.
    void OnDestroyed() override { std::erase(playerStayAreaCreatorIdList, area); }

private:
    int area = 0;
};
