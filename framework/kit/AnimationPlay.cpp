/*
 * Follows one playing of a state until it completes or is broken. The constructor starts the state
 * and reports the beginning; from then on OnUpdate adds the agent's time to playTime, asks
 * playInfo whether this round is over, and begins another or completes. Pause, Continue, Complete
 * and Break move the station, and Change reports each move to onStationChange, by which the layer
 * learns of the end. Triggers and timed callbacks are looked at last in an update, and no longer
 * in the one that completes the play by its time or listener.
 */
#include "framework/kit/AnimationPlay.h"

#include <cmath>

#include "framework/kit/AnimatorCtrl.h"

namespace Module {

AnimationPlay::AnimationPlay(Ref<AnimatorCtrl> ctrl, int layer, Pin<AnimationInfo> info, float translate,
                             Callback<AnimationPlay&> onStationChange)
    : ctrl(std::move(ctrl)), playInfo(std::move(info)) {
    this->onStationChange.Add(std::move(onStationChange));
    this->ctrl->owner->LogFormat("播放动画{0}", {playInfo->name});
    playInfo->Play(layer, translate, 0);
    this->onStationChange(*this);
}

float AnimationPlay::percent() const {
    float duration = playInfo->durationTime();
    // 1.5 seconds of 2 give 0.75. A length near zero can't be divided by; it gives 0, and playInfo
    // then decides by the animator's transition and current state.
    return std::abs(duration) < 0.001f ? 0 : playTime / duration;
}

bool AnimationPlay::isComplete() const {
    return _station == AnimationPlayStation::Complete || _station == AnimationPlayStation::Break;
}

bool AnimationPlay::isCompletePlay() const {
    return playInfo->isCompletePlay(percent(), ctrl->owner->animator());
}

void AnimationPlay::Change(AnimationPlayStation station) {
    Pin<AnimationPlay> kept(this);  // its layer forgets it now
    _station = station;
    onStationChange(*this);
}

void AnimationPlay::Pause() {
    if (_station != AnimationPlayStation::Playing) return;
    playInfo->isPause(true);
    Change(AnimationPlayStation::Pause);
}

void AnimationPlay::Continue() {
    if (_station != AnimationPlayStation::Pause) return;
    playInfo->isPause(false);
    Change(AnimationPlayStation::Playing);
}

void AnimationPlay::Complete() {
    if (_station == AnimationPlayStation::Complete) return;
    // Cleared before the change is told, so listeners already read a percent of 0.
    playTime = 0;
    Change(AnimationPlayStation::Complete);
}

bool AnimationPlay::Break(bool sendEvent) {
    if (_station != AnimationPlayStation::Playing) return false;
    playTime = 0;
    // Without the event only the station changes: neither the layer's OnPlayChanged nor the
    // callback of the play runs, and whoever breaks it must do the clearing up.
    if (sendEvent)
        Change(AnimationPlayStation::Break);
    else
        _station = AnimationPlayStation::Break;
    return true;
}

AnimationPlay& AnimationPlay::SetPause(std::function<bool()> listener) {
    pauseTrigger = {true, std::move(listener), [this] { Pause(); }};
    return *this;
}
AnimationPlay& AnimationPlay::SetContinue(std::function<bool()> listener) {
    continueTrigger = {true, std::move(listener), [this] { Continue(); }};
    return *this;
}
AnimationPlay& AnimationPlay::SetComplete(std::function<bool()> listener) {
    completeTrigger = {true, std::move(listener), [this] { Complete(); }};
    return *this;
}

AnimationPlay& AnimationPlay::SetFrameCallback(float time, std::function<void()> callback) {
    // The time counts within a round, because playTime starts from 0 in each. The callback is
    // still called only once, in the first round that gets so far.
    timeCallbacks.push_back({time, [this, time] { return playTime >= time; }, std::move(callback)});
    return *this;
}

AnimationPlay& AnimationPlay::SetLoop(int loop) {
    loopCount = loop;
    return *this;
}
AnimationPlay& AnimationPlay::SetDuationTime(float time) {
    playInfo->durationTime(time);
    return *this;
}
AnimationPlay& AnimationPlay::SetDuationSpeed(float speed) {
    playInfo->animationSpeed(speed);
    return *this;
}

bool AnimationPlay::OnUpdate() {
    if (_station == AnimationPlayStation::Playing) {
        if (listener && listener()) return Complete(), false;
        auto& agent = *ctrl->owner;
        playTime += agent.animator().unscaled ? agent.GetUnscaleDelatime(false) : agent.GetDelatime(false);
        // Counting starts at 1: with loopCount 3 the state is begun again after rounds 1 and 2 and
        // completes after round 3. With -1, or a clip that loops by itself, the rounds don't run
        // out.
        bool goesOn = _currentLoop < loopCount || loopCount == -1 || playInfo->isLoop;
        if (isCompletePlay()) {
            if (!goesOn) return Complete(), false;
            if (loopCount != -1) _currentLoop++;
            playTime = 0;
            // A looping clip is repeated by the animator, so only playTime starts again; others
            // have to be played anew, on the same layer and without a fade.
            if (!playInfo->isLoop) playInfo->Play(playInfo->layer(), 0, 0);
        }
    }
    // These run during a pause as well, or continueTrigger could never end one.
    pauseTrigger.OnUpdate();
    continueTrigger.OnUpdate();
    completeTrigger.OnUpdate();
    CheckTimes();
    return true;
}

void AnimationPlay::CheckTimes() {
    for (size_t i = 0; i < timeCallbacks.size();) {
        if (playTime < timeCallbacks[i].value) {
            i++;
            continue;
        }
        // Taken out before it runs, since the callback may add others with SetFrameCallback and so
        // move the vector's storage. The index stays where it is, because the next entry has slid
        // into this place.
        auto due = std::move(timeCallbacks[i]);
        timeCallbacks.erase(timeCallbacks.begin() + long(i));
        due.OnUpdate();
    }
}

}  // namespace Module
