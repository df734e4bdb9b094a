#include "engine/animation/Animator.h"
#include "engine/animation/Director.h"

namespace Engine {
static AnimatorController none;
bool AnimatorStateInfo::IsName(const std::string&) const { return false; }
bool AnimatorStateInfo::IsTag(const std::string&) const { return false; }
bool Animator::HasParameter(const std::string&) const { return false; }
float Animator::GetFloat(const std::string&) const { return 0; }
void Animator::SetFloat(const std::string&, float) {}
bool Animator::GetBool(const std::string&) const { return false; }
void Animator::SetBool(const std::string&, bool) {}
void Animator::SetTrigger(const std::string&) {}
void Animator::ResetTrigger(const std::string&) {}
int Animator::layerCount() const { return 0; }
int Animator::LayerIndex(const std::string&) const { return -1; }
float Animator::layerWeight(int) const { return 0; }
void Animator::layerWeight(int, float) {}
bool Animator::Play(const std::string&, int, float) { return false; }
bool Animator::CrossFade(const std::string&, float, int, float) { return false; }
bool Animator::CrossFadeInSeconds(const std::string&, float, int, float) { return false; }
bool Animator::HasState(const std::string&, int) const { return false; }
AnimatorStateInfo Animator::currentState(int) const { return {}; }
AnimatorStateInfo Animator::nextState(int) const { return {}; }
bool Animator::isInTransition(int) const { return false; }
const std::vector<AnimatorController::ClipInfo>& Animator::clips() const { return none.clips; }
void Animator::Apply() {}
void Animator::LookAt(const Vector3&, float) {}
int Animator::Hash(const std::string&) { return 0; }
void Animator::OnEnabled() {}
void Animator::OnDisabled() {}
void Director::Play() {}
void Director::Stop() {}
void Director::time(float) {}
void Director::Advance(float) {}
int Director::FindTrack(const std::string&) const { return -1; }
void Director::Bind(int, Ref<Object>) {}
Ref<Object> Director::bound(int) const { return {}; }
void Director::OnEnabled() {}
void Director::OnDisabled() {}
}  // namespace Engine
