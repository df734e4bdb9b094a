#include "framework/kit/AnimatorCtrl.h"

#include <algorithm>
#include <cmath>

#include "engine/object/SceneObject.h"

namespace Module {

AnimatorCtrl::AnimatorCtrl(Ref<IAnimatorObject> owner) : AgentCtrl(std::move(owner)) {
    ChangeController();
}

void AnimatorCtrl::ChangeController() {
    for (auto& layer : layers) layer->Reset();
    layers.clear();
    infos.clear();
    Animator& animator = owner->animator();
    for (int i = 0; i < animator.layerCount(); i++) {
        layers.push_back(New<AnimationLayer>(Ref<AnimatorCtrl>(this), i));
        layers.back()->Reset();
    }
    for (auto& clip : animator.clips())
        infos.push_back(New<AnimationInfo>(animator, clip.name, clip.length, clip.loop));
}

void AnimatorCtrl::AddBlendTree(const std::string& fullName, float time) {
    infos.push_back(New<AnimationInfo>(owner->animator(), fullName, time, false));
}

Pin<AnimationPlay> AnimatorCtrl::Play(const std::string& name, int layer, AnimationFlag flag) {
    auto info = GetInfo(name, layer);
    auto found = Find(layer);
    if (!info || !found) return {};
    return found->Play(info, owner->GetTranslateTime(name), nullptr, flag);
}

Pin<AnimationLayer> AnimatorCtrl::Find(int layer) const {
    return layer >= 0 && size_t(layer) < layers.size() ? layers[size_t(layer)] : Pin<AnimationLayer>();
}

Pin<AnimationInfo> AnimatorCtrl::GetInfo(const std::string& name, int layer) const {
    for (auto& info : infos)
        if (info->name == name && info->isSameLayer(layer)) return info;
    return {};
}

float AnimatorCtrl::GetAnimationDuration(const std::string& name) const {
    for (auto& info : infos)
        if (info->name == name) return info->durationTime();
    return 0;
}

std::string AnimatorCtrl::GetPlayingName(int index) const {
    auto layer = Find(index);
    return layer && layer->currentPlay() ? layer->currentPlay()->playInfo->name : "";
}

Ref<AnimationLayer> AnimatorCtrl::currentLayer() const {
    auto found = std::find_if(layers.rbegin(), layers.rend(), [](auto& layer) { return layer->isPlaying(); });
    return found == layers.rend() ? Ref<AnimationLayer>() : Ref<AnimationLayer>(*found);
}

Ref<AnimationLayer> AnimatorCtrl::defalutLayer() const {
    return Find(0);
}

bool AnimatorCtrl::FadeOutLayer(int layer, bool sendEvent, AnimationFlag flag) {
    auto found = Find(layer);
    return found && found->FadeOutLayer(sendEvent, flag);
}

void AnimatorCtrl::BreakAnimation(int layer, bool SendEvent, AnimationFlag flag) {
    FadeOutLayer(layer, SendEvent, flag | AnimationFlag::ForceFadeOut);
}

bool AnimatorCtrl::FadeOutToDefaultLayer(bool sendEvent, AnimationFlag flag) {
    for (size_t i = 1; i < layers.size(); i++)
        if (layers[i]->isPlaying())
            return FadeOutLayer(int(i), sendEvent, flag | AnimationFlag::ForceFadeOut);
    return false;
}

void AnimatorCtrl::PauseLayer(int layer) {
    if (auto found = Find(layer)) found->PauseLayer();
}
void AnimatorCtrl::ContinueLayer(int layer) {
    if (auto found = Find(layer)) found->ContinueLayer();
}

Ref<Tween> AnimatorCtrl::SetFloat(const std::string& name, float target, float speedOrtime, bool updateCall) {
    auto& running = floats[name];
    if (running) running->Kill();
    Animator& animator = owner->animator();
    if (updateCall) {
        float now = animator.GetFloat(name), most = owner->GetDelatime(false) * speedOrtime;
        animator.SetFloat(name, now + std::clamp(target - now, -most, most));
        return {};
    }
    return running = TweenFloat(animator, name, target, speedOrtime).Id(owner->transform().sceneObject());
}

Tween& AnimatorCtrl::TweenFloat(Animator& animator, const std::string& name, float target, float time) {
    return Tweens::To<float>([&animator, name] { return animator.GetFloat(name); },
                             [&animator, name](float value) { animator.SetFloat(name, value); }, target, time)
        .Unscaled()
        .With(animator);
}

bool AnimatorCtrl::OnUpdate() {
    for (size_t i = 0; i < layers.size(); i++) Pin<AnimationLayer>(layers[i])->OnUpdate();
    return true;
}

void AnimatorCtrl::Pause() {
    for (size_t i = 0; i < layers.size(); i++) Pin<AnimationLayer>(layers[i])->PauseLayer();
    paused = true;
}

void AnimatorCtrl::Continue() {
    if (!std::exchange(paused, false)) return;
    for (size_t i = 0; i < layers.size(); i++) Pin<AnimationLayer>(layers[i])->ContinueLayer();
}

}  // namespace Module
