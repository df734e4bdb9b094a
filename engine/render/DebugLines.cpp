#include "engine/render/DebugLines.h"

#include "engine/time/Time.h"

namespace Engine {

static std::vector<DebugLines::Line> lines;

void DebugLines::Draw(const Vector3& from, const Vector3& to, const Color& color, float seconds) {
    if (lines.size() == lines.capacity()) all();  // nobody may be looking at them
    lines.push_back({from, to, color, Time::unscaledSinceStart() + seconds});
}

const std::vector<DebugLines::Line>& DebugLines::all() {
    std::erase_if(lines, [](auto& line) { return line.until < Time::unscaledSinceStart(); });
    return lines;
}

void DebugLines::Clear() {
    lines.clear();
}

}  // namespace Engine
