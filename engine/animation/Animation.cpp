#include "engine/animation/Animation.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Director.h"

namespace Engine {

void Animation::Update(float) {}
void Animation::Clear() {}

void AddAnimationClasses() {
    Classes::Add<Animator>();
    Classes::Add<Director>();
}

}  // namespace Engine
