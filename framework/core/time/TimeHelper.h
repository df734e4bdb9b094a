#pragma once

#include "engine/object/Callback.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "framework/core/time/DateTime.h"

namespace Module {
using namespace Engine;

// Frame times, the time scale, the game's pause, and the calendar. While the game is paused the plain deltas
// are 0; those that ignore the pause go on, the scaled one only in so far as the time scale lets it.
class TimeHelper {
public:
    static float deltaTime() { return paused ? 0 : Time::deltaTime(); }
    static float deltaTimeIgnorePause() { return Time::deltaTime(); }
    static float unscaledDeltaTime() { return paused ? 0 : Time::unscaledDeltaTime(); }
    static float unscaledDeltaTimeIgnorePause() { return Time::unscaledDeltaTime(); }
    static float fixedDeltaTime() { return paused ? 0 : Time::physicsStep(); }
    static float fixedUnscaledDeltaTime();

    static float timeScale() { return Time::timeScale(); }
    static void timeScale(float value);  // physics steps grow and shrink with it
    static Tween& SetTimeScale(float target, float time);

    static bool isPause() { return paused; }
    // Not counted: two pauses need one Continue, which brings back the time scale from before.
    static void Pause();
    static void Continue();
    static void ResetTimeScale();
    static void ChangeBattleScene();
    static float GetTime(float time) { return time; }  // game time as real time

    static DateTime now();
    static DateTime today();
    static std::chrono::milliseconds remainTomorrow();  // until midnight
    // True once a day for each key, in all runs together. What the day brings is there before it counts as
    // begun: who is killed meanwhile doesn't wait for it until tomorrow.
    static bool IsNewDay(const std::string& key, const std::function<void()>& bring = {});
    static inline Event<> onNewDay;  // also in the first frame

    static void Update();  // by SystemUpdate
    static void Clear();

private:
    static inline bool paused = false;
    static inline float lastTimeScale = 1;
    static inline Ref<Tween> timeTween;
    static inline DateTime lastTime;
};

}  // namespace Module
