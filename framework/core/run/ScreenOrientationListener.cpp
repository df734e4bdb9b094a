/*
 * Polls the orientation and dispatches an event when a landscape side differs from the last one
 * told, the first reading included.
 */
#include "framework/core/run/ScreenOrientationListener.h"

#include "framework/core/events/EventKeys.h"

namespace Module {

void ScreenOrientationListener::CheckScreenOrientation() {
    auto now = Device::orientation();
    // Portrait leaves last untouched: turning to it and back to the same side dispatches nothing.
    if (now == last || now == ScreenOrientation::Portrait) return;
    last = now;
    EventCenter::Dispatch(Events::ScreenOrientationChange, now);
}

}  // namespace Module
