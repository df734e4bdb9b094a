#pragma once

#include "framework/kit/AgentObject.h"

namespace Module {

// An agent whose own time is that of its animator: while that stands, none passes for its controllers.
class AnimatedAgent : public virtual IAnimaotr {
public:
    float timeScale() const override;
    float GetUnscaleDelatime(bool ignorePause = false) const override;
    float GetDelatime(bool ignorePause = false) const override;
    void SetTimescale(float scale) override;
    Tween& SetTimescale(float scale, float time) override;
};

}  // namespace Module
