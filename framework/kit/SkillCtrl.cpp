/*
 * Keeps an agent's skills, ticks them and decides which may be released. An active skill occupies
 * current from TryRelease until its end callback clears it, and isBusy() blocks other active ones
 * meanwhile; passive skills are released without touching current. While idle, OnUpdate asks the
 * owner for the skill it wants next, which UpdateRelease then tries. Skill hooks can call back
 * into this class, hence the pins and copies around such calls.
 */
#include "framework/kit/SkillCtrl.h"

#include <algorithm>

#include "framework/core/waits/Async.h"

namespace Module {

void SkillCtrl::Load(std::vector<Pin<Skill>> added) {
    // All are listed before the first is initialised, so an OnInit that looks through the agent's
    // skills finds the whole batch.
    skills.insert(skills.end(), added.begin(), added.end());
    for (auto& skill : added) {
        skill->OnLoadToOwner(*owner);
        skill->isActive(true);
    }
}

void SkillCtrl::Forget(const Pin<Skill>& skill) {
    skill->OnUnload();
    if (current.Handle() == skill.Handle()) current = nullptr;
    if (ready.Handle() == skill.Handle()) ready = nullptr;
}

void SkillCtrl::RemoveSkill(const std::string& name) {
    auto found =
        std::find_if(skills.begin(), skills.end(), [&](auto& skill) { return skill->name() == name; });
    if (found == skills.end()) return;
    // The pin keeps the skill alive once it is off the list, and OnUnload runs when it can no
    // longer be found there.
    Pin<Skill> removed = *found;
    skills.erase(found);
    Forget(removed);
}

void SkillCtrl::ClearSkill() {
    for (auto& skill : std::exchange(skills, {})) Forget(skill);
}

bool SkillCtrl::CanReleaseSkill(const Ref<IActiveSkill>& skill) const {
    return skill && owner->canReleaseSkill() && !isBusy() && skill->isReadyRelease();
}

bool SkillCtrl::TryRelease(const Ref<IActiveSkill>& skill, Released callback) {
    if (!CanReleaseSkill(skill)) return false;
    // The argument may be a reference to ready itself, which can change during Release; the pin
    // still holds the skill for OnReleasingSkill.
    Pin<IActiveSkill> kept = skill;
    current = skill;  // it may end before Release returns
    skill->Release([self = Ref<SkillCtrl>(this), callback = std::move(callback)](bool complete) {
        // Called while current is still set, so another TryRelease from within this callback is
        // refused as busy.
        if (callback) callback(complete);
        if (self) self->current = nullptr;
    });
    owner->OnReleasingSkill(*kept);
    return true;
}

bool SkillCtrl::UpdateRelease(Released callback) {
    if (isBusy() || !ready) return false;
    if (TryRelease(std::move(callback))) return true;
    ready->UpdateTry();
    return false;
}

void SkillCtrl::UpdateCheck() {
    if (ready) ready->UpdateTry();
}

Ref<IPassiveSkill> SkillCtrl::TriggerPassive(const std::function<bool(IPassiveSkill&)>& predicate,
                                             Released callback, const Args& args) {
    // Goes by index and pins each skill, since Trigger and the predicate may change the list.
    // Trigger is asked last, only of a skill that is ready and fits, because a yes there takes the
    // occasion.
    for (size_t i = 0; i < skills.size(); i++) {
        Pin<Skill> skill = skills[i];
        auto passive = skill.As<IPassiveSkill>();
        if (!passive || !passive->isReadyRelease() || (predicate && !predicate(*passive)) ||
            !passive->Trigger(args))
            continue;
        skill->Release(std::move(callback));
        owner->LogFormat("{0} 触发被动技能 {1}", {owner->logName(), skill->name()});
        return passive;
    }
    return {};
}

bool SkillCtrl::BreakSkill(BreakSkillFlag flag) {
    if (!isBusy()) return false;
    // The skill may refuse in OnBreak and run on, so true means that one was running, not that it
    // stopped.
    Pin<IActiveSkill>(current)->Break(flag);  // which also ends that it is the current one
    return true;
}

Method SkillCtrl::ClearCD() {
    // A further call during the wait adds nothing, as the first one will clear the cooldowns for
    // both.
    if (clearingWaits) co_return;
    clearingWaits = true;
    if (isBusy()) co_await Async::WaitUntil([this] { return !isBusy() || !owner; }, this);
    clearingWaits = false;
    if (owner) ResetSkillCD();
}

void SkillCtrl::ResetSkillCD() {
    // Works on a copy, because OnCdEnd hooks may add or remove skills.
    for (auto& skill : std::vector(skills))
        if (skill->station() == SkillStation::CD) skill->EnterReady();
}

bool SkillCtrl::OnUpdate() {
    if (!isBusy()) ready = owner->RefreshReadySkill();
    // A skill whose action ended stops the round: if that is the second of three, the third is not
    // ticked until the next frame.
    for (size_t i = 0; i < skills.size(); i++)
        if (!Pin<Skill>(skills[i])->OnUpdate()) return false;
    return true;
}

void SkillCtrl::Pause() {
    // Repeated pauses reach the running skill only once.
    if (std::exchange(paused, true)) return;
    if (current) current->Pause();
}

void SkillCtrl::Continue() {
    paused = false;
    if (current) current->Continue();
}

}  // namespace Module
