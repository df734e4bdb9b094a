#include "engine/animation/Animation.h"

namespace Engine {

void Animation::Update(float) {}
void Animation::Clear() {}
void AddAnimationClasses() {}

}  // namespace Engine
