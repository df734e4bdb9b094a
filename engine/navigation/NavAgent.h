#pragma once

#include <vector>

#include "engine/navigation/Navigation.h"

namespace Engine {

// Walks its object along the mesh to a destination. Speed changes hold at once; it does not turn its object.
class NavAgent : public Component {
    LAMPLIT_OBJECT(NavAgent, (Component), speed, stoppingDistance, autoBraking, priority)

public:
    float speed = 2;
    float stoppingDistance = 0.1f;
    bool autoBraking = true;  // slows down over the last half metre
    int priority = 50;
    bool isStopped = false;

    // Answered in the next frame: until then the path is pending.
    bool SetDestination(const Vector3& place);
    const Vector3& destination() const { return goal; }
    void SetPath(std::vector<Vector3> corners);
    void ResetPath();
    bool pathPending() const { return pending; }
    bool hasPath() const { return next < way.size(); }
    PathStatus pathStatus() const { return status; }
    const std::vector<Vector3>& corners() const { return way; }
    Vector3 steeringTarget() const { return hasPath() ? way[next] : place(); }
    float remainingDistance() const;
    Vector3 velocity() const { return moving; }
    bool isOnMesh() const;
    bool Warp(const Vector3& to);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Navigation;
    void Step(float seconds);
    void Plan();
    Vector3 place() const;
    Vector3 goal, moving;
    std::vector<Vector3> way;
    size_t next = 0;
    PathStatus status = PathStatus::Invalid;
    bool pending = false;
};

}  // namespace Engine
