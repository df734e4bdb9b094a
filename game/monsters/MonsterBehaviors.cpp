#include "game/monsters/MonsterBehaviors.h"

#include <algorithm>
#include <cmath>

#include "framework/core/Async.h"
#include "framework/core/ExtendUtil.h"
#include "framework/core/MaskLayer.h"
#include "framework/core/TimeHelper.h"
#include "framework/kit/PhysicsTools.h"
#include "game/player/Player.h"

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

// The circling

void Confrontation::OnStart(ISimpleBehaviorObject& owner, const Args& args) {
    SimpleBehavior::OnStart(owner, args);
    monster = Ref<AttackMonster>(dynamic_cast<AttackMonster*>(this->owner.Get()));
    standTime = 0;
    switchCount = 0;
    _moveDir = GetMoveDir(isBack, 5, *monster);
    if (!dodge)
        for (auto& skill : monster->skillCtrl()->allSkill())
            if (auto one = skill.As<IConfrontationSkill>()) dodge = one;
    if (dodge) dodge->behavior(this);
    monster->tili = monster->data().MonsterStrength;
    isBack = true;
}

int Confrontation::moveDir() const {
    if (dodge && dodge->station() == SkillStation::OnRelease) return dodge->moveToward();
    return isBack ? 0 : _moveDir;
}

Vector3 Confrontation::faceDirection() const {
    return Player::player ? Player::player->chasePoint() - monster->transform().position()
                          : monster->transform().forward();
}

TaskStatus Confrontation::OnUpdate() {
    if (!monster || !Player::player) return TaskStatus::Failure;
    Vector3 stand = GetMinWallPoint(monster->transform().right() * float(moveDir()));
    if (!CaclutateMove(stand)) return TaskStatus::Running;
    Vector3 face = faceDirection(), way = stand - monster->transform().position();
    face.y = way.y = 0;
    if (face.Length() > 0.01f) way = Quaternion::LookRotation(face).Inverse() * way;
    way = way.Normalized();
    SmoothDampToDir({-way.x, 0, -way.z});
    if (dodge && dodge->isReadyRelease() && dodge->isWanted())
        monster->skillCtrl()->TryRelease(Ref<IActiveSkill>(dodge.Get()));
    return TaskStatus::Running;
}

// On the ring around the player on which it stands.
Vector3 Confrontation::GetOriPoint(const Vector3& monsterPoint, const Vector3& playerPoint) const {
    Vector3 way = monsterPoint - playerPoint;
    auto& data = monster->data();
    return playerPoint +
           way.Normalized() * std::clamp(way.Length(), data.standMin, std::max(data.standMin, data.standMax));
}

Vector3 Confrontation::GetMinWallPoint(const Vector3& dir) const {
    Vector3 from = monster->transform().position(), edge;
    Vector3 point = GetOriPoint(from, Player::player->chasePoint()) + dir.Normalized();
    return Navigation::IsFree(from, point, edge) ? point : edge;
}

bool Confrontation::isBehindHim() const {
    Vector3 way = monster->transform().position() - Player::player->chasePoint();
    return Vector3::Angle(Player::player->transform().forward(), {way.x, 0, way.z}) > 75;
}

bool Confrontation::CaclutateMove(const Vector3& standPostion) {
    auto& data = monster->data();
    standTime += monster->GetDelatime() * (isBehindHim() ? std::max(data.standBackK, 1.0f) : 1);
    switchStandTime += monster->GetDelatime();
    if (standTime >= data.standTime) {
        monster->ExitConfrontation();
        return false;
    }
    if (switchStandTime >= data.standTurnTime) {
        SwitchFightLevel();
        switchStandTime = 0;
        return true;
    }
    if (monster->missPlayerTime >= 1) SwitchFightLevel();
    monster->MoveTo(MoveStyle::Walk, standPostion, [self = Ref<Confrontation>(this)](bool arrived) {
        if (!arrived || !self) return;
        self->SwitchFightLevel();
        self->isBack = false;
    });
    return true;
}

// To the other side. Who changes sides all the time gets nowhere, and comes on.
Method Confrontation::SwitchFightLevel() {
    _moveDir = moveDir() == 1 ? -1 : moveDir() == -1 ? 1 : _moveDir;
    switchCount++;
    if (switchCount > 3) {
        if (monster->toPlayerDistance() <= monster->data().DRoar)
            monster->Roar([self = Ref<Confrontation>(this)] {
                if (self) self->Exit();
            });
        else
            Exit();
    }
    Async::StopAsync(this);
    co_await Async::WaitforSeconds(2, this);
    switchCount = 0;
}

void Confrontation::SmoothDampToDir(const Vector3& dir) {
    if (!monster->smoothDampToDir) return;
    Animator& body = monster->animator();
    Vector3 now{body.GetFloat("moveLeft"), 0, body.GetFloat("moveFoward")};
    now = SmoothDamp(now, dir, smothFoward, monster->smoothDampTime, monster->GetDelatime());
    body.SetFloat("moveFoward", now.z);
    body.SetFloat("moveLeft", now.x);
}

void Confrontation::OnEnd() {
    switchCount = 0;
    if (monster) {
        monster->animator().SetFloat("moveFoward", -1);
        monster->animator().SetFloat("moveLeft", 0);
    }
    Async::StopAsync(this);
}

void Confrontation::Exit() {
    if (monster) monster->ExitConfrontation();
}

int Confrontation::GetMoveDir(bool isBack, float distance, const Monster& agent) {
    Vector3 from = agent.transform().position(), right = agent.transform().right();
    auto room = [&](const Vector3& side) {  // up to the first obstacle
        Vector3 edge;
        if (!Navigation::IsFree(from, from + side * distance, edge)) return (edge - from).Length();
        RaycastHit hit;
        return PhysicsTools::Raycast(agent.targetPoint(), side, hit, distance, MaskLayer::obstacal)
                   ? hit.distance
                   : distance;
    };
    float left = room(-right), rightRoom = room(right);
    int side = left == rightRoom ? (left < distance ? 0 : RandomHelper::RandomSymbol())
                                 : (left < rightRoom ? 1 : -1);
    return isBack ? -side : side;
}

// Small movements

void IdleStyle::OnCreated() {
    monster = sceneObject().GetComponent<Monster>();
}

void IdleStyle::OnFrame() {
    bool stands = autoRandomIdle && monster && monster->fightState() == FightState::Normal &&
                  monster->moveStyle() == MoveStyle::None &&
                  monster->idleStatus() == MonsterIdleStatus::Normal;
    if (!stands) {
        currTime = 0;
        return;
    }
    currTime += TimeHelper::deltaTime();
    if (currTime >= 2 * interval) isStyle = false;
    if (currTime >= interval) Style();
}

void IdleStyle::Style() {
    if (isStyle || !monster) return;
    isStyle = true;
    Animator& body = monster->animator();
    body.ResetTrigger(outFree);
    if (!styleKey.empty()) body.SetFloat(styleKey, float(Random::Range(int(range.x), int(range.y) + 1)));
    body.SetTrigger(triggerKey);
    currTime = 0;
}

void IdleStyle::BreakFree() {
    if (!std::exchange(isStyle, false)) return;
    if (!outFree.empty()) monster->animator().SetTrigger(outFree);
    currTime = 0;
}
