#pragma once

#include <vector>

#include "engine/object/Callback.h"
#include "framework/core/waits/IProcess.h"
#include "framework/kit/AnimationInfo.h"
#include "framework/kit/IAgentCtrl.h"

namespace Module {

class AnimatorCtrl;

LAMPLIT_DEFINE_ENUM(AnimationPlayStation, Playing, Pause, Complete, Break)

// One playing of a state, measured in the agent's own time. AnimatorCtrl::Play makes it and steps it until it
// is complete or broken; afterwards it only tells how it ended. Methods wait for it with
// Async::WaitProcess(play).
class AnimationPlay : public Object, public IProcess {
public:
    // Tells onStationChange of its beginning, too. That call must not keep the play.
    AnimationPlay(Ref<AnimatorCtrl> ctrl, int layer, Pin<AnimationInfo> info, float translate,
                  Callback<AnimationPlay&> onStationChange);

    const Ref<AnimatorCtrl> ctrl;
    const Pin<AnimationInfo> playInfo;
    Event<AnimationPlay&> onStationChange;

    AnimationPlayStation station() const { return _station; }
    float percent() const;
    int currentLoop() const { return _currentLoop; }
    bool isComplete() const override;  // or broken
    bool isCompletePlay() const;

    void Pause();
    void Continue();
    void Complete();
    bool Break(bool sendEvent);  // only while it plays

    // Once, as soon as the listener says so.
    AnimationPlay& SetPause(std::function<bool()> listener);
    AnimationPlay& SetContinue(std::function<bool()> listener);
    AnimationPlay& SetComplete(std::function<bool()> listener);
    AnimationPlay& SetFrameCallback(float time, std::function<void()> callback);  // after so many seconds

    AnimationPlay& SetLoop(int loop);  // of a clip that doesn't loop by itself; -1: for ever
    AnimationPlay& SetDuationTime(float time);
    AnimationPlay& SetDuationSpeed(float speed);

    void SetListener(std::function<bool()> listen) override { listener = std::move(listen); }
    void Reset() { playTime = 0; }
    bool OnUpdate();  // by its layer; false when it became complete

private:
    void Change(AnimationPlayStation station);
    void CheckTimes();

    AnimationPlayStation _station = AnimationPlayStation::Playing;
    float playTime = 0;  // in this loop
    int loopCount = 1, _currentLoop = 1;
    AgentArgs<bool> pauseTrigger, continueTrigger, completeTrigger;
    std::vector<AgentArgs<float>> timeCallbacks;
    std::function<bool()> listener;
};

}  // namespace Module
