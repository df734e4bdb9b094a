/*
 * Steps and poses the enabled animators and the directors from two shared rosters, and registers
 * their classes and file kinds. Each pass goes through a whole roster before the next begins.
 */
#include "engine/animation/Animation.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Director.h"
#include "engine/asset/Assets.h"
#include "engine/time/Time.h"

namespace Engine {

bool (*Animation::isSeen)(const SceneObject&) = nullptr;
Roster<Animator> Animation::animators;
Roster<Director> Animation::directors;

void Animation::Update(float seconds) {
    float unscaled = Time::unscaledDeltaTime();
    directors.Each([&](Director& one) { one.Step(seconds, unscaled); });
    // Animator::Step uses the clips given to Animator::Show and then sets their weights to 0, so
    // they must be shown before this pass.
    animators.Each([&](Animator& one) { one.Step(seconds, unscaled); });
    directors.Each([](Director& one) { one.Process(); });
    animators.Each([](Animator& one) { one.Tell(); });
    directors.Each([](Director& one) { one.Mark(); });
}

void Animation::Clear() {
    animators.Clear();
    directors.Clear();
}

void AddAnimationClasses() {
    Classes::Add<Animator, Director>();
    Assets::AddKind(".clip", AnimationClip::Load);
    Assets::AddKind(".animator", AnimatorController::Load);
    Assets::AddKind(".timeline", Timeline::Load);
}

}  // namespace Engine
