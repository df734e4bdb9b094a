/*
 * Scales an element by how much the distance between the first two touches changed since the last
 * frame. The frame in which the second touch begins only sets the starting distance, so the
 * element does not jump.
 */
#include "framework/ui/TouchScale.h"

#include "engine/input/Input.h"
#include "engine/math/Scalar.h"

namespace Module {

void TouchScale::OnFrame() {
    auto& touches = Input::touches();
    if (touches.size() < 2 || !image) return;
    float distance = (touches[1].position - touches[0].position).Length();
    if (touches[1].phase == Touch::Phase::Began) {
        isTwoTouch = true;
        lastDistance = distance;
    }
    if (isTwoTouch) {
        // Fingers that move from 200 to 300 pixels apart at speed 0.1 add 100 / 100 * 0.1 = 0.1 to
        // x and y.
        float more = (distance - lastDistance) / 100 * speed;
        Vector3 scale = image->localScale();
        image->localScale({std::clamp(scale.x + more, minScale, maxScale),
                           std::clamp(scale.y + more, minScale, maxScale), 1});
        lastDistance = distance;
    }
    if (touches[1].phase == Touch::Phase::Ended) isTwoTouch = false;
}

}  // namespace Module
