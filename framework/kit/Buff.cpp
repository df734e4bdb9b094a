/*
 * Counts a buff's lifetime and its intervals; the result of OnUpdate tells BuffCtrl when it is
 * over.
 */
#include "framework/kit/Buff.h"

namespace Module {

void Buff::OnInit(IBuffObject& agent, BuffType type, const Args& args) {
    owner = agent;
    _type = type;
}

void Buff::OnRemove() {
    layCount = 0;
    active = false;
}

void Buff::Restart(const BuffOption& option) {
    _option = option;
    time = intervalSum = 0;
    intervalIndex = 0;
}

bool Buff::OnUpdate(float detaTime) {
    if (!active) return false;
    if (paused) return true;
    time += detaTime;
    if (_option.totalTime <= time) {
        Stop();
        return false;
    }
    const auto& interval = _option.interval;
    if (interval.empty()) return true;
    // Counted from the planned time, not the frame's: {1, 0.5} falls due at 1, 1.5, 2.5 and 3
    // seconds, at most one a frame.
    float next = intervalSum + interval[size_t(intervalIndex) % interval.size()];
    if (time >= next) {
        intervalSum = next;
        OnInterval(intervalIndex++);
    }
    return true;
}

}  // namespace Module
