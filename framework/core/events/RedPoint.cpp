/*
 * Switches a dot's object on or off from a predicate and a list of targets, which may be dots
 * themselves. Being subscribed to its targets, the dot refreshes when one of them changes and
 * passes the news on through its own event.
 */
#include "framework/core/events/RedPoint.h"

#include <algorithm>

#include "framework/core/objects/ExtendObjects.h"

namespace Module {

bool RedPoint::redPointIsOn() const {
    if (IsDestroyed()) return false;
    if (predicate && predicate()) return true;
    return std::any_of(target.begin(), target.end(), [](auto& one) { return one && one->redPointIsOn(); });
}

void RedPoint::SetTarget(std::vector<Ref<IRedPoint>> targets) {
    if (!isInit) {
        waiting = std::move(targets);
        // The flag is separate from the list so that an empty list counts as set, too. Of several
        // calls before the first enabling, the last one wins.
        isCache = true;
        return;
    }
    // Without this, targets that are dropped from the list would go on refreshing the dot.
    for (auto& one : target)
        if (one) one->onSwitchStation.Remove({this, &RedPoint::OnSwitch});
    target = std::move(targets);
    for (auto& one : target)
        if (one) one->onSwitchStation.Add({this, &RedPoint::OnSwitch});
    Refresh();
}

void RedPoint::Refresh() {
    ExtendUtil::OnActive(Ref(sceneObject()), redPointIsOn());
    onSwitchStation();
}

void RedPoint::OnEnabled() {
    isInit = true;
    if (std::exchange(isCache, false)) SetTarget(std::exchange(waiting, {}));
}

}  // namespace Module
