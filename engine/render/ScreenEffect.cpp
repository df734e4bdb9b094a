#include "engine/render/ScreenEffect.h"

namespace Engine {

static std::vector<ScreenEffect*> effects;

const std::vector<ScreenEffect*>& ScreenEffect::all() {
    return effects;
}
void ScreenEffect::OnEnabled() {
    effects.push_back(this);
}
void ScreenEffect::OnDisabled() {
    std::erase(effects, this);
}

}  // namespace Engine
