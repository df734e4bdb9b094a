/*
 * Each frame turns an object upright again, whatever its parent's tilt, and adds a small swing
 * made of two sines.
 */
#include "engine/render/shape/Hanging.h"

#include "engine/math/Scalar.h"
#include "engine/object/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {

void Hanging::OnAfterFrame() {
    const Transform* holder = transform().parent();
    Quaternion held = holder ? holder->rotation() : Quaternion{};
    Vector3 at = transform().position();  // so that neighbours don't swing in step
    float t = float(Time::sinceStart()) * 2 * pi / std::max(period, 0.1f) + at.x * 1.7f + at.z;
    Quaternion sway = Quaternion::Euler(swing * std::sin(t), 0, swing * std::sin(t * 0.83f + 1));
    // From right to left: the parent's turn, the turn that brings its up back to vertical, then
    // the sway.
    transform().rotation(sway * Quaternion::FromToRotation(held * Vector3::up, Vector3::up) * held);
}

}  // namespace Engine
