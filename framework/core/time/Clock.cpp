/*
 * Keeps every started clock in one list and advances them once a frame, raising their events on
 * the way. Starting puts a clock in the list and sets its flag, while pausing, stopping and
 * completing take it out again, all through SetActive, so flag and list agree. Handlers run in the
 * middle of a pass and may start, stop or clear clocks, which the list has to survive.
 */
#include "framework/core/time/Clock.h"

#include <algorithm>

#include "framework/core/time/TimeHelper.h"

namespace Module {

// Running clocks in the order of their start. One that leaves during a pass leaves an empty place until its
// end.
static std::vector<Pin<Clock>> clockList;
static bool ticking = false;

Clock::Clock(float targetTime) : targetTime(targetTime), timeStamp(TimeHelper::now()) {}

// Does nothing when the clock is already in that state, so none stands in the list twice.
void Clock::SetActive(bool active) {
    if (active != stopped) return;
    stopped = !active;
    if (active) {
        clockList.push_back(Pin<Clock>(this));
        return;
    }
    // The list may hold the last reference.
    Pin<Clock> stays(this);
    auto place = std::find(clockList.begin(), clockList.end(), stays);
    // Erasing during a pass would move the later clocks down and make Update skip one.
    if (ticking)
        *place = nullptr;
    else
        clockList.erase(place);
}

void Clock::StartTick() {
    SetActive(true);
    onStart();
}

void Clock::Restart() {
    Reset();
    SetActive(true);
    onRestart();
}

void Clock::Pause() {
    Pin<Clock> stays(this);
    SetActive(false);
    onPause();
}

void Clock::Stop() {
    Pin<Clock> stays(this);
    SetActive(false);
    Reset();
    onStop();
    if (!autoKill) return;
    for (auto* event : {&onStart, &onRestart, &onPause, &onComplete, &onStop}) event->Clear();
    for (auto* event : {&onSecond, &onMinute, &onHour}) event->Clear();
    onUpdate.Clear();
}

void Clock::Complete() {
    Pin<Clock> stays(this);
    SetActive(false);
    onComplete();
}

void Clock::Reset() {
    time = 0;
    second = minute = hour = 0;
}

float Clock::percent() const {
    return isComplete() ? 1 : Clamp01(time / targetTime);
}

// Raises one event however many numbers were passed: from 2, a reached 5.2 reports only 5. last is
// written first, so a handler that resets the clock isn't overwritten.
void Clock::Report(float reached, int& last, const Event<int>& event) {
    if (reached < float(last) + 1) return;
    last = int(reached);
    event(last);
}

void Clock::Tick() {
    if (stopped || time >= targetTime) return;
    float delta = ignorePause ? (ignoreTimescale ? TimeHelper::unscaledDeltaTimeIgnorePause()
                                                 : TimeHelper::deltaTimeIgnorePause())
                              : (ignoreTimescale ? TimeHelper::unscaledDeltaTime() : TimeHelper::deltaTime());
    time = std::min(time + delta, targetTime);
    Report(time, second, onSecond);
    Report(time / 60, minute, onMinute);
    Report(time / 3600, hour, onHour);
    if (stopped) return;  // by one of these
    if (time >= targetTime || (listener && listener()))
        Complete();
    else
        onUpdate(time);
}

void Clock::Update() {
    ticking = true;
    // Those that are started meanwhile begin with the next frame, so that one which starts itself again
    // cannot hold this one.
    for (size_t i = 0, count = clockList.size(); i < std::min(count, clockList.size()); i++)
        if (auto clock = clockList[i])
            if (!Guarded("clock", [&] { clock->Tick(); })) clock->SetActive(false);  // or it fails for ever
    ticking = false;
    std::erase(clockList, nullptr);
}

void Clock::Kill(const Identity& id) {
    // A copy, since Stop changes the list.
    auto running = clockList;
    for (auto& clock : running)
        if (clock && clock->id == id) clock->Stop();
}

void Clock::Clear() {
    // Without the flag, a clock kept elsewhere could not be started again.
    for (auto& clock : clockList)
        if (clock) clock->stopped = true;
    clockList.clear();
}

int Clock::running() {
    return int(clockList.size());
}

}  // namespace Module
