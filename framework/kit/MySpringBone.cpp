#include "framework/kit/MySpringBone.h"

#include <algorithm>

#include "engine/time/Time.h"

namespace Module {

void MySpringBone::OnStart() {
    currentTipPos = transform().TransformPoint(springEnd);
}

void MySpringBone::OnAfterFrame() {
    Vector3 from = transform().position(), rest = transform().TransformPoint(springEnd);
    Vector3 force =
        (rest - currentTipPos) * bounciness + (rest - from).Normalized() * stiffness - velocity * dampness;
    velocity += force * Time::deltaTime();
    Vector3 tip = currentTipPos + velocity * Time::deltaTime();
    currentTipPos = from + (tip - from).Normalized() * springLength();
    TurnBones(rest);
}

static float Clamped(float angle, float most) {
    return std::clamp(angle > 180 ? angle - 360 : angle, -most, most);
}

void MySpringBone::TurnBones(const Vector3& rest) const {
    Vector3 step = (currentTipPos - rest) / float(std::max<size_t>(bones.size(), 1)), target = rest;
    for (auto& bone : bones) {
        target += step;
        if (!bone) continue;
        Quaternion turn = Quaternion::FromToRotation(-bone->right(), target - bone->position());
        bone->rotation(turn * bone->rotation());
        Vector3 angles = bone->localEulerAngles();
        bone->localEulerAngles({Clamped(angles.x, angleClamp.x), Clamped(angles.y, angleClamp.y),
                                Clamped(angles.z, angleClamp.z)});
    }
}

}  // namespace Module
