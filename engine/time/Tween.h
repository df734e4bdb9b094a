#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Scalar.h"
#include "engine/object/Transform.h"

namespace Engine {

LAMPLIT_DEFINE_ENUM(Ease, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InSine, OutSine,
                    InOutSine, OutBack)
float Eased(Ease ease, float t);

// By what a tween can be found again: an object, a text or a number.
class TweenId {
public:
    TweenId() = default;
    TweenId(const Object* object) : value(Ref<const Object>(object)) {}
    TweenId(const Object& object) : TweenId(&object) {}
    TweenId(std::string text) : value(std::move(text)) {}
    TweenId(const char* text) : value(std::string(text)) {}
    TweenId(int number) : value(int64_t(number)) {}
    bool operator==(const TweenId&) const = default;

private:
    std::variant<std::monostate, Ref<const Object>, std::string, int64_t> value;
};

// A value on its way. Made by the operations below, set up by chained calls, and gone (absent) once it ended,
// unless Keep was asked for. It takes its start value when its delay is over; it never ends inside the call
// that made it.
class Tween : public Object {
public:
    using Apply = std::function<void(float eased, bool begin)>;  // begin: take the start value now
    Tween(float duration, Apply apply) : duration(duration), apply(std::move(apply)) {}

    Tween& Delay(float seconds) {
        delay = seconds;
        return *this;
    }
    Tween& SetEase(Ease value) {
        ease = value;
        curve.keys.clear();
        return *this;
    }
    Tween& SetEase(Curve value) {
        curve = std::move(value);
        return *this;
    }
    Tween& Unscaled(bool value = true) {
        unscaled = value;
        return *this;
    }
    Tween& Loops(int count, bool backAndForth = false) {
        loops = count;
        pingPong = backAndForth;
        return *this;
    }  // -1: for ever
    Tween& Id(TweenId value) {
        id = std::move(value);
        return *this;
    }
    Tween& Speed(float factor) {
        speed = factor;
        return *this;
    }
    Tween& OnStep(std::function<void()> call) {
        onStep = std::move(call);
        return *this;
    }
    Tween& OnComplete(std::function<void()> call) {
        onComplete = std::move(call);
        return *this;
    }
    Tween& Keep() {
        kept = true;
        return *this;
    }  // can be played again after its end
    // Dies silently with this object.
    Tween& With(const Object& target) {
        this->target = Ref<const Object>(&target);
        bound = true;
        return *this;
    }

    void Pause() { playing = false; }
    void Resume() {
        playing = true;
        backwards = false;
    }
    void PlayBackwards() {
        playing = true;
        backwards = true;
    }
    void Restart();
    void Rewind();    // to the start value, and wait there
    void Kill();      // the value stays where it is, nothing is called
    void Complete();  // to the end value at once, with its completion
    bool isPlaying() const { return playing && !IsDestroyed(); }
    float position() const { return time; }

    // Moves it by hand, as a part of a sequence: to this time after its own start.
    void Seek(float seconds);
    float fullTime() const;

private:
    friend class Tweens;
    friend class Sequence;
    void Update(float seconds);
    void Show();
    void End();

    float duration, delay = 0, speed = 1, time = 0, waited = 0;
    int loops = 1;
    bool pingPong = false, unscaled = false, playing = true, backwards = false, begun = false, kept = false,
         bound = false;
    Ease ease = Ease::OutQuad;
    Curve curve;
    TweenId id;
    Ref<const Object> target;
    Apply apply;
    std::function<void()> onStep, onComplete;
};

// Several tweens and calls on one time line.
class Sequence {
public:
    Sequence();
    Sequence& Append(Tween& tween) { return Insert(length, tween); }
    Sequence& Insert(float at, Tween& tween);
    Sequence& Wait(float seconds) {
        length += seconds;
        return *this;
    }
    Sequence& Call(std::function<void()> call) { return CallAt(length, std::move(call)); }
    Sequence& CallAt(float at, std::function<void()> call);
    // The whole as one tween, playing from now on.
    Tween& Play();

private:
    struct Parts;
    std::shared_ptr<Parts> parts;
    float length = 0;
};

class Tweens {
public:
    static Tween& Start(float duration, Tween::Apply apply);

    // Any value with a + (b - a) * t.
    template <class T>
    static Tween& To(std::function<T()> get, std::function<void(const T&)> set, T target, float duration) {
        return Start(duration, [get = std::move(get), set = std::move(set), from = T(), target](
                                   float t, bool begin) mutable {
            if (begin) from = get();
            set(from + (target - from) * t);
        });
    }
    static Tween& Move(Transform& transform, const Vector3& target, float duration);
    static Tween& MoveLocal(Transform& transform, const Vector3& target, float duration);
    static Tween& Rotate(Transform& transform, const Quaternion& target, float duration);  // the shortest way
    static Tween& RotateLocal(Transform& transform, const Quaternion& target, float duration);
    static Tween& Scale(Transform& transform, const Vector3& target, float duration);

    static void Kill(const TweenId& id);
    static bool Any(const TweenId& id);

    static void Update();  // by the frame
    static void Clear();
    static int count();

private:
    friend class Sequence;
    static Pin<Tween> Take(Tween& tween);  // out of the list: somebody else moves it
};

}  // namespace Engine
