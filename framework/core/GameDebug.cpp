/*
 * Writes coloured or formatted messages to the log and keeps a list of debug lines that expire.
 * Rays and circles are broken down into DrawLine calls, which stamp an end time on each line and
 * add it to one shared list. Calling lines() sweeps out what has expired before it hands the list
 * over.
 */
#include "framework/core/GameDebug.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "framework/core/ExtendUtil.h"

namespace Module {

static std::vector<GameDebug::Line> drawn;

void GameDebug::LogColor(const std::string& message, const Color& color) {
    char code[8];
    // Clamping first keeps each part to two hex digits: 0.5 gives 127.5, rounded to 128 and
    // written 80, while 1.7 is cut to 1 and written FF.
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

// The reference is to the live list, so don't hold on to it: a later DrawLine can move the lines
// in memory.
const std::vector<GameDebug::Line>& GameDebug::lines() {
    std::erase_if(drawn, [](auto& line) { return line.until < Time::unscaledSinceStart(); });
    return drawn;
}

void GameDebug::DrawLine(const Vector3& start, const Vector3& end, const Color& color, float duration) {
    // The sweep happens only when the next line would make the vector grow, and the room it frees
    // is used again.
    if (drawn.size() == drawn.capacity()) lines();  // nobody may be looking at them
    drawn.push_back({start, end, color, Time::unscaledSinceStart() + duration});
}

void GameDebug::DrawRay(const Vector3& start, const Vector3& direction, const Color& color, float duration) {
    DrawLine(start, start + direction, color, duration);
}

void GameDebug::DrawCircle(float radius, const Vector3& center, const Color& color) {
    constexpr int VertexCount = 50;
    Vector3 before = center;
    // The count includes 50, so that the last point is back at angle 0 and closes the rim in steps
    // of 7.2 degrees.
    for (int i = 0; i <= VertexCount; i++) {
        float angle = 2 * pi * float(i) / VertexCount;
        Vector3 point = center + Vector3{std::cos(angle), std::sin(angle), 0} * radius;
        DrawLine(before, point, color);
        before = point;
    }
}

}  // namespace Module
