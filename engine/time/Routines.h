#pragma once

#include <functional>

#include "engine/object/Component.h"
#include "engine/time/Method.h"

namespace Engine {

// Waits hosted by a component, looked at once a frame in the order in which they were made. They end, and the
// method with them, when the host is destroyed or its object deactivated.
class Routines {
public:
    class Wait {
    public:
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<> frame);
        void await_resume() const {}

    private:
        friend class Routines;
        Ref<Component> host;
        const void* key = nullptr;
        std::function<bool()> over;
    };

    // The key, any address, lets Stop end these waits alone.
    static Wait NextFrame(Component& host, const void* key = nullptr);
    static Wait Seconds(Component& host, float seconds, const void* key = nullptr);
    static Wait Until(Component& host, std::function<bool()> over, const void* key = nullptr);

    static void Stop(const Component& host);
    static void Stop(const Component& host, const void* key);

    static void Update();  // by the frame
    static void Clear();
    static int waiting();
};

}  // namespace Engine
