#include "game/player/body/Gait.h"

#include "engine/math/Scalar.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/AudioManager.h"

std::string Gait::GroundAt(const Vector3& feet) {
    RaycastHit hit;
    if (Physics::FindGround(feet + Vector3{0, 0.3f, 0}, 0.8f, hit))
        for (auto* at = &hit.collider->sceneObject(); at; at = at->parent()) {
            if (at->tag == "Wood") return "wood";
            if (at->tag == "Earth") return "earth";
            if (at->tag == "Water") return "water";
        }
    return "stone";
}

void Gait::Step(const Pace& pace) {
    walked = 0;
    isLeft = !isLeft;
    if (pace.sounds.empty()) return;
    auto& sound = pace.sounds[audioIndex++ % pace.sounds.size()];
    if (auto voice = AudioManager::Play(sound + GroundAt(transform().position()), transform()))
        voice->SetMaxVolume(pace.volume);
}

void Gait::Walk(const Pace& pace, float seconds) {
    sway = pace.sway;
    // Who begins to run or to creep doesn't jump to another place in the step.
    walked *= pace.interval / std::exchange(interval, pace.interval);
    if ((walked += seconds) >= interval) Step(pace);
}

void Gait::Bend(float speed) {
    bending -= speed;
}

void Gait::OnAfterFrame() {
    float seconds = TimeHelper::unscaledDeltaTime();
    if (seconds <= 0) return;
    // The head is lowest shortly after a foot has come down, and over the standing foot in the middle.
    float part = walked / interval, foot = isLeft ? -1.0f : 1.0f;
    Vector3 wanted{side * foot * std::sin(pi * part), -rise * std::cos(2 * pi * (part - 0.12f)), 0};
    offset = SmoothDamp(offset, wanted * std::exchange(sway, 0.0f), offsetChange, 0.06f, seconds);
    // The knees are a spring that doesn't swing back; one pushed from rest is what SmoothDamp would hold
    // still.
    float stiffness = 2 / softness, fade = std::exp(-stiffness * seconds);
    float push = (bending + stiffness * bent) * seconds;
    bending = (bending - stiffness * push) * fade;
    bent = (bent + push) * fade;
    head->localPosition(offset + Vector3{0, bent, 0});
    head->localEulerAngles({0, 0, -roll * offset.x / side});
}
