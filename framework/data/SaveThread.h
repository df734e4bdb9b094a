#pragma once

#include <functional>

namespace Module {

// Does the slow part of saving beside the game, one job after the other.
class SaveThread {
public:
    static void Run(std::function<void()> job);
    // Also logs what failed since the last look.
    static bool isIdle();
    static void Finish();  // waits for all jobs
};

}  // namespace Module
