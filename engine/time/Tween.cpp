/*
 * Moves values over time by calling each tween's apply function with an eased fraction.
 * Tweens::Update advances the running tweens by the frame's seconds; Tween::Update turns that into
 * a time, Show turns the time into a fraction and applies it, and End finishes the tween. Killing
 * only marks a tween, and the next Tweens::Update drops it from the list. A Sequence takes its
 * tweens out of that list and moves them itself with Seek, from inside one tween that spans the
 * whole time line.
 */
#include "engine/time/Tween.h"

#include <limits>
#include <memory>

#include "engine/object/Log.h"
#include "engine/time/Time.h"

namespace Engine {

float Eased(Ease ease, float t) {
    // Makes an in-and-out curve of two halves, the second mirrored. With quad, 0.25 gives 0.5 *
    // 0.5 / 2 = 0.125, and 0.75 gives 1 - 0.125 = 0.875.
    auto both = [t](auto in) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; };
    auto quad = [](float x) { return x * x; };
    auto cubic = [](float x) { return x * x * x; };
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::InQuad:
            return quad(t);
        case Ease::OutQuad:
            return 1 - quad(1 - t);
        case Ease::InOutQuad:
            return both(quad);
        case Ease::InCubic:
            return cubic(t);
        case Ease::OutCubic:
            return 1 - cubic(1 - t);
        case Ease::InOutCubic:
            return both(cubic);
        case Ease::InSine:
            return 1 - std::cos(t * pi / 2);
        case Ease::OutSine:
            return std::sin(t * pi / 2);
        case Ease::InOutSine:
            return (1 - std::cos(t * pi)) / 2;
        case Ease::OutBack:
            // Goes past the target and comes back: 0 at the start, about 1.09 half way, 1 at the
            // end. Apply functions must bear fractions above 1.
            return 1 + 2.70158f * cubic(t - 1) + 1.70158f * quad(t - 1);
    }
    return t;
}

static std::vector<Pin<Tween>> running;

float Tween::fullTime() const {
    // Loops of 0 count as one round.
    return loops < 0 ? std::numeric_limits<float>::infinity() : duration * float(std::max(loops, 1));
}

void Tween::Show() {
    if (bound && !target) return Kill();  // also where no Update looks: in a sequence, or moved by hand
    float local = 1;
    if (duration > 0) {
        // Capped at the last round, so that the end shows as 1 and not as the 0 of a further
        // round: with duration 2, 3 loops and time 6, round 3 becomes 2 and local is (6 - 4) / 2 =
        // 1. With pingPong the odd rounds run back, so two loops end at the start value.
        int round = std::min(int(time / duration),
                             loops < 0 ? std::numeric_limits<int>::max() : std::max(loops, 1) - 1);
        local = (time - float(round) * duration) / duration;
        if (pingPong && round % 2) local = 1 - local;
    } else if (backwards) {
        local = 0;
    }
    // Only the first Show passes begin, which is when apply reads its start value. Later rewinds
    // and loops use that same value.
    bool begin = !begun;
    begun = true;
    apply(curve.keys.empty() ? Eased(ease, local) : curve.Evaluate(local * curve.Duration()), begin);
}

void Tween::Seek(float seconds) {
    // Before the delay is over nothing is applied, as that would take the start value too early.
    // Once begun, an earlier time is clamped to the start instead.
    if (seconds < delay && !begun) return;
    time = std::clamp(seconds - delay, 0.0f, fullTime());
    Show();
}

void Tween::Update(float seconds) {
    seconds *= speed;
    if (!begun && waited < delay) {
        waited += seconds;
        if (waited < delay) return;
        // What is left of the frame after the delay goes into the movement: with a delay of 0.5,
        // 0.4 waited and a step of 0.3, the tween starts 0.2 in. The speed applies to the delay
        // too.
        seconds = waited - delay;
    }
    time = std::clamp(time + (backwards ? -seconds : seconds), 0.0f, fullTime());
    Show();
    if (onStep) onStep();
    // Asked again because apply or onStep may have killed or paused the tween.
    if (!IsDestroyed() && playing && (backwards ? time <= 0 : time >= fullTime())) End();
}

void Tween::End() {
    playing = false;
    if (!kept) MarkDestroyed();
    // Called last and from a copy: the callback may restart a kept tween or set another
    // onComplete, and neither is undone here.
    if (auto call = onComplete) call();
}

void Tween::Kill() {
    MarkDestroyed();
}

void Tween::Complete() {
    if (IsDestroyed()) return;
    // An endless tween has no end value, so it finishes where it is.
    if (loops >= 0) time = fullTime();
    Show();
    if (!IsDestroyed()) End();
}

void Tween::Rewind() {
    if (begun) {
        time = 0;
        Show();
    }
    playing = false;
}

void Tween::Restart() {
    if (begun) Rewind();
    time = waited = 0;
    playing = true;
    backwards = false;
}

Tween& Tweens::Start(float duration, Tween::Apply apply) {
    running.push_back(New<Tween>(duration, std::move(apply)));
    return *running.back();
}

