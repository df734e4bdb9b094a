#include "engine/navigation/NavAgent.h"

#include <recastnavigation/DetourNode.h>

#include <algorithm>
#include <limits>

#include "engine/navigation/NavTiles.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Physics.h"

namespace Engine {

namespace {

std::vector<NavAgent*> agents;
std::vector<Ref<NavAgent>> waiting;  // for an answer, the longest first

constexpr float nearMesh = 0.5f;

Vector3 Flat(const Vector3& v) {
    return {v.x, 0, v.z};
}

// The mesh is only near the ground; feet are on it.
Vector3 OnGround(const Vector3& onMesh) {
    RaycastHit ground;
    return Physics::FindGround(onMesh + Vector3{0, 0.5f, 0}, 1, ground) ? ground.point : onMesh;
}

}  // namespace

void NavAgent::UpdateAll(float seconds) {
    // Long searches, above all for what cannot be reached, are spread over frames.
    int searched = 0;
    size_t served = 0;
    while (served < waiting.size() && searched < 1500) {
        if (Ref<NavAgent> agent = waiting[served++]; agent && agent->asked) {
            agent->Plan();
            searched += 100 + NavTiles::now->query->getNodePool()->getNodeCount();
        }
    }
    waiting.erase(waiting.begin(), waiting.begin() + long(served));
    for (NavAgent* agent : agents) agent->Step(seconds);
}

void NavAgent::OnEnabled() {
    agents.push_back(this);
    left = place();
}

void NavAgent::OnDisabled() {
    std::erase(agents, this);
    ResetPath();
}

Vector3 NavAgent::place() const {
    return transform().position();
}

bool NavAgent::isOnMesh() const {
    Vector3 on;
    return isActiveAndEnabled() && Navigation::FindNearest(place(), nearMesh, on, areaMask);
}

void NavAgent::Ask() {
    if (!asked) waiting.push_back(Ref<NavAgent>(this));
    asked = true;
}

bool NavAgent::SetDestination(const Vector3& to) {
    if (!isOnMesh()) return false;
    goal = to;
    pending = true;
    Ask();
    return true;
}

bool NavAgent::CalculatePath(const Vector3& to, NavPath& path) const {
    return Navigation::FindPath(place(), to, path, areaMask);
}

bool NavAgent::SetPath(const NavPath& path) {
    if (!isOnMesh() || path.corners.empty()) return false;
    ResetPath();
    way = path;
    goal = way.corners.back();
    meshVersion = NavTiles::now->version;
    return true;
}

void NavAgent::ResetPath() {
    way.corners.clear();
    next = 0;
    pending = asked = false;
    moving = {};
}

bool NavAgent::Warp(const Vector3& to) {
    Vector3 on;
    if (!Navigation::FindNearest(to, 1, on, areaMask)) return false;
    ResetPath();
    left = OnGround(on);
    transform().position(left);
    return true;
}

float NavAgent::WayLeft() const {
    float sum = 0;
    Vector3 at = place();
    for (size_t i = next; i < way.corners.size(); at = way.corners[i++])
        sum += Flat(way.corners[i] - at).Length();
    return sum < 0.02f ? 0 : sum;
}

float NavAgent::remainingDistance() const {
    return pending ? std::numeric_limits<float>::infinity() : WayLeft();
}

void NavAgent::Plan() {
    pending = asked = false;
    meshVersion = NavTiles::now->version;
    Navigation::FindPath(place(), goal, way, areaMask);
    next = way.corners.size() > 1 ? 1 : 0;
}

Vector3 NavAgent::Walk(Vector3 at, float seconds) {
    float rest = WayLeft() - stoppingDistance;
    if (isStopped || rest <= 0) return at;
    float pace = speed * (autoBraking ? std::min(1.0f, 0.25f + rest / 0.5f) : 1);
    float reach = std::min(pace * seconds, rest);
    while (reach > 0) {
        Vector3 to = Flat(way.corners[next] - at);
        float distance = to.Length();
        if (distance > reach) return at + to * (reach / distance);
        at += to;
        reach -= distance;
        if (next + 1 == way.corners.size()) break;  // the last one stays: whoever is pushed off it walks back
        next++;
    }
    return at;
}

Vector3 NavAgent::StepAside(float seconds) const {
    Vector3 aside;
    float onOneSpot = 1;  // those that stand in each other part by the order of their coming
    for (NavAgent* other : agents) {
        if (other == this) onOneSpot = -1;
        if (other == this || !other->avoids || other->priority > priority) continue;
        Vector3 apart = place() - other->place();
        float distance = Flat(apart).Length(), near = radius + other->radius;
        if (distance >= near || std::abs(apart.y) > 1.5f) continue;
        Vector3 way = distance > 1e-3f ? Flat(apart) / distance : Vector3{onOneSpot, 0, 0};
        aside += way * (near - distance);
    }
    float length = aside.Length(), most = std::max(speed, 1.0f) * seconds;
    return length > most ? aside * (most / length) : aside;
}

void NavAgent::Step(float seconds) {
    moving = {};
    if (seconds <= 0) return;
    Vector3 start = place();
    bool pushed = Flat(start - left).Length() > 0.2f;
    if (!way.corners.empty() && (pushed || meshVersion != NavTiles::now->version)) Ask();
    left = start;

    Vector3 to = Walk(start, seconds), on;
    if (avoids) to += StepAside(seconds);
    if (to == start || !NavTiles::now->Slide(start, to, areaMask, on)) return;
    on = OnGround(on);
    transform().position(on);
    moving = (on - start) / seconds;
    left = on;
}

}  // namespace Engine
