#pragma once

namespace Module {

// The services that run once a frame, in the order that the whole game relies on.
class SystemUpdate {
public:
    static void Update();
};

}  // namespace Module
