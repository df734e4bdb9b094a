/*
 * Counts new taps while GMUI is set, and from the third on sends a ray through the finger to
 * switch the log of the monster it hits.
 */
#include "game/flow/TapAid.h"

#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/GamePlay.h"

void TapAid::Update() {
    static int mouseCount = 0;
    static float mouseTime = 0;
    // Each counted tap sets the time back to 0, so a second without another forgets the count.
    if (mouseCount > 0 && (mouseTime += TimeHelper::deltaTime()) >= 1) mouseCount = 0;

    auto& touches = Input::touches();
    if (touches.empty() || touches[0].phase != Touch::Phase::Began || touches[0].isForKey() ||
        !GamePlay::Instance()->GMUI)
        return;
    auto eye = AboveFlow::playerCamera();
    if (!eye) return;
    mouseTime = 0;
    // A third tap that misses keeps the count, so a fourth within the second tries again.
    if (++mouseCount < 3) return;
    RaycastHit hit;
    if (Physics::Raycast(eye->ScreenToRay(touches[0].position), 1000, hit, 1u << MaskLayer::monster) &&
        AboveFlow::switchMonsterLog(hit.collider->sceneObject()))
        mouseCount = 0;
}
