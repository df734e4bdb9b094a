#pragma once

#include <string>

#include "engine/math/Vector.h"

namespace Engine {

enum class ScreenOrientation { LandscapeLeft, LandscapeRight, Portrait };

// What the game runs on: a phone's facts and services, as far as this machine has them.
class Device {
public:
    // Made once, then read back from the data folder.
    static std::string uniqueIdentifier();
    static std::string model();
    static std::string system();  // "Linux 6.1 (Debian GNU/Linux 12)"
    static const char* applicationIdentifier();
    static const char* applicationVersion();

    // In megabytes and megahertz; 0 when the machine doesn't tell.
    static int systemMemory();
    static int graphicsMemory();
    static int processorFrequency();

    static ScreenOrientation orientation();
    static void orientation(ScreenOrientation value);
    static bool keepAwake();  // the screen stays on while nobody touches it
    static void keepAwake(bool value);

    static bool hasGyroscope();  // in the pad that is used, or a script's
    // Radians a second around its axes, none while switched off: up and down, to the left, over its side.
    static bool gyroscopeEnabled();
    static void gyroscopeEnabled(bool value);
    static Vector3 gyroscopeRate();
    static void SetGyroscopeRate(const Vector3& rate);
    static void ForgetGyroscope();  // it is there no more

    static bool isNetworkReachable();

    // In the player's browser. False for anything but a web address, and when there is no browser.
    static bool OpenAddress(const std::string& address);
};

}  // namespace Engine
