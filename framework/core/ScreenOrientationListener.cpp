/*
 * Dispatches an event when the device's orientation changes; portrait is ignored, so landscape,
 * portrait and the same landscape again raise nothing.
 */
#include "framework/core/ScreenOrientationListener.h"

#include "framework/core/EventKeys.h"

namespace Module {

void ScreenOrientationListener::CheckScreenOrientation() {
    auto now = Device::orientation();
    if (now == last || now == ScreenOrientation::Portrait) return;
    last = now;
    EventCenter::Dispatch(Events::ScreenOrientationChange, now);
}

}  // namespace Module
