#include "game/player/body/PlayerPush.h"

#include "game/player/Player.h"
#include "game/player/body/PlayerDodge.h"
#include "game/player/body/PlayerHands.h"

using Station = PlayerStation;

void PlayerPush::AddImpact(Vector3 direction, float force) {
    direction = direction.Normalized();
    direction.y = std::abs(direction.y);
    impact += direction * force;
    isPushed = true;
}

void PlayerPush::StartDragMove(const Ref<Transform>& target, const Vector3& puller) {
    if (player->dodge->isSafe()) return;
    if (player->inTimeline || !player->AddStation(Station::DragMove)) return;
    player->hands->TakeBody(Keeper::Drag);
    dragOffest = player->CenterPostion() - target->position();
    dragTarget = target;
    player->LevelView();
    Vector3 way = puller - transform().position();
    transform().localEulerAngles({0, std::atan2(way.x, way.z) * toDegrees, 0});
    player->Squat(false);
}

void PlayerPush::EndDragMove() {
    player->RemoveStation(Station::DragMove);
}

bool PlayerPush::Move(float seconds) {
    auto& body = *player->characterController;
    if (isPushed && seconds > 0) {
        isPushed = impact.Length() > 0.2f;
        if (isPushed) body.Move(impact * seconds);
    }
    impact = Vector3::Lerp(impact, {}, Clamp01(5 * seconds));
    if (!player->ContainStation(Station::DragMove)) return false;
    if (dragTarget)
        transform().position(dragTarget->position() - body.center + dragOffest);
    else
        EndDragMove();  // whoever held it is gone
    return true;
}
