/*
 * Runs one layer of the animator: starts plays, breaks the one before and moves the layer's
 * weight. Play opens the layer and makes an AnimationPlay, whose changes come back to
 * OnPlayChanged; at its end that closes the layer, unless told not to, and calls the callback.
 * openList holds the names that keep the layer open, and FadeOutLayer lowers the weight only when
 * none is left or it is forced. Layer 0 has no such names, and its weight is left alone.
 */
#include "framework/kit/AnimationLayer.h"

#include <algorithm>

#include "framework/kit/AnimatorCtrl.h"

namespace Module {

Pin<AnimationPlay> AnimationLayer::Play(const Pin<AnimationInfo>& info, float translateTime,
                                        Callback<AnimationPlayStation> callback, AnimationFlag flag) {
    BreakPlay(true);
    if (current) FadeOutLayer(false, AnimationFlag::None);  // begun by whoever heard of the break
    FadeInLayer(info->name, flag);
    // Plays may outlive their layer, and are kept by it: they only point back.
    auto changed = [layer = Ref<AnimationLayer>(this), callback, flag](AnimationPlay& play) {
        if (layer) layer->OnPlayChanged(play, flag, callback);
    };
    current = New<AnimationPlay>(ctrl, layer, info, translateTime, changed);
    return current;
}

void AnimationLayer::OnPlayChanged(AnimationPlay& play, AnimationFlag flag,
                                   const Callback<AnimationPlayStation>& callback) {
    // The first call comes out of the play's constructor, before current points to it. It ends
    // here, as pauses and continues do.
    if (!play.isComplete()) return;
    // Closing comes before the callback, so that a play begun by the callback opens the layer
    // again and isn't faded out after it.
    if (!Has(flag, AnimationFlag::NotAutoOut)) FadeOutLayer(true, flag, play.playInfo->name);
    callback(play.station());
    // The callback may have put a new play into current, which has to stay.
    if (current.Get() == &play) current = nullptr;
}

void AnimationLayer::FadeInLayer(const std::string& name, AnimationFlag flag) {
    if (layer == 0) return;
    if (std::find(openList.begin(), openList.end(), name) == openList.end()) openList.push_back(name);
    playing = true;
    Weight(1, Has(flag, AnimationFlag::NotFadeIn) ? 0 : ctrl->owner->GetLayerFadeTime(0, name));
    ctrl->owner->LogFormat("为了播放{0}动画,打开{1}动画层", {name, layer});
}

bool AnimationLayer::FadeOutLayer(bool sendEvent, AnimationFlag flag, const std::string& name) {
    bool force = Has(flag, AnimationFlag::ForceFadeOut);
    if (name.empty() && !current && !(force && playing)) return false;  // a play may have left it open
    std::string closing = name.empty() && current ? current->playInfo->name : name;
    std::erase(openList, closing);
    if (weightTween) weightTween->Kill();
    BreakPlay(sendEvent);
    // With "A" and "B" in openList, closing "A" ends here, since "B" still holds the layer.
    if (layer == 0 || (!force && !openList.empty())) return false;
    Weight(0, Has(flag, AnimationFlag::NotFadeOut) ? 0 : ctrl->owner->GetLayerFadeTime(1, closing));
    playing = false;
    openList.clear();
    ctrl->OnFadeOutLayer(layer);
    ctrl->owner->LogFormat("关闭{0}动画层", {layer});
    return true;
}

bool AnimationLayer::BreakPlay(bool sendEvent) {
    return BreakPlay(sendEvent, current);
}

bool AnimationLayer::BreakPlay(bool sendEvent, const Pin<AnimationPlay>& which) {
    // The copy is needed: `which` can be a reference to current itself, and OnPlayChanged clears
    // that while Break runs.
    Pin<AnimationPlay> play = which;
    if (!play || !play->Break(sendEvent)) return false;
    // A break without event doesn't reach OnPlayChanged, so current has to be cleared here.
    if (current == play) current = nullptr;
    auto& owner = *ctrl->owner;
    const std::string& name = play->playInfo->name;
    owner.OnBreakAnamition(layer, name, sendEvent);
    // Whoever heard of the break may have begun something else here, which is not to be disturbed.
    if (std::string normal = owner.GetLayerDefaultAnimation(layer); !normal.empty() && !current) {
        owner.LogFormat("打断{0}层动画到,播放{1}", {layer, normal});
        owner.animator().CrossFade(normal, owner.getBreakTranslation(layer, name), layer);
    }
    owner.LogFormat("打断动画层级{0} 是否发送事件{1},当前正在播放{2}", {layer, sendEvent, name});
    return true;
}

void AnimationLayer::Reset() {
    current = nullptr;
    playing = false;
    openList.clear();
    Weight(0, 0);
}

void AnimationLayer::Weight(float target, float seconds) {
    // An earlier fade would go on writing its own weight over the new one.
    if (weightTween) weightTween->Kill();
    if (layer == 0) return;
    Ref<Animator> animator = ctrl->owner->animator();
    if (seconds <= 0) return animator->layerWeight(layer, target);
    weightTween =
        Tweens::To<float>([animator, layer = layer] { return animator->layerWeight(layer); },
                          [animator, layer = layer](float weight) { animator->layerWeight(layer, weight); },
                          target, seconds)
            .With(*animator);
}

void AnimationLayer::PauseLayer() {
    if (Pin<AnimationPlay> play = current) play->Pause();
}
void AnimationLayer::ContinueLayer() {
    if (Pin<AnimationPlay> play = current) play->Continue();
}
void AnimationLayer::OnUpdate() {
    // The copy keeps the play alive to the end of its update, though completing makes the layer
    // drop it.
    if (Pin<AnimationPlay> play = current) play->OnUpdate();
}

}  // namespace Module
