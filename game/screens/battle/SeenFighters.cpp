#include "game/screens/battle/SeenFighters.h"

#include <algorithm>

#include "framework/core/space/MaskLayer.h"
#include "framework/kit/PhysicsTools.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/IMonster.h"

std::vector<Rect> SeenFighters() {
    constexpr float far = 10, close = 4;
    std::vector<Rect> all;
    auto eye = AboveFlow::playerCamera();
    if (!eye) return all;
    for (auto& monster : IMonsterCtrl::Living()) {
        if (monster->toPlayerDistance() > (monster->isFighting() ? far : close)) continue;
        Vector3 feet = monster->transform().position(), middle = monster->targetPoint();
        float height = std::clamp(2 * (middle.y - feet.y), 0.6f, 3.0f);
        Vector3 up{0, height / 2, 0};
        if (eye->WorldToScreen(middle + up).z < 0.1f || eye->WorldToScreen(middle - up).z < 0.1f) continue;
        RaycastHit wall;  // or a closed door
        Vector3 from = eye->transform().position(), way = middle - from;
        if (PhysicsTools::Raycast(from, way, wall, way.Length(), MaskLayer::obstacal)) continue;
        Vector2 head = UIController::Convert3DToUI(eye, middle + up),
                foot = UIController::Convert3DToUI(eye, middle - up);
        float tall = head.y - foot.y, wide = tall * 0.45f;
        all.push_back({(head.x + foot.x - wide) / 2, foot.y, wide, tall});
    }
    return all;
}
