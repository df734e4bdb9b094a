/*
 * Turns drags and keys into the motion of one body, frame by frame. Drags go through Look, which
 * State can call as well, and which turns the body sideways but only the eyes up and down. Keys
 * give a goal that the pace eases towards, and the distance really covered drives the bobbing head
 * and the sound of steps.
 */
#include "game/yard/YardWalker.h"

#include "engine/asset/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/input/Input.h"
#include "engine/loop/State.h"
#include "engine/math/Random.h"
#include "engine/math/Scalar.h"
#include "engine/object/World.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/InputField.h"

namespace Yard {

Ref<YardWalker> YardWalker::visitor() {
    static Ref<YardWalker> known;  // asked for by several things in each frame
    // Searched for again when the one that was known is gone, as after a change of scene.
    if (!known) known = World::FindComponent<YardWalker>();
    return known;
}

void YardWalker::OnStart() {
    body = sceneObject().GetComponent<CharacterController>();
    heading = transform().eulerAngles().y;
    // Brings the angle to between -180 and 180. Eyes raised by 10 degrees may read 350, which Look
    // would clamp to 60 instead of keeping at -10.
    if (eyes) pitch = std::remainder(eyes->localEulerAngles().x, 360.0f);
    State::SetLook([self = Ref<YardWalker>(this)](float right, float down) {
        if (self) self->Look(right, down);
    });
    State::Add("visitor", [self = Ref<YardWalker>(this)] {
        Vector3 at = self ? self->transform().position() : Vector3();
        return Json{{"x", at.x}, {"y", at.y}, {"z", at.z}};
    });
}

void YardWalker::Look(float right, float down) {
    heading += right;
    pitch = std::clamp(pitch + down, -60.0f, 60.0f);
    transform().localEulerAngles({0, heading, 0});
    if (eyes) eyes->localEulerAngles({pitch, 0, 0});
}

void YardWalker::OnFrame() {
    // A drag counts by where the finger was before this move, so one that comes from a control
    // doesn't turn the view. 50 to the right turns by 6 degrees.
    for (auto& touch : Input::touches())
        if (touch.phase == Touch::Phase::Moved && Canvases::HitTest(touch.position - touch.delta).empty())
            Look(touch.delta.x * 0.12f, -touch.delta.y * 0.12f);

    auto writes = World::FindComponent<InputField>();
    Vector3 wish;
    if (!writes || !writes->isFocused()) {
        wish.x = float(Input::isDown("D")) - float(Input::isDown("A"));
        wish.z = float(Input::isDown("W")) - float(Input::isDown("S"));
    }
    Vector3 goal = transform().rotation() * wish.Normalized() * speed;
    // The exponent makes the easing independent of the frame rate: one frame of 1/60 s closes 18%
    // of the gap, as do two of 1/120 s together.
    pace = Vector3::Lerp(pace, goal, 1 - std::exp(-12 * Time::deltaTime()));
    if (!body) return;
    Vector3 before = transform().position();
    body->SimpleMove(pace);
    walked += Vector3::Distance(before, transform().position());

    // The head rises and falls with each step, and each step is heard.
    constexpr float stride = 0.85f;
    // A whole stride is a whole wave, so the head doesn't jump when a stride is taken off below.
    // It stays within 2.2 cm of 1.55 and comes to rest with the pace.
    if (eyes)
        eyes->localPosition(
            {0, 1.55f + 0.022f * std::sin(walked / stride * 2 * pi) * Clamp01(pace.Length() / speed), 0.08f});
    if (walked >= stride) {
        walked -= stride;
        auto source = sceneObject().GetComponent<AudioSource>();
        if (source && !steps.empty()) {
            source->clip = Assets::Get<AudioClip>(steps[size_t(Random::Range(0, int(steps.size())))]);
            source->Play();
        }
    }
}

}  // namespace Yard
