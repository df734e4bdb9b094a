#pragma once

#include <chrono>
#include <string>

namespace Engine {

// Named timers, one row a frame, written as CSV at the end of the run (--profile FILE). "processor" is what
// all cores together worked in the frame, "main thread" its part of that: on a busy machine they say more
// than the clock. "memory" is what the process holds then, in MB.
class Profile {
public:
    // Counts the time until its end for this name, in milliseconds.
    class Timer {
    public:
        explicit Timer(const char* name) : name(name) {}
        ~Timer();

    private:
        const char* name;
        std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    };

    static void Record(const std::string& file);  // from now on
    static void Add(const char* name, double amount);
    static void EndFrame();
    static void Write();
};

}  // namespace Engine
