#pragma once

#include <limits>

#include "engine/object/Callback.h"
#include "framework/core/time/DateTime.h"
#include "framework/core/values/Identity.h"
#include "framework/core/waits/IProcess.h"

namespace Module {

// Counts seconds up to its target, looked at once a frame while it runs: auto clock = New<Clock>(3.0f). It
// runs on when nobody else keeps it.
class Clock : public Object, public IProcess, public Identify<> {
public:
    static constexpr float never = std::numeric_limits<float>::max();
    explicit Clock(float targetTime = never);

    float targetTime;
    bool autoKill = true;  // Stop also drops all handlers
    bool ignoreTimescale = false;
    bool ignorePause = false;
    std::function<bool()> listener;  // completes it early

    Event<> onStart, onRestart, onPause, onComplete, onStop;
    Event<float> onUpdate;                  // with the time counted so far
    Event<int> onSecond, onMinute, onHour;  // with the whole number just reached

    void StartTick();  // from the time it stands at
    void Restart();    // from 0
    void Pause();
    void Stop();
    void Complete();
    void Reset();  // the time alone
    void SetActive(bool active);

    float currentTime() const { return time; }
    float remainTime() const { return targetTime - time; }
    float percent() const;
    bool isActive() const { return !stopped && time < targetTime; }
    bool isComplete() const override { return time >= targetTime; }
    void SetListener(std::function<bool()> listen) override { listener = std::move(listen); }
    Identity ID() const override { return id; }
    void ID(Identity value) { id = std::move(value); }
    std::string ToString() const { return timeStamp.ToString(); }

    static void Kill(const Identity& id);  // stops all that run under it
    static void Update();                  // by SystemUpdate
    static void Clear();
    static int running();

private:
    void Tick();
    static void Report(float reached, int& last, const Event<int>& event);

    Identity id;
    float time = 0;
    int second = 0, minute = 0, hour = 0;
    bool stopped = true;
    DateTime timeStamp;
};

}  // namespace Module
