#include "framework/kit/NavMoveCtrl.h"

#include <cmath>

#include "engine/navigation/NavAgent.h"
#include "engine/object/SceneObject.h"
#include "framework/core/run/GameDebug.h"

namespace Module {

NavMoveCtrl::NavMoveCtrl(Ref<INavMoveObject> owner) : AgentCtrl(std::move(owner)) {
    this->owner->onSwitchStation.Add({this, &NavMoveCtrl::OnOwnerSwitchStation});
    SetNavEnable(true);
    OnOwnerSwitchStation();
}

void NavMoveCtrl::OnOwnerSwitchStation() {
    NavAgent& agent = owner->navmesh();
    if (!agent.isOnMesh()) return;
    agent.stoppingDistance = owner->stopMoveDistance();
    agent.speed = turning ? 0 : owner->moveSpeed();
    agent.isStopped = isStop();
    agent.autoBraking = owner->autoBraking();
}

bool NavMoveCtrl::isStop() const {
    return paused || stopped || _station == MoveStation::Idle || std::abs(owner->moveSpeed()) < 0.0001f;
}

bool NavMoveCtrl::isMoveEnd() const {
    NavAgent& agent = owner->navmesh();
    return !agent.pathPending() && !agent.hasPath() && agent.isOnMesh();
}

template <class Way>
bool NavMoveCtrl::Begin(const Way& way, Moved callback) {
    NavAgent& agent = owner->navmesh();
    if (!agent.isOnMesh()) return false;
    moved = std::move(callback);
    _station = MoveStation::Moving;
    stopped = false;
    OnOwnerSwitchStation();
    if constexpr (std::is_same_v<Way, NavPath>)
        agent.SetPath(way);
    else
        agent.SetDestination(way);
    if (auto told = moved) told(false);
    return true;
}

bool NavMoveCtrl::MoveTo(const Vector3& position, Moved callback) {
    return Begin(position, std::move(callback));
}
bool NavMoveCtrl::MoveTo(const NavPath& path, Moved callback) {
    return Begin(path, std::move(callback));
}

void NavMoveCtrl::StopMove() {
    stopped = true;
    OnOwnerSwitchStation();
}

void NavMoveCtrl::SetNavEnable(bool value) {
    owner->navmesh().enabled(value);
}

bool NavMoveCtrl::CalculatePath(const Vector3& moveTarget) {
    return owner->navmesh().CalculatePath(moveTarget, calculated);
}
bool NavMoveCtrl::CanMoveTo(const Vector3& moveTarget) {
    return CalculatePath(moveTarget) && calculated.status == PathStatus::Complete;
}

bool NavMoveCtrl::OnUpdate() {
    if (paused || _station == MoveStation::Idle) {
        pace = 0;
        return true;
    }
    OnOwnerSwitchStation();
    if (isMoveEnd()) {
        _station = MoveStation::Idle;
        if (auto told = std::exchange(moved, nullptr)) told(true);
    }
    Rotate(owner->faceDirection(), owner->rotateSpeed());
    return true;
}

void NavMoveCtrl::Rotate(const Vector3& faceDir, float speed) {
    Vector3 ahead = Flat(faceDir), normal = owner->terrainNormal();
    if (std::abs(speed) < 0.0001f) return;
    if (ahead.Length() <= 0.1f || normal.Length() <= 0.1f) {
        if (std::exchange(turning, false)) OnOwnerSwitchStation();  // there is nothing left to turn to
        return;
    }
    Quaternion wanted = Quaternion::FromToRotation(Vector3::up, normal) * Quaternion::LookRotation(ahead);
    Transform& body = owner->transform();
    constexpr float gathersWay = 0.15f, straight = 1;  // seconds; degrees
    float seconds = owner->GetDelatime(false);
    if (Quaternion::Angle(body.rotation(), wanted) < straight) pace = 0;
    pace = std::min(pace + seconds / gathersWay, 1.0f);
    Quaternion now = Quaternion::RotateTowards(body.rotation(), wanted, seconds * speed * pace);
    body.rotation(now);
    _moveDirection = now.Inverse() * (owner->navmesh().steeringTarget() - body.position()).Normalized();
    bool far = Quaternion::Angle(now, wanted) > owner->rotateToMove();
    if (std::exchange(turning, far) != far) OnOwnerSwitchStation();
    onLookRotation(wanted);
}

void NavMoveCtrl::Pause() {
    paused = true;
    OnOwnerSwitchStation();
}
void NavMoveCtrl::Continue() {
    paused = false;
    OnOwnerSwitchStation();
}

void NavMoveCtrl::OnAgentDead() {
    OnOwnerSwitchStation();
    SetNavEnable(false);
}

void NavMoveCtrl::OnDestroy() {
    if (owner) owner->onSwitchStation.Remove({this, &NavMoveCtrl::OnOwnerSwitchStation});
}

void NavMoveCtrl::EditorInit() {
    SceneObject& object = owner->transform().sceneObject();
    Ref<NavAgent> known = object.GetComponent<NavAgent>();
    NavAgent& agent = known ? *known : object.AddComponent<NavAgent>();
    agent.avoids = false;
    agent.enabled(false);
}

void NavMoveCtrl::OnDrawGizmos() {
    const NavPath& way = owner->navmesh().path();
    if (!owner->isLog()) return;
    for (size_t i = 1; i < way.corners.size(); i++) {
        Color color = i + 1 == way.corners.size()          ? Color{0, 1, 0, 1}
                      : way.status == PathStatus::Complete ? Color{1, 0.92f, 0, 1}
                                                           : Color{0.5f, 0.5f, 0.5f, 1};
        GameDebug::DrawCircle(0.2f, way.corners[i], color);
    }
}

}  // namespace Module
