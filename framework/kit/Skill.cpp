/*
 * Carries one skill through its cycle: Ready, OnRelease while its actions run in turn, CD while
 * the cooldown runs, and Ready again. Release starts the first action, OnUpdate ticks whatever is
 * under way, and EndAction either moves to the next action or closes the release; Break takes that
 * same way out with complete = false. Hooks and callbacks may change the skill's state in the
 * middle of a step, so the code asks runningAction() again after calling them.
 */
#include "framework/kit/Skill.h"

namespace Module {

Pin<Skill> Skill::Copy() const {
    const ClassInfo* info = Classes::Of(*this);
    Pin<Object> copy = info->create();
    info->Copy(*this, *copy, {});
    return copy.As<Skill>();
}

void Skill::OnLoadToOwner(ISkillObject& agent) {
    owner = agent;
    OnInit(agent);
}

Pin<ISkillAction> Skill::runningAction() const {
    // While ending is set this yields nothing, so Break and EndAction called from the end
    // callbacks return without doing anything.
    return _station == SkillStation::OnRelease && !ending ? _actions[actionIndex] : nullptr;
}

float Skill::cdTotalTime() const {
    auto timed = _cd.As<SkillAction::TimeAction>();
    return timed ? timed->targetTime : 0;
}

float Skill::cdTime() const {
    auto timed = _cd.As<SkillAction::TimeAction>();
    return timed ? timed->remainTime() : 0;
}

void Skill::station(SkillStation value) {
    if (value == _station) return;
    // Stored before the event goes out, so a listener that asks station() already gets the new
    // value.
    _station = value;
    onStationChanged(_isActive, value);
}

void Skill::isActive(bool value) {
    if (!value) Break(BreakSkillFlag::WithAnimation | BreakSkillFlag::BreakAction);
    if (value != _isActive) onStationChanged(value, _station);
    _isActive = value;
}

// Each hook may break the skill, which is then over: nothing more of the release happens.
void Skill::Release(std::function<void(bool)> callback) {
    onReleaseEnd = std::move(callback);
    // runningAction() indexes the list during a release, so the list must not be empty.
    if (_actions.empty()) PushAction(New<SkillAction::EmptyAction>());
    actionIndex = 0;
    station(SkillStation::OnRelease);
    OnRelesePrepare();
    if (auto first = runningAction()) first->OnStart();
    if (runningAction()) OnReleaseStart();
    LogFormat("{0} 开始释放技能 {1}", {logName(), name()});
}

bool Skill::OnUpdate() {
    if (auto action = runningAction()) {
        if (action->isEnd()) {
            action->OnEnd(true);
            EndAction(true);
            return false;
        }
        action->OnUpdate();
        // The action's own update may have broken the skill, and then no progress is reported for
        // it.
        if (runningAction() == action) OnActionUpdate(*action, action->percent());
    } else if (_cd && _station == SkillStation::CD) {
        if (_cd->isEnd()) {
            _cd->OnEnd(true);
            CdEnd();
        } else {
            _cd->OnUpdate();
            OnCdUpdate(_cd->percent());
        }
    }
    return true;
}

void Skill::EndAction(bool complete) {
    auto running = runningAction();
    if (!running) return;
    // Of three actions, index 0 moves on, as 0 + 1 < 3; at index 2 the release is over. A broken
    // skill skips the rest whatever its index.
    if (complete && actionIndex + 1 < _actions.size()) {
        OnActionEnd(*running);
        if (runningAction() != running) return;
        auto next = _actions[++actionIndex];
        next->OnStart();
        if (runningAction() == next) OnActionEnter(*next);
        return;
    }
    ending = true;  // whoever hears of it cannot end it once more
    LogFormat("{0}技能{1}结束", {logName(), name()});
    // Taken out before it is called, so it runs once per release. The station is still OnRelease
    // at this point.
    if (auto callback = std::exchange(onReleaseEnd, nullptr)) callback(complete);
    OnReleaseEnd(complete);
    ending = false;
    actionIndex = 0;
    // By default cdTotalTime() is 0 for a cooldown that is no TimeAction, so such a skill goes
    // straight back to Ready.
    if (_cd && cdTotalTime() > 0)
        EnterCd();
    else
        CdEnd();
}

void Skill::EnterCd() {
    station(SkillStation::CD);
    _cd->OnStart();
    OnCdStart();
    LogFormat("开技能{0}进入CD", {name()});
}

void Skill::CdEnd() {
    station(SkillStation::Ready);
    OnCdEnd();
    LogFormat("{0} 开技能 {1} Cd 结束", {logName(), name()});
}

bool Skill::Break(BreakSkillFlag flag) {
    auto running = runningAction();
    if (!running || !OnBreak(flag)) return false;
    // Without BreakAction the action gets no OnEnd, so an AnimationAction, for one, leaves its
    // animation playing.
    if (Has(flag, BreakSkillFlag::BreakAction)) running->OnEnd(false);
    EndAction(false);
    LogFormat("打断技能 {0}", {name()});
    return true;
}

void Skill::Pause() {
    if (auto running = runningAction()) running->OnPause();
    if (_cd && _station == SkillStation::CD) _cd->OnPause();
}

void Skill::Continue() {
    if (auto running = runningAction()) running->OnContinue();
    if (_cd && _station == SkillStation::CD) _cd->OnContinue();
}

void Skill::OnUnload() {
    for (auto& action : _actions) action->Dispose();
    OnDispose();
}

}  // namespace Module
