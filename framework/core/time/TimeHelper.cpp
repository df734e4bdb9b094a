/*
 * Sets the time scale together with the physics step, pauses and resumes the game, and tells when
 * a new day begins. A pause is a flag plus a scale of 0, with the earlier scale kept for Continue.
 * A tween may be moving the scale at the same time, so those who set it must mind the tween as
 * well.
 */
#include "framework/core/time/TimeHelper.h"

#include "framework/core/run/Above.h"
#include "framework/core/values/ExtendUtil.h"

namespace Module {

constexpr float physicsStep = 0.02f;  // at time scale 1

float TimeHelper::fixedUnscaledDeltaTime() {
    // Takes the scale out of the step again: at 0.5 the step is 0.01, and 0.01 / 0.5 gives 0.02.
    return paused || timeScale() == 0 ? 0 : Time::physicsStep() / timeScale();
}

void TimeHelper::timeScale(float value) {
    Time::physicsStep(physicsStep * value);
    Time::timeScale(value);
}

Tween& TimeHelper::SetTimeScale(float target, float time) {
    // Two tweens would write the scale in turns.
    if (timeTween) timeTween->Kill();
    auto& tween =
        Tweens::To<float>([] { return timeScale(); }, [](float value) { timeScale(value); }, target, time)
            .Unscaled();
    timeTween = tween;
    return tween;
}

void TimeHelper::Pause() {
    // A second pause would otherwise store 0 as the scale to return to.
    if (paused) return;
    paused = true;
    lastTimeScale = timeScale();
    if (timeTween) timeTween->Pause();
    timeScale(0);
    Above::pauseSounds();
}

void TimeHelper::Continue() {
    if (!paused) return;
    paused = false;
    timeScale(lastTimeScale);
    if (timeTween) timeTween->Resume();
    Above::resumeSounds();
}

void TimeHelper::ResetTimeScale() {
    paused = false;
    timeScale(1);
    Above::resumeSounds();
}

void TimeHelper::ChangeBattleScene() {
    if (timeTween) timeTween->Kill();
    timeScale(1);
    paused = false;
}

DateTime TimeHelper::now() {
    return DateTime::Local(Time::wallClock());
}

DateTime TimeHelper::today() {
    return now().date();
}

std::chrono::milliseconds TimeHelper::remainTomorrow() {
    auto moment = now();
    return moment.date() + std::chrono::days(1) - moment;
}

bool TimeHelper::IsNewDay(const std::string& key, const std::function<void()>& bring) {
    // Taken once, so that a bring that runs past midnight still marks the day it began on.
    auto moment = now();
    if (!ExtendUtil::IsNewDay(moment, Above::getPreferenceDate("newDay" + key))) return false;
    if (bring) bring();
    Above::setPreferenceDate("newDay" + key, moment);
    return true;
}

void TimeHelper::Update() {
    // lastTime moves on before the handlers run, so one that throws doesn't bring the event again
    // in the next frame.
    auto moment = now(), before = std::exchange(lastTime, moment);
    if (ExtendUtil::IsNewDay(moment, before)) onNewDay();
}

void TimeHelper::Clear() {
    ChangeBattleScene();
    onNewDay.Clear();
    lastTime = {};
}

}  // namespace Module
