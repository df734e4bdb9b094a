#pragma once

#include "engine/object/Transform.h"
#include "game/player/body/PlayerSide.h"

// What moves the player against its will: pushes, and whoever drags it along.
class PlayerPush : public PlayerSide {
    LAMPLIT_OBJECT(PlayerPush, (PlayerSide))

public:
    bool isImpactMove() const { return isPushed; }
    void AddImpact(Vector3 direction, float force);
    void StartDragMove(const Ref<Transform>& target, const Vector3& puller);
    void EndDragMove();
    bool Move(float seconds);  // after each frame; true while something drags it

private:
    bool isPushed = false;
    Vector3 impact;
    Ref<Transform> dragTarget;
    Vector3 dragOffest;
};
