/*
 * Turns the two lists of event ids into receivers on the creator of the same object, when a battle
 * is entered.
 */
#include "game/props/PropsLoadUnloader.h"

#include "framework/core/values/ExtendLists.h"

void PropsLoadUnloader::SyncToCreatorEventLoadUnloadList() {
    auto creator = sceneObject().GetComponent<PropsCreator>();
    if (!creator) return;
    auto& receivers = creator->eventRecivers;
    // Earlier LoadUnload receivers go first, so a second run does not double them; receivers of
    // other types stay.
    std::erase_if(receivers, [](auto& one) { return one.type == PropEventType::LoadUnload; });
    auto add = [&](std::vector<int>& ids, RunLogicalName response) {
        ExtendUtil::ClearSame(ids);
        for (int id : ids) receivers.push_back({PropEventType::LoadUnload, id, -1, {{false, response, {}}}});
    };
    add(loadEventIds, RunLogicalName::Active);
    add(unloadEventIds, RunLogicalName::UnActive);
}
