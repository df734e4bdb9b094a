#pragma once

#include "engine/math/Shapes.h"
#include "engine/object/Log.h"
#include "framework/core/values/Value.h"

namespace Module {

// The log, and lines drawn into the world for developers.
class GameDebug {
public:
    template <class... Parts>
    static void Log(const Parts&... parts) {
        Engine::Log::Info(parts...);
    }
    template <class... Parts>
    static void LogWarn(const Parts&... parts) {
        Engine::Log::Warning(parts...);
    }
    template <class... Parts>
    static void LogError(const Parts&... parts) {
        Engine::Log::Error(parts...);
    }
    static void LogColor(const std::string& message, const Color& color);
    // "{0} of {1}"
    static void LogFormat(const std::string& format, const Args& arguments);
    static void LogErrorFormat(const std::string& format, const Args& arguments);

    // Without a duration, for one frame.
    static void DrawLine(const Vector3& start, const Vector3& end, const Color& color, float duration = 0);
    static void DrawRay(const Vector3& start, const Vector3& direction, const Color& color = {},
                        float duration = 0);
    // For the reader: nothing checks it, in any build.
    template <class... Told>
    static void Assert(bool, const Told&...) {}
    static void Break();  // stops in the debugger, if one is attached
    static void DrawCircle(float radius, const Vector3& center, const Color& color);
};

}  // namespace Module
