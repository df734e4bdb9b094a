#pragma once

#include <map>

#include "framework/kit/AgentObject.h"
#include "framework/kit/AnimationLayer.h"

namespace Module {

// Plays an agent's animations by the names of their states:
//     auto play = GetAgentCtrl<AnimatorCtrl>()->Play("Roar", 1);
//     if (play) play->onStationChange.Add({this, &Wolf::OnRoar});
class AnimatorCtrl : public AgentCtrl<IAnimatorObject> {
public:
    explicit AnimatorCtrl(Ref<IAnimatorObject> owner);

    Event<int> onFadeOutLayer;  // a layer closed

    // After the animator got another controller: every play is forgotten, every layer closed.
    void ChangeController();
    // A state that no clip of its own belongs to.
    void AddBlendTree(const std::string& fullName, float time = 0);

    // Absent when there is no such state, or when it was played on another layer before.
    Pin<AnimationPlay> Play(const std::string& name, int layer = 0, AnimationFlag flag = AnimationFlag::None);

    Pin<AnimationInfo> GetInfo(const std::string& name, int layer) const;
    float GetAnimationDuration(const std::string& name) const;
    std::string GetPlayingName(int index) const;
    const std::vector<Pin<AnimationInfo>>& animationInfo() const { return infos; }
    const std::vector<Pin<AnimationLayer>>& layer() const { return layers; }
    Ref<AnimationLayer> currentLayer() const;  // the highest one that plays
    Ref<AnimationLayer> defalutLayer() const;

    bool FadeOutLayer(int layer, bool sendEvent, AnimationFlag flag = AnimationFlag::None);
    void BreakAnimation(int layer, bool SendEvent, AnimationFlag flag = AnimationFlag::None);
    bool FadeOutToDefaultLayer(bool sendEvent,
                               AnimationFlag flag = AnimationFlag::None);  // the lowest open one
    void PauseLayer(int layer);
    void ContinueLayer(int layer);

    // Moves a float parameter in so many seconds of real time; or, called each frame, by so much a second.
    Ref<Tween> SetFloat(const std::string& name, float target, float speedOrtime, bool updateCall = false);
    static Tween& TweenFloat(Animator& animator, const std::string& name, float target, float time);
    void OnFadeOutLayer(int layer) { onFadeOutLayer(layer); }

    bool OnUpdate() override;
    void Pause() override;
    void Continue() override;

private:
    Pin<AnimationLayer> Find(int layer) const;

    std::vector<Pin<AnimationInfo>> infos;
    std::vector<Pin<AnimationLayer>> layers;
    std::map<std::string, Ref<Tween>> floats;  // on their way: two would pull at one parameter
};

}  // namespace Module
