#include "game/props/PropsLoadUnloader.h"

static void Distinct(std::vector<int>& ids) {
    std::vector<int> first;
    for (int id : ids)
        if (std::find(first.begin(), first.end(), id) == first.end()) first.push_back(id);
    ids = first;
}

void PropsLoadUnloader::SyncToCreatorEventLoadUnloadList() {
    auto creator = sceneObject().GetComponent<PropsCreator>();
    if (!creator) return;
    auto& receivers = creator->eventRecivers;
    std::erase_if(receivers, [](auto& one) { return one.type == PropEventType::LoadUnload; });
    auto add = [&](std::vector<int>& ids, RunLogicalName response) {
        Distinct(ids);
        for (int id : ids) receivers.push_back({PropEventType::LoadUnload, id, -1, {{false, response, {}}}});
    };
    add(loadEventIds, RunLogicalName::Active);
    add(unloadEventIds, RunLogicalName::UnActive);
}
