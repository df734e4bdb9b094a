#pragma once

#include "engine/time/Tween.h"
#include "framework/core/values/Flags.h"
#include "framework/kit/AnimationPlay.h"

namespace Module {

enum class AnimationFlag {
    None = 0,
    NotFadeIn = 1,     // the layer is there at once
    NotAutoOut = 2,    // the layer stays open after the play
    IgnoreActive = 4,  // kept for content; nothing asks for it
    NotFadeOut = 8,    // the layer is gone at once
    ForceFadeOut = 16  // the layer closes whatever still holds it open
};
LAMPLIT_FLAGS(AnimationFlag)

// One layer of an agent's animator. It is open while the names of plays hold it; the first layer always is.
class AnimationLayer : public Object {
public:
    AnimationLayer(Ref<AnimatorCtrl> ctrl, int layer) : ctrl(std::move(ctrl)), layer(layer) {}

    const Ref<AnimatorCtrl> ctrl;
    const int layer;
    bool isPlaying() const { return playing || layer == 0; }
    const Pin<AnimationPlay>& currentPlay() const { return current; }

    // Breaks what plays here. The callback hears how the new play ends.
    Pin<AnimationPlay> Play(const Pin<AnimationInfo>& info, float translateTime,
                            Callback<AnimationPlayStation> callback, AnimationFlag flag);
    void FadeInLayer(const std::string& name, AnimationFlag flag);
    // Without a name, that of the current play. True when the layer closed.
    bool FadeOutLayer(bool sendEvent, AnimationFlag flag, const std::string& name = "");
    bool BreakPlay(bool sendEvent);
    bool BreakPlay(bool sendEvent, const Pin<AnimationPlay>& play);
    void Reset();  // closed at once; the play is forgotten, not broken

    void PauseLayer();
    void ContinueLayer();
    void OnUpdate();
    std::string ToString() const { return std::to_string(layer); }

private:
    void OnPlayChanged(AnimationPlay& play, AnimationFlag flag,
                       const Callback<AnimationPlayStation>& callback);
    void Weight(float target, float seconds);

    std::vector<std::string> openList;
    bool playing = false;
    Ref<Tween> weightTween;
    Pin<AnimationPlay> current;
};

}  // namespace Module
