#pragma once

#include <optional>

#include "engine/platform/Device.h"
#include "framework/core/run/Singleton.h"

namespace Module {

// Tells everybody when the device is turned from one landscape side to the other.
class ScreenOrientationListener : public Singleton<ScreenOrientationListener> {
public:
    void CheckScreenOrientation();  // each frame

private:
    std::optional<ScreenOrientation> last;
};

}  // namespace Module
