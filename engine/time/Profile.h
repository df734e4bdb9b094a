#pragma once

#include <string>

namespace Engine {

// Named timers, one row a frame, written as CSV at the end of the run (--profile FILE). "processor" is what
// all cores together worked in the frame, "main thread" its part of that, and "drawing work" what the main
// thread worked while "drawing" went on: on a busy machine they say more than the clock. "memory" is what the
// process holds then, in MB, and "clock" the end of the frame as perf has it: `perf script --time` shows one
// frame.
class Profile {
public:
    // Counts the time until its end for this name, in milliseconds, and the work in it.
    class Timer {
    public:
        explicit Timer(const char* name);
        ~Timer();

    private:
        const char* name;
        double start = 0, workBefore = 0;
    };

    static void Record(const std::string& file);  // from now on
    static void Add(const std::string& name, double amount);
    static void At(const std::string& place);  // where the run is from now on: a script's line
    static void EndFrame();
    static void Write();
};

}  // namespace Engine
