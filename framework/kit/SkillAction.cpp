/*
 * The kinds of step a skill is built from: waiting, animations, conditions, state machine cells,
 * timelines and groups of these. The skill calls OnStart, then each frame asks isEnd() and, while
 * that is false, calls OnUpdate; OnEnd closes the step and tells whether it ran through or was
 * broken. Timed kinds hand their progress to CheckCallbacks, and what is measured differs: a
 * fraction for time, animation and timeline, seconds for predicate and station.
 */
#include "framework/kit/SkillAction.h"

#include <algorithm>
#include <numeric>

#include "engine/animation/Director.h"
#include "framework/core/run/GameDebug.h"
#include "framework/kit/AnimatorCtrl.h"
#include "framework/kit/StateMachineCtrl.h"

namespace Module::SkillAction {

// The first due entry in the order of setting wins, not the lowest threshold: with 0.5 set before
// 0.2 and a measure of 0.6, 0.5 is called now and 0.2 on the next check.
void TimedAction::CheckCallbacks(float measure) {
    auto due =
        std::find_if(callbacks.begin(), callbacks.end(), [&](auto& one) { return measure >= one.first; });
    if (due == callbacks.end()) return;
    // Moved out and erased before the call, because the callback may set or clear callbacks and so
    // invalidate the iterator.
    auto [threshold, callback] = std::move(*due);
    callbacks.erase(due);
    callback(threshold);
}

void TimeAction::OnStart() {
    currentTime = 0;
    active = true;
}

void TimeAction::OnUpdate() {
    if (active) currentTime += owner->GetDelatime(false);
    // Thresholds are fractions here: with a targetTime of 3, a callback at 0.5 is due from 1.5
    // seconds on.
    CheckCallbacks(percent());
}

void TimeAction::OnEnd(bool complete) {
    active = false;
    // Callbacks last for one run; a skill released again has to set them anew.
    callbacks.clear();
}

void TimeAction::Dispose() {
    OnEnd(false);
    currentTime = 0;
}

void AnimationAction::OnStart() {
    auto ctrl = owner->GetAgentCtrl<AnimatorCtrl>();
    play = ctrl ? ctrl->Play(name, layer, flag) : nullptr;
    if (play)
        play->SetDuationSpeed(speed);
    else
        GameDebug::LogError("无法找到动画Key: ", name, " (", owner->logName(), ")");
}

void AnimationAction::OnEnd(bool complete) {
    // Only a broken action stops its animation; after a full run the layer is left as it is.
    if (auto ctrl = owner->GetAgentCtrl<AnimatorCtrl>(); ctrl && !complete) ctrl->BreakAnimation(layer, true);
    callbacks.clear();
}

void PredicateAction::OnStart() {
    started = true;
    elapsed = 0;
}

void PredicateAction::OnUpdate() {
    if (!started || paused) return;
    elapsed += owner->GetDelatime(false);
    // Measured in seconds, as a condition has no known length: a threshold of 2 is due after two
    // seconds.
    CheckCallbacks(elapsed);
}

void PredicateAction::OnEnd(bool complete) {
    started = false;
    callbacks.clear();
    elapsed = 0;
}

void PredicateAction::Dispose() {
    started = paused = false;
    // Without a predicate isEnd() is true, so a disposed action counts as over.
    predicate = nullptr;
    callbacks.clear();
}

// With no actions at all, And is over at once, while Or never ends by itself.
bool MutiAction::isEnd() const {
    auto ended = [](auto& action) { return action->isEnd(); };
    if (type == MutiType::And) return std::all_of(SkillActions.begin(), SkillActions.end(), ended);
    return type == MutiType::Or && std::any_of(SkillActions.begin(), SkillActions.end(), ended);
}

// Not limited to 1: two actions at 0.5 and 0.75 give 1.25.
float MutiAction::percent() const {
    return std::accumulate(SkillActions.begin(), SkillActions.end(), 0.0f,
                           [](float sum, auto& action) { return sum + action->percent(); });
}

void MutiAction::OnStart() {
    for (auto& action : SkillActions) action->OnStart();
}
void MutiAction::OnUpdate() {
    for (auto& action : SkillActions) action->OnUpdate();
}
void MutiAction::OnEnd(bool complete) {
    for (auto& action : SkillActions) action->OnEnd(complete);
}
void MutiAction::OnPause() {
    for (auto& action : SkillActions) action->OnPause();
}
void MutiAction::OnContinue() {
    for (auto& action : SkillActions) action->OnContinue();
}
void MutiAction::Dispose() {
    for (auto& action : SkillActions) action->Dispose();
}

bool StationAction::isEnd() const {
    return !play || !play->isPlaying();
}
float StationAction::percent() const {
    return play ? play->playTime() : 0;
}

void StationAction::OnStart() {
    auto ctrl = owner->GetAgentCtrl<StateMachineCtrl>();
    play = ctrl ? ctrl->Play(name) : nullptr;
    // The play is kept by this action, and only points back.
    if (play)
        play->onEvent.Add([self = Ref<StationAction>(this)](const AnimationEvent& event, int index) {
            if (self) self->onEvent(self->name, event, index);
        });
}

void StationAction::OnEnd(bool complete) {
    // A play that completed has been ended by the state machine itself when its state was left, so
    // only a broken one is ended here.
    if (auto ctrl = owner->GetAgentCtrl<StateMachineCtrl>(); ctrl && play && !complete)
        ctrl->EndPlay(play, false);
    callbacks.clear();
}

// The director belongs to the agent and is shared by its timeline actions, so all its settings are
// made anew; speed in particular may still be 0 from a pause.
void TimelineAction::OnStart() {
    Director& director = owner->timeLinePlayer();
    director.Stop();
    director.timeline = asset;
    director.manual = true;
    director.speed = 1;
    _percent = 0;
    director.Play();
}

void TimelineAction::OnUpdate() {
    Director& director = owner->timeLinePlayer();
    if (!director.isPlaying()) return;
    director.Advance(owner->GetDelatime(false));
    float duration = director.duration();
    // A timeline without length stays at 0 instead of dividing by zero; at 1 second of 4 this
    // gives 0.25.
    _percent = duration > 0 ? director.time() / duration : 0;
    CheckCallbacks(_percent);
}

bool TimelineAction::isEnd() const {
    return !owner->timeLinePlayer().isPlaying();
}

void TimelineAction::Break() {
    owner->timeLinePlayer().Stop();
    owner->timeLinePlayer().timeline = nullptr;
    callbacks.clear();
}

void TimelineAction::OnEnd(bool complete) {
    if (complete) return;
    Break();
    owner->LogFormat("动画结束: {0}", {asset->address});
}

void TimelineAction::SetValue(const std::string& key, Ref<Object> value) {
    Director& director = owner->timeLinePlayer();
    // Track 0 is a valid one; a key that is not found binds nothing.
    if (int track = director.FindTrack(key); track >= 0) director.Bind(track, std::move(value));
}

void TimelineAction::OnPause() {
    // Slowed to nothing rather than stopped, because isEnd() takes a director that is not playing
    // for a finished action.
    owner->timeLinePlayer().speed = 0;
}
void TimelineAction::OnContinue() {
    owner->timeLinePlayer().speed = 1;
}

void TimelineAction::Dispose() {
    owner->timeLinePlayer().Stop();
    callbacks.clear();
}

}  // namespace Module::SkillAction
