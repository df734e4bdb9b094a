#pragma once

#include "engine/math/Quaternion.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Callback.h"
#include "framework/kit/AgentObject.h"

namespace Module {

LAMPLIT_DEFINE_ENUM(MoveStation, Idle, Moving)

// Walks an agent over the navigation mesh and turns it to where it wants to look. What lies too far to the
// side it first turns to on the spot.
class NavMoveCtrl : public AgentCtrl<INavMoveObject> {
public:
    explicit NavMoveCtrl(Ref<INavMoveObject> owner);

    // The callback hears false at once, when the move has begun, and true on arrival. A new move replaces it.
    // False off the mesh.
    using Moved = std::function<void(bool arrived)>;
    bool MoveTo(const Vector3& position, Moved callback = nullptr);
    bool MoveTo(const NavPath& path, Moved callback = nullptr);
    void StopMove();
    void SetNavEnable(bool active);

    bool CalculatePath(const Vector3& moveTarget);
    bool CanMoveTo(const Vector3& moveTarget);  // the whole way
    const NavPath& path() const { return calculated; }

    MoveStation station() const { return _station; }
    bool isStop() const;
    bool isMoveEnd() const;
    bool isTurning() const { return turning; }  // on the spot
    const Vector3& moveDirection() const {
        return _moveDirection;
    }  // to the next corner, as the agent sees it
    bool dynamicCallback = false;
    Event<const Quaternion&> onLookRotation;  // what it turns to

    bool OnUpdate() override;
    void Pause() override;
    void Continue() override;
    void OnAgentDead() override;
    void OnDestroy() override;
    void EditorInit() override;
    void OnDrawGizmos() override;

private:
    void OnOwnerSwitchStation();
    template <class Way>
    bool Begin(const Way& way, Moved callback);
    void Rotate(const Vector3& faceDir, float speed);

    MoveStation _station = MoveStation::Idle;
    bool stopped = false, turning = false;
    float pace = 0;  // at which it turns already: 1 is all of its speed
    Moved moved;
    Vector3 _moveDirection;
    NavPath calculated;
};

}  // namespace Module
