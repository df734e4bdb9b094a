#pragma once

#include <set>

#include "engine/object/SceneObject.h"

// Whoever copies a line of a level may forget its id, by which saves and events know the thing.
template <class Creators>
void TellTwins(const Creators& creators) {
    std::set<int> ids;
    for (auto& one : creators)
        if (one && one->id && !ids.insert(one->id).second)
            Log::Error(one->sceneObject().Path(), ": another one has the id ", one->id, ", too");
}
