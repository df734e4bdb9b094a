#include "game/monsters/MonsterBehaviors.h"

#include "framework/core/values/ExtendUtil.h"

static Ref<Monster> MonsterOf(const Ref<ISimpleBehaviorObject>& owner) {
    return Ref<Monster>(dynamic_cast<Monster*>(owner.Get()));
}

void Idle::OnStart(ISimpleBehaviorObject& owner, const Args& args) {
    SimpleBehavior::OnStart(owner, args);
    if (auto monster = MonsterOf(this->owner)) monster->Idle(args.empty() ? 0 : ExtendUtil::ToInt(args[0]));
}

// The round

void Parallel::OnStart(ISimpleBehaviorObject& owner, const Args& args) {
    SimpleBehavior::OnStart(owner, args);
    index = 1;
    ParallerTo();
}

bool Parallel::Equals(const ISimpleBehavior* other) const {
    return SimpleBehavior::Equals(other) && static_cast<const Parallel*>(other)->targetPoint == targetPoint;
}

void Parallel::ParallerTo() {
    auto monster = MonsterOf(owner);
    if (!monster) return;
    targetPoint = monster->GetPatrolPoint(index);
    monster->AddStation(MonsterStation::Paraller);
    auto arrive = [self = Ref<Parallel>(this)](bool arrived) {
        auto walker = arrived && self ? MonsterOf(self->owner) : nullptr;
        if (!walker || !(walker->behavior<Parallel>() == self)) return;
        auto& creator = walker->editorData.creator;
        float rest =
            creator && creator->patrolWaitTime != 0 ? creator->patrolWaitTime : walker->data().xunTime;
        walker->WaitWhile(rest, false, [self] {
            if (self && self->owner && MonsterOf(self->owner)->behavior<Parallel>() == self)
                self->ParallerTo();
        });
    };
    monster->MoveTo(MoveStyle::Walk, targetPoint, arrive);
}

// The hunt

void Chase::OnStart(ISimpleBehaviorObject& owner, const Args& args) {
    SimpleBehavior::OnStart(owner, args);
    monster = MonsterOf(this->owner);
}

TaskStatus Chase::OnUpdate() {
    auto skills = monster ? monster->skillCtrl() : nullptr;
    if (!skills) return TaskStatus::Running;
    skills->UpdateRelease();
    if (!skills->isBusy()) monster->FaceTarget();
    return TaskStatus::Running;
}

// The search

bool CheckTarget::Equals(const ISimpleBehavior* other) const {
    return SimpleBehavior::Equals(other) && static_cast<const CheckTarget*>(other)->target == target;
}

void CheckTarget::OnStart(ISimpleBehaviorObject& owner, const Args& args) {
    SimpleBehavior::OnStart(owner, args);
    monster = MonsterOf(this->owner);
    if (!args.empty()) target = args[0].As<Vector3>(), hasTarget = true;
    monster->SwitchFightState(FightState::Alert, true);
    monster->StopWait(true);
    monster->RemoveStation(MonsterStation::Paraller);
    if (!hasTarget) return Look();
    monster->MoveTo(target, [self = Ref<CheckTarget>(this)](bool arrived) {
        if (arrived && self) self->Look();
    });
}

void CheckTarget::Look() {
    if (!monster || !(monster->behavior<CheckTarget>() == Ref<CheckTarget>(this))) return;
    monster->Check([self = Ref<CheckTarget>(this)] {
        if (self) self->status = TaskStatus::Success;
    });
}

TaskStatus CheckTarget::OnUpdate() {
    if (!monster) return TaskStatus::Failure;
    if (monster->ContainStation(MonsterStation::CheckLook) || hasExitCheck) return status;
    searchTime += monster->GetDelatime();
    if (searchTime < monster->data().FindRecallTime) return status;
    // It doesn't get there: it looks around where it is.
    hasExitCheck = true;
    bool stops =
        monster->MoveTo(monster->transform().position(), [self = Ref<CheckTarget>(this)](bool arrived) {
            if (arrived && self) self->Look();
        });
    if (!stops) Look();
    return status;
}
