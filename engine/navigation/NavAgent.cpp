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

// The mesh is only near the ground; feet are on it.
Vector3 OnGround(const Vector3& onMesh) {
    RaycastHit ground;
    return Physics::FindGround(onMesh + Vector3{0, 0.5f, 0}, 1, ground) ? ground.point : onMesh;
}

}  // namespace

void NavAgent::UpdateAll(float seconds) {
    for (NavAgent* agent : agents) agent->Step(seconds);
    // Answered last: whoever turns before it walks sees its way a frame ahead. Long searches, above all for
    // what cannot be reached, are spread over frames.
    int searched = 0;
    size_t served = 0;
    while (served < waiting.size() && searched < 1500) {
        if (Ref<NavAgent> agent = waiting[served++]; agent && agent->asked) {
            agent->Plan();
            searched += 100 + NavTiles::now->query->getNodePool()->getNodeCount();
        }
    }
    waiting.erase(waiting.begin(), waiting.begin() + long(served));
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
    next = way.corners.size() > 1 ? 1 : 0;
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
    goal = left = OnGround(on);
    transform().position(left);
    return true;
}

void NavAgent::Push(const Vector3& push) {
    Vector3 on;
    if (!NavTiles::now->Slide(place(), place() + push, areaMask, on)) return;
    left = OnGround(on);
    transform().position(left);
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

namespace {

// What lies off a line along `way` through `point`.
Vector3 Beside(const Vector3& at, const Vector3& point, const Vector3& way) {
    Vector3 off = Flat(at - point);
    return off - way * Vector3::Dot(off, way);
}

Vector3 Side(const Vector3& off, const Vector3& way) {
    return off.Length() > 0.01f ? off.Normalized() : Vector3{way.z, 0, -way.x};
}

}  // namespace

bool NavAgent::FindWayAround(const NavAgent& stander, Vector3& past) const {
    Vector3 there = stander.place(), side = Side(Beside(place(), there, heading), heading), end;
    float near = NearTo(stander);
    for (const Vector3& one : {side, side * -1}) {
        past = there + one * near;
        if (Navigation::IsFree(place(), past, end, areaMask) &&
            Navigation::IsFree(past, past + heading * near, end, areaMask))
            return true;
    }
    return false;
}

Vector3 NavAgent::Meet(Vector3 to, float seconds) const {
    const Vector3 here = place(), wanted = to - here;
    bool stands = heading == Vector3::zero, earlier = true;
    // Whoever has just waited or gone back only goes on where there is room to spare, or it would tremble.
    bool gaveWay = wanted != Vector3::zero && Vector3::Dot(moving, wanted) <= 0;
    for (NavAgent* other : agents) {
        if (other == this) earlier = false;
        bool otherStands = other->heading == Vector3::zero;
        if (other == this || !other->avoids || (stands && otherStands)) continue;
        // Of the one that walks: how far ahead is the other, and how far beside its line?
        const Vector3 there = other->place(), &way = otherStands ? heading : other->heading;
        float near = NearTo(*other);
        float ahead = Vector3::Dot(otherStands ? there - here : here - there, way);
        bool isCareful = gaveWay && !otherStands;
        if (ahead <= 0 || ahead > near + (isCareful ? 1.5f : 1) || std::abs(here.y - there.y) > 1.5f)
            continue;
        if (Beside(to, there, way).Length() >= near + (isCareful ? 0.15f : 0)) continue;

        Vector3 past;
        if (otherStands) {
            if (other->priority <= priority && FindWayAround(*other, past))
                to = here + Flat(past - here).Normalized() * Flat(to - here).Length();
            continue;
        }
        bool goesFirst = other->priority == priority ? earlier || stands : other->priority < priority;
        if (!goesFirst || Vector3::Dot(heading, way) > 0) continue;
        if (stands && other->priority == priority && other->FindWayAround(*this, past)) continue;
        Vector3 off = Beside(here, there, way), aside = Side(off, way), end;
        if (off.Length() >= near) return here;  // until it has passed
        float step = std::max(speed, 1.0f) * seconds;
        if (Navigation::IsFree(here, here + aside * step, end, areaMask)) return here + aside * step;
        return here + (way + aside) * (step * 0.7f);  // back out of a narrow place
    }
    return to;
}

void NavAgent::Step(float seconds) {
    bool wasOnItsWay = std::exchange(heading, {}) != Vector3::zero;
    if (seconds <= 0) {
        moving = {};
        return;
    }
    Vector3 start = place();
    bool pushed = Flat(start - left).Length() > 0.2f;
    if (!way.corners.empty() && (pushed || meshVersion != NavTiles::now->version)) Ask();
    left = start;

    Vector3 to = Walk(start, seconds), on;
    // Who only steps back to its place is not on its way.
    if (WayLeft() > stoppingDistance + (wasOnItsWay ? 0.3f : 0.6f)) heading = Flat(to - start).Normalized();
    if (avoids) to = Meet(to, seconds) + StepAside(seconds);
    moving = {};
    if (to == start || !NavTiles::now->Slide(start, to, areaMask, on)) return;
    // Others may have kept it short of a corner that it takes for passed.
    if (heading != Vector3::zero && Flat(on - start).Length() < 0.3f * Flat(to - start).Length()) Ask();
    on = OnGround(on);
    transform().position(on);
    moving = (on - start) / seconds;
    left = on;
}

}  // namespace Engine
