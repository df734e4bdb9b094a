/*
 * Shows an object while its predicate or one of its targets is on. A target that changes raises
 * onSwitchStation, which refreshes this dot and makes it raise its own event for the dots that
 * follow it. Targets set before the dot is first enabled wait until then.
 */
#include "framework/core/RedPoint.h"

#include <algorithm>

#include "framework/core/ExtendObjects.h"

namespace Module {

bool RedPoint::redPointIsOn() const {
    if (IsDestroyed()) return false;
    if (predicate && predicate()) return true;
    // This asks other dots in turn, so targets must not form a ring.
    return std::any_of(target.begin(), target.end(), [](auto& one) { return one && one->redPointIsOn(); });
}

void RedPoint::Leave() {
    for (auto& one : target)
        if (auto* known = one.Raw()) known->onSwitchStation.Remove({this, &RedPoint::OnSwitch});
    target.clear();
}

void RedPoint::SetTarget(std::vector<Ref<IRedPoint>> targets) {
    if (!isInit) {
        waiting = std::move(targets);
        isCache = true;
        return;
    }
    // Must come before the assignment, because Leave finds the subscriptions to remove through the
    // old list.
    Leave();
    target = std::move(targets);
    for (auto& one : target)
        if (one) one->onSwitchStation.Add({this, &RedPoint::OnSwitch});
    Refresh();
}

void RedPoint::Refresh() {
    ExtendUtil::OnActive(Ref(sceneObject()), redPointIsOn());
    onSwitchStation();
}

void RedPoint::OnSwitch() {
    if (!IsDestroyed()) Refresh();
}

void RedPoint::OnEnabled() {
    isInit = true;
    if (std::exchange(isCache, false)) SetTarget(std::exchange(waiting, {}));
}

void RedPoint::OnDestroyed() {
    Leave();
}

}  // namespace Module
