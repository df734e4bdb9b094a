#pragma once

#include <functional>
#include <semaphore>
#include <thread>

namespace Engine {

// Long work in slices, one a frame. It has a thread only for the sake of its own stack: the work and whoever
// lets it go on never run side by side.
class Slices {
public:
    explicit Slices(std::function<void()> work);
    ~Slices();  // work that isn't over ends where it rests

    bool Continue();  // up to its next rest; whether there is more to do
    void Rest();      // by the work

private:
    struct Stopped {};
    std::binary_semaphore goesOn{0}, rests{0};
    bool isOver = false, stops = false;
    std::thread thread;
};

}  // namespace Engine
