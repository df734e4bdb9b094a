#pragma once

#include <chrono>
#include <cstdint>
#include <functional>

namespace Engine {

// The stage's clock. Seconds are those of the current frame; scaled ones follow the time scale, at 0 the game
// stands.
class Time {
public:
    static float deltaTime() { return now.scaled; }
    static float unscaledDeltaTime() { return now.unscaled; }
    static double sinceStart() { return now.scaledSum; }
    static double unscaledSinceStart() { return now.unscaledSum; }
    static uint64_t frame() { return now.frame; }

    static float timeScale() { return now.scale; }
    static void timeScale(float value) { now.scale = value < 0 ? 0 : value; }
    // Seconds between two physics steps; there are none while it or the time scale is 0.
    static float physicsStep() { return now.step; }
    static void physicsStep(float seconds) { now.step = seconds; }

    // Somebody watches: long work waits for a later frame. Else each run goes the same way, however busy the
    // machine is.
    static bool keepsPace() { return now.keepsPace; }
    static void keepsPace(bool value) { now.keepsPace = value; }

    using WallClock = std::chrono::system_clock;
    static WallClock::time_point wallClock() { return clock ? clock() : WallClock::now(); }
    static void SetWallClock(std::function<WallClock::time_point()> source) { clock = std::move(source); }

    // Called by the frame.
    static void Advance(float unscaledSeconds);
    static void Reset();

private:
    struct Now {
        float scaled = 0, unscaled = 0, scale = 1, step = 0.02f;
        double scaledSum = 0, unscaledSum = 0;
        uint64_t frame = 0;
        bool keepsPace = false;
    };
    static Now now;
    static std::function<WallClock::time_point()> clock;
};

}  // namespace Engine
