/*
 * Writes coloured and formatted messages to the log, draws debug lines in the world and stops in
 * an attached debugger. The shapes all come down to DrawLine, which hands them to DebugLines.
 */
#include "framework/core/run/GameDebug.h"

#include <cmath>
#include <csignal>
#include <fstream>

#include "engine/math/Scalar.h"
#include "engine/render/DebugLines.h"
#include "framework/core/values/ExtendUtil.h"

namespace Module {

void GameDebug::LogColor(const std::string& message, const Color& color) {
    char code[8];
    // Clamped so that each part fits two hex digits, which keeps the code at six characters and
    // its end mark within the buffer. {1, 0.5, 0} becomes FF8000.
    auto byte = [](float part) { return int(std::lround(Clamp01(part) * 255)); };
    std::snprintf(code, sizeof code, "%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b));
    Log("<color=#", code, ">", message, "</color>");
}

void GameDebug::LogFormat(const std::string& format, const Args& arguments) {
    Log(ExtendUtil::Format(format, arguments));
}

void GameDebug::LogErrorFormat(const std::string& format, const Args& arguments) {
    LogError(ExtendUtil::Format(format, arguments));
}

void GameDebug::DrawLine(const Vector3& start, const Vector3& end, const Color& color, float duration) {
    DebugLines::Draw(start, end, color, duration);
}

void GameDebug::DrawRay(const Vector3& start, const Vector3& direction, const Color& color, float duration) {
    DrawLine(start, start + direction, color, duration);
}

void GameDebug::Break() {
    std::ifstream status("/proc/self/status");
    // Linux gives the process id of the debugger here, 0 when there is none. The signal is raised
    // only with one attached, since by default SIGTRAP would end the process.
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("TracerPid:") && std::stoi(line.substr(10)) != 0) std::raise(SIGTRAP);
}

void GameDebug::DrawCircle(float radius, const Vector3& center, const Color& color) {
    constexpr int VertexCount = 50;
    // Starting from the centre makes the first line a radius to angle 0; the 50 sides follow.
    Vector3 before = center;
    // Runs up to VertexCount itself, so the last point returns to angle 0 and closes the circle,
    // which lies in the XY plane.
    for (int i = 0; i <= VertexCount; i++) {
        float angle = 2 * pi * float(i) / VertexCount;
        Vector3 point = center + Vector3{std::cos(angle), std::sin(angle), 0} * radius;
        DrawLine(before, point, color);
        before = point;
    }
}

}  // namespace Module
