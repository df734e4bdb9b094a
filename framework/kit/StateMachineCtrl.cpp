/*
 * Plays named cells of an agent's animator state machine and follows each as a StateMachinePlay.
 * Play creates the play, lists it and starts its cell; the animator's callbacks then report states
 * entered and left, which Find matches to a listed play by hash, layer and controller. Entering
 * announces the start, leaving ends the play as complete, and a disabled animator or a change of
 * controller ends it as broken.
 */
#include "framework/kit/StateMachineCtrl.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/SceneObject.h"
#include "framework/core/run/GameDebug.h"
#include "framework/kit/AnimationCallback.h"
#include "framework/kit/AnimatorCtrl.h"

namespace Module {

StateCell::StateCell(int layer, std::string firstStateName)
    : layer(layer),
      firstStateName(std::move(firstStateName)),
      shortName(Animator::Hash(this->firstStateName)) {}

Animator& StateCell::animator() const {
    return ctrl->animator();
}

StateMachinePlay::StateMachinePlay(Pin<StateCell> cell, Ref<IStateMechineObject> owner)
    : cell(std::move(cell)), owner(std::move(owner)), controller(this->owner->animator().controller) {}

void StateMachinePlay::Play() {
    // Subscribed before the cell starts, so that events raised at its very beginning are heard
    // too.
    if (auto events = owner->animationCallback())
        events->onAnimationCallback.Add({this, &StateMachinePlay::OnEvent});
    cell->Play();
    playing = true;
}

void StateMachinePlay::StartPlay(const AnimatorStateInfo& info) {
    if (info.nameHash != cell->shortName) {
        GameDebug::LogError("无法找到匹配信息", cell->firstStateName);
        return;
    }
    owner->LogFormat("状态机动画 开始播放{0}", {cell->name()});
    onStart();
}

void StateMachinePlay::EndPlay(bool complete) {
    // Lets the end happen once: listeners of onEnd, or the cell's Stop, may lead back here and
    // then find playing already false.
    if (!std::exchange(playing, false)) return;
    // Handlers may drop the last outside pin to this play, yet its members are still used below.
    Pin<StateMachinePlay> kept(this);
    if (auto events = owner->animationCallback())
        events->onAnimationCallback.Remove({this, &StateMachinePlay::OnEvent});
    onEnd(complete);
    cell->Stop(complete);
    owner->LogFormat("状态机动画 结束播放{0} 完成{1}", {cell->name(), complete});
}

void StateMachinePlay::OnUpdate() {
    time += owner->GetDelatime(false);
}

bool StateMachinePlay::IsSame(const Animator& animator, int shotNameHash) const {
    // The hash alone is not enough, as another controller may have a state of the same name.
    return playing && animator.controller == controller && shotNameHash == cell->shortName;
}
bool StateMachinePlay::IsSame(const Animator& animator, int shotNameHash, int layerIndex) const {
    return IsSame(animator, shotNameHash) && layerIndex == cell->layer;
}

void StateMachinePlay::OnEvent(const AnimationEvent& event, int index) {
    // Compares the clip's name with the state's, so a clip named differently from the cell's first
    // state has its events ignored.
    if (playing && Animator::Hash(event.clip) == cell->shortName) onEvent(event, index);
}

StateMachineCtrl::StateMachineCtrl(Ref<IStateMechineObject> owner, std::vector<Pin<StateCell>> cells)
    : AgentCtrl(std::move(owner)) {
    AddCell(std::move(cells));
}

void StateMachineCtrl::AddCell(std::vector<Pin<StateCell>> cells) {
    for (auto& cell : cells) {
        // StateCell::animator() goes through this link, so a cell has to be added before it is
        // asked for its animator.
        cell->ctrl = *this;
        _cells.push_back(cell);
    }
}

Pin<StateMachinePlay> StateMachineCtrl::Play(const std::string& name) {
    for (auto& cell : _cells)
        if (cell->name() == name) return Play(cell);
    // An unknown name takes the path of the missing cell: an error is logged and no play returned,
    // which a StationAction takes as being over.
    return Play(Pin<StateCell>());
}

Pin<StateMachinePlay> StateMachineCtrl::Play(const Pin<StateCell>& cell) {
    if (!cell) {
        GameDebug::LogErrorFormat("{0}无法找到状态块", {""});
        return {};
    }
    owner->LogFormat("状态机动画 准备播放{0}", {cell->name()});
    auto play = New<StateMachinePlay>(cell, owner);
    // Listed before it starts, so that whatever happens during Play can already find and end it.
    plays.push_back(play);
    play->Play();
    return play;
}

void StateMachineCtrl::EndPlay(const Pin<StateMachinePlay>& play, bool complete) {
    // The argument may refer to an element of plays, and the list can change while the handlers
    // run and during the erase; the copy stays valid through both.
    Pin<StateMachinePlay> ended = play;
    ended->EndPlay(complete);
    std::erase(plays, ended);
}

void StateMachineCtrl::BeforeChangeContrller() {
    // The list is emptied first, so plays begun by the end handlers go into the new list and are
    // not ended along with the old.
    for (auto& play : std::exchange(plays, {})) play->EndPlay(false);
}

// Takes a hash, or a hash and a layer, and so picks the matching IsSame overload. If several plays
// match, the one started first is returned.
template <class... Where>
Pin<StateMachinePlay> StateMachineCtrl::Find(Where... where) const {
    for (auto& play : plays)
        if (play->IsSame(animator(), where...)) return play;
    return {};
}

void StateMachineCtrl::OnStateEnter(const AnimatorStateInfo& stateInfo, int layerIndex) {
    if (auto play = Find(stateInfo.nameHash, layerIndex)) play->StartPlay(stateInfo);
}
void StateMachineCtrl::OnStateExit(const AnimatorStateInfo& stateInfo, int layerIndex) {
    if (auto play = Find(stateInfo.nameHash, layerIndex)) EndPlay(play, true);
}
void StateMachineCtrl::OnAnimatorDisable(int shortNameHash) {
    // No layer is known here, so the hash and the controller decide.
    if (auto play = Find(shortNameHash)) EndPlay(play, false);
}

Ref<Tween> StateMachineCtrl::SetFloat(const std::string& name, float target, float time) {
    return AnimatorCtrl::TweenFloat(animator(), name, target, time);
}

bool StateMachineCtrl::OnUpdate() {
    // Relies on StateMachinePlay::OnUpdate only adding up time; if it ended plays, the list would
    // change under this loop.
    for (auto& play : plays) play->OnUpdate();
    return true;
}

void StationMachineCallback::OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) {
    lastEntered = state;
    // Looked up on the first state entered and then kept; while no agent is found, each further
    // entry tries again.
    if (!ctrl) {
        auto agent = animator.sceneObject().GetComponentInParent<IStateMechineObject>();
        if (agent) ctrl = agent->GetAgentCtrl<StateMachineCtrl>();
    }
    if (ctrl) ctrl->OnStateEnter(state, layer);
}

void StationMachineCallback::OnStateExit(Animator& animator, const AnimatorStateInfo& state, int layer) {
    // Does no lookup of its own: without an earlier entry that found the controller, the exit is
    // passed to nobody.
    if (ctrl) ctrl->OnStateExit(state, layer);
}

}  // namespace Module
