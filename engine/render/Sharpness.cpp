#include "engine/render/Sharpness.h"

#include <algorithm>
#include <utility>

namespace Engine {

using namespace std::chrono_literals;

constexpr float least = 0.75f, step = 0.05f;
constexpr auto longest = 16ms, shortest = 11ms;   // between them it stays as it is
constexpr int patience = 20, longPatience = 120;  // pictures

static float part = 1;
static std::chrono::nanoseconds rested{};
static int slow = 0, quick = 0;  // pictures in a row, more or less

float Sharpness::now() {
    return part;
}

void Sharpness::Rests(std::chrono::nanoseconds time) {
    rested += time;
}

void Sharpness::Follow() {
    static auto before = std::chrono::steady_clock::now();
    auto now = std::chrono::steady_clock::now();
    auto work = now - std::exchange(before, now) - std::exchange(rested, 0ns);
    slow = std::max(slow + (work > longest ? 1 : -1), 0);
    quick = work < shortest ? quick + 1 : 0;
    if (slow < patience && quick < longPatience) return;
    part = std::clamp(part + (slow < patience ? step : -step), least, 1.0f);
    slow = quick = 0;
}

}  // namespace Engine
