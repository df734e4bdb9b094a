#include "game/monsters/Confrontation.h"

#include <algorithm>
#include <cmath>

#include "framework/core/space/MaskLayer.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/PhysicsTools.h"
#include "game/monsters/FaceRoomCtrl.h"
#include "game/monsters/SenseCtrl.h"
#include "game/player/Player.h"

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
    if (!onlyWaits) monster->tili = monster->data().MonsterStrength;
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
    if (onlyWaits && (monster->skillCtrl()->readyRelease() || !monster->isSeePlayer())) {
        Exit();
        return TaskStatus::Running;
    }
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
    float away = way.Length(),
          nearest = monster->room->standsFirm() ? std::min(away, data.standMin) : data.standMin;
    return playerPoint + way.Normalized() * std::clamp(away, nearest, std::max(nearest, data.standMax));
}

Vector3 Confrontation::GetMinWallPoint(const Vector3& dir) const {
    Vector3 from = monster->transform().position(), edge;
    Vector3 point = GetOriPoint(from, Player::player->chasePoint()) + dir.Normalized();
    return Navigation::IsFree(from, point, edge) ? point : edge;
}

// How fast its patience ends. Who turns his back, drinks or is out of breath is open to a blow.
float Confrontation::haste() const {
    auto& data = monster->data();
    auto& player = *Player::player;
    bool isBehindHim = player.HasBehind(monster->transform().position());
    bool isOpen = player.ContainStation(PlayerStation::UsePill) || player.ContainStation(PlayerStation::Weak);
    return std::max({1.0f, isBehindHim ? data.standBackK : 1, isOpen ? data.standOpenK : 1});
}

bool Confrontation::CaclutateMove(const Vector3& standPostion) {
    auto& data = monster->data();
    standTime += monster->GetDelatime() * haste();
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
    if (monster->senses->missPlayerTime >= 1) SwitchFightLevel();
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
        // Its way to the ring ends, too: from now on it would turn where it walks.
        if (monster->isFighting() && monster->moveStyle() != MoveStyle::None)
            monster->MoveTo(MoveStyle::Walk, monster->transform().position());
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
