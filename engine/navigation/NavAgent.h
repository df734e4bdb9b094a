#pragma once

#include "engine/navigation/Navigation.h"
#include "engine/object/Component.h"

namespace Engine {

// Walks its object along the mesh to a destination. Changes of speed hold at once; it does not turn its
// object.
class NavAgent : public Component {
    LAMPLIT_OBJECT(NavAgent, (Component), speed, stoppingDistance, autoBraking, radius, avoids, priority,
                   areaMask)

public:
    float speed = 2;
    float stoppingDistance = 0.1f;
    bool autoBraking = true;  // slows down over the last half metre
    bool isStopped = false;
    float radius = 0.35f;
    bool avoids = false;  // steps aside for others that do, but not for those of a higher number
    int priority = 50;    // the lower one goes first
    unsigned areaMask = Navigation::everywhere;

    // Answered in a later frame; until then the path is pending and the old one is followed. False off the
    // mesh.
    bool SetDestination(const Vector3& place);
    const Vector3& destination() const { return goal; }
    bool CalculatePath(const Vector3& to, NavPath& path) const;
    bool SetPath(const NavPath& path);
    void ResetPath();

    bool pathPending() const { return pending; }
    // And has not walked it yet, but for a millimetre that rounding may leave.
    bool hasPath() const { return WayLeft() > stoppingDistance + 0.001f; }
    const NavPath& path() const { return way; }
    Vector3 steeringTarget() const { return way.corners.empty() ? place() : way.corners[next]; }
    float remainingDistance() const;  // along the path; endless while it is pending
    Vector3 velocity() const { return moving; }
    bool isOnMesh() const;
    void Push(const Vector3& way);  // as far as the mesh goes; it walks on from there
    // To the nearest place on the mesh. False, and nothing happens, when there is none near.
    bool Warp(const Vector3& to);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Navigation;
    static void UpdateAll(float seconds);
    void Ask();   // for a way from here to the goal
    void Plan();  // the answer
    void Step(float seconds);
    Vector3 Walk(Vector3 at, float seconds);
    Vector3 StepAside(float seconds) const;  // from those that it touches
    // Walks around those that stand, and lets through who comes towards it and goes first: waits beside the
    // other's way, or backs out of a door.
    Vector3 Meet(Vector3 to, float seconds) const;
    bool FindWayAround(const NavAgent& stander, Vector3& past) const;
    float NearTo(const NavAgent& other) const { return radius + other.radius + 0.05f; }
    float WayLeft() const;
    Vector3 place() const;

    Vector3 goal, moving;
    Vector3 heading;  // where it wants to go just now
    Vector3 left;     // where its last step put it
    NavPath way;
    size_t next = 0;
    unsigned meshVersion = 0;
    bool pending = false, asked = false;
};

}  // namespace Engine
