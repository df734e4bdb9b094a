#pragma once

#include <functional>

namespace Module {

// What outlives scenes but not the run: singletons, pools, registries. It ends with the entry object, the
// latest first, while the stage still stands.
class EndOfRun {
public:
    static void Add(std::function<void()> end);
    static void Run();
};

}  // namespace Module
