#pragma once

#include "game/flow/IMissionEditor.h"
#include "game/props/PropsCreator.h"

// Beside a creator: numbered events by which its thing comes into the level, and those by which it goes.
//     "PropsLoadUnloader": {"loadEventIds": [1]}
class PropsLoadUnloader : public Component, public IMissionEditor {
    LAMPLIT_OBJECT(PropsLoadUnloader, (Component), loadEventIds, unloadEventIds)

public:
    std::vector<int> loadEventIds, unloadEventIds;
    void SyncToCreatorEventLoadUnloadList();
    void OnEnterBattle(EnterNodeType) override { SyncToCreatorEventLoadUnloadList(); }
};

// The root of a level's things.
class PropsParent : public Component {
    LAMPLIT_OBJECT(PropsParent, (Component))
};