Tween& Tweens::Move(Transform& transform, const Vector3& target, float duration) {
    // The position is read when the tween begins, so a delayed move starts from where the
    // transform is by then. With lets the tween die before these references to the transform are
    // used after its end.
    return To<Vector3>([&transform] { return transform.position(); },
                       [&transform](const Vector3& v) { transform.position(v); }, target, duration)
        .With(transform);
}

Tween& Tweens::MoveLocal(Transform& transform, const Vector3& target, float duration) {
    return To<Vector3>([&transform] { return transform.localPosition(); },
                       [&transform](const Vector3& v) { transform.localPosition(v); }, target, duration)
        .With(transform);
}

Tween& Tweens::Scale(Transform& transform, const Vector3& target, float duration) {
    return To<Vector3>([&transform] { return transform.localScale(); },
                       [&transform](const Vector3& v) { transform.localScale(v); }, target, duration)
        .With(transform);
}

Tween& Tweens::Rotate(Transform& transform, const Quaternion& target, float duration) {
    return Start(duration,
                 [&transform, target, from = Quaternion()](float t, bool begin) mutable {
                     if (begin) from = transform.rotation();
                     transform.rotation(Quaternion::Slerp(from, target, t));
                 })
        .With(transform);
}

Tween& Tweens::RotateLocal(Transform& transform, const Quaternion& target, float duration) {
    return Start(duration,
                 [&transform, target, from = Quaternion()](float t, bool begin) mutable {
                     if (begin) from = transform.localRotation();
                     transform.localRotation(Quaternion::Slerp(from, target, t));
                 })
        .With(transform);
}

void Tweens::Kill(const TweenId& id) {
    // A default TweenId matches the tweens that were given no id.
    for (auto& tween : running)
        if (tween->id == id) tween->Kill();
}

bool Tweens::Any(const TweenId& id) {
    return std::any_of(running.begin(), running.end(),
                       [&](auto& tween) { return !tween->IsDestroyed() && tween->id == id; });
}

void Tweens::Update() {
    // The count is fixed first, so tweens started by callbacks wait for the next frame. The Pin
    // holds the tween even if the vector grows meanwhile.
    for (size_t i = 0, count = running.size(); i < count; i++) {
        Pin<Tween> tween = running[i];
        if (tween->bound && !tween->target) tween->Kill();
        if (tween->IsDestroyed() || !tween->playing) continue;
        if (!Guarded("tween",
                     [&] { tween->Update(tween->unscaled ? Time::unscaledDeltaTime() : Time::deltaTime()); }))
            tween->Kill();
    }
    std::erase_if(running, [](auto& tween) { return tween->IsDestroyed(); });
}

void Tweens::Clear() {
    running.clear();
}

int Tweens::count() {
    return int(running.size());
}

Pin<Tween> Tweens::Take(Tween& tween) {
    // Pinned before the erase, which may drop the list's hold on it.
    Pin<Tween> taken(&tween);
    std::erase(running, taken);
    return taken;
}

// Shared with the playing tween, so the Sequence itself may go after Play. A part without a tween
// is a call.
struct Sequence::Parts {
    struct Part {
        float at;
        Pin<Tween> tween;
        std::function<void()> call;
        bool done = false;
    };
    std::vector<Part> list;
};

Sequence::Sequence() : parts(std::make_shared<Parts>()) {}

Sequence& Sequence::Insert(float at, Tween& tween) {
    // A tween at 1 with a delay of 0.5 and two rounds of 1 second ends at 3.5. The length only
    // grows, and Append and Call go on from it.
    float end = at + tween.delay + tween.fullTime();
    parts->list.push_back({at, Tweens::Take(tween), nullptr});
    length = std::max(length, end);
    return *this;
}

Sequence& Sequence::CallAt(float at, std::function<void()> call) {
    parts->list.push_back({at, {}, std::move(call)});
    length = std::max(length, at);
    return *this;
}

Tween& Sequence::Play() {
    // Stable, so parts at the same time run in the order in which they were added.
    std::stable_sort(parts->list.begin(), parts->list.end(), [](auto& a, auto& b) { return a.at < b.at; });
    return Tweens::Start(length,
                         [parts = parts, length = length, last = 0.0f](float t, bool) mutable {
                             float now = t * length;
                             if (now < last)  // a new round
                                 for (auto& part : parts->list) part.done = false;
                             last = now;
                             for (size_t i = 0; i < parts->list.size(); i++) {
                                 auto& part = parts->list[i];
                                 if (part.done || now < part.at) continue;
                                 // A call is done at once, a tween only when its delay and rounds
                                 // have passed. The step that passes its end still seeks, and the
                                 // clamp in Seek lands it exactly on its last value.
                                 part.done = !part.tween ||
                                             now >= part.at + part.tween->delay + part.tween->fullTime();
                                 if (!part.tween) {
                                     part.call();
                                 } else if (!part.tween->IsDestroyed()) {
                                     part.tween->Seek(now - part.at);
                                     // Seek never ends a tween, so its completion is called from
                                     // here.
                                     if (part.done && !part.tween->IsDestroyed() && part.tween->onComplete)
                                         part.tween->onComplete();
                                 }
                             }
                         })
        .SetEase(Ease::Linear);
}

}  // namespace Engine
