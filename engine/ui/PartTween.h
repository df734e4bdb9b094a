#pragma once

#include "engine/time/Tween.h"
#include "engine/ui/Selectable.h"

namespace Engine {

// Anchored position, degrees, scale, opacity of the CanvasGroup.
LAMPLIT_DEFINE_ENUM(Moves, Place, Turn, Size, Opacity)

// A movement that a screen's author gave to one of its parts: it plays when the screen opens and backwards
// when it closes, or is started in code.
//   "PartTween": {"moves": "Place", "from": [0, 48, 0], "to": [0, 0, 0], "relative": true}
class PartTween : public Component {
    LAMPLIT_OBJECT(PartTween, (Component), moves, from, to, relative, duration, delay, ease, curve, loops,
                   backAndForth, unscaled, playsAtOnce, onComplete, Restart, PlayBackwards, Rewind, Stop)

public:
    Moves moves = Moves::Place;
    Vector3 from, to;       // of an opacity the first number counts
    bool relative = false;  // added to the value that the element had at first
    float duration = 0.26f, delay = 0;
    Ease ease = Ease::OutCubic;
    Curve curve;    // instead of the ease
    int loops = 1;  // -1: for ever
    bool backAndForth = false, unscaled = true, playsAtOnce = false;
    std::vector<BoundCall> onComplete;
    Event<> completed;  // at the end, not when played backwards

    void Restart();
    void PlayBackwards();  // from where it is
    void Rewind();         // to its first value, and rests there
    void Stop();           // where it is
    bool isPlaying() const { return tween && tween->isPlaying(); }

    void OnEnabled() override {
        if (playsAtOnce) Restart();
    }
    void OnDisabled() override { Stop(); }

private:
    void Show(float part);
    Ref<Tween> tween;
    Vector3 base;
    bool hasBase = false;
    float at = 1;  // how far it has come, 0 to 1
};

}  // namespace Engine
