/*
 * Checks on a beat whether a marked point is on the screen. Lanterns share one holder, the nearest
 * of them, and only the holder's reports leave as events; each check refreshes the lantern's own
 * distance and may make it the new holder.
 */
#include "game/props/SpecialPropMark.h"

#include "engine/platform/Screen.h"
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "game/player/Player.h"

void SpecialPropMark::OnFrame() {
    if (looks.Comes(Time::unscaledDeltaTime())) UpdateInCamera();
}

void SpecialPropMark::UpdateInCamera() {
    auto player = Player::player;
    if (!player || !player->evCamera || !tar) return;
    Vector3 at = player->evCamera->WorldToScreen(tar->position());
    // A point behind the camera can still fall within the width and height, so its depth is tested
    // as well.
    isVisiable = at.z >= 0 && at.x >= 0 && at.y >= 0 && at.x <= float(Screen::width()) &&
                 at.y <= float(Screen::height());
    isVisiable ? OnSaw() : OnUnSaw();
}

void SpecialPropMarkDenglong::OnCreated() {
    propBase = sceneObject().GetComponentInParent<FuHuoDengLongProp>();
    if (!minDisDenglong) minDisDenglong = this;
}

void SpecialPropMarkDenglong::UpdateInCamera() {
    SpecialPropMark::UpdateInCamera();
    if (!minDisDenglong) minDisDenglong = this;
    auto player = Player::player;
    if (!player) return;
    distance2player = (player->cameraRoot->position() - transform().position()).Length();
    // The holder compares with itself here and returns, with its distance refreshed. Another
    // lantern must be strictly nearer: 4 takes over from 5, 5 does not.
    if (distance2player >= minDisDenglong->distance2player) return;
    minDisDenglong = this;
    // The check above ran while another lantern was the holder, so its report was dropped; it is
    // repeated now.
    if (isVisiable) OnSaw();
}

void SpecialPropMarkDenglong::Tell(bool isSeen) {
    if (minDisDenglong.Get() != this) return;
    EventCenter::Dispatch(Events::OnSpecialPropSaw, isSeen, tar,
                          propBase && propBase->IsOpen() ? light : unlight);
}

void SpecialPropMarkDenglong::OnDisabled() {
    if (minDisDenglong.Get() != this) return;
    // This must come before the holder is cleared, because Tell is silent for anyone else.
    OnUnSaw();
    minDisDenglong = {};
}
