#include "engine/ui/PartTween.h"

#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace Engine {

void PartTween::Show(float part) {
    at = part;
    auto* rect = RectTransform::Of(&transform());
    auto group = moves == Moves::Opacity ? sceneObject().GetComponent<CanvasGroup>() : Ref<CanvasGroup>();
    if (moves == Moves::Opacity && !group)
        group = Ref<CanvasGroup>(sceneObject().AddComponent<CanvasGroup>());
    if (!std::exchange(hasBase, true) && relative) {
        Vector2 place = rect ? rect->anchoredPosition() : Vector2{};
        base = moves == Moves::Place  ? Vector3{place.x, place.y, 0}
               : moves == Moves::Turn ? transform().localEulerAngles()
               : moves == Moves::Size ? transform().localScale()
                                      : Vector3{group->alpha, 0, 0};
    }
    Vector3 now = base + Vector3::Lerp(from, to,
                                       curve.keys.empty() ? Eased(ease, part)
                                                          : curve.Evaluate(part * curve.Duration()));
    switch (moves) {
        case Moves::Place:
            if (rect) rect->anchoredPosition({now.x, now.y});
            break;
        case Moves::Turn:
            transform().localEulerAngles(now);
            break;
        case Moves::Size:
            transform().localScale(now);
            break;
        case Moves::Opacity:
            group->alpha = now.x;
            break;
    }
}

void PartTween::Restart() {
    Rewind();
    tween = Tweens::Start(duration, [this](float part, bool) { Show(part); })
                .SetEase(Ease::Linear)
                .Delay(delay)
                .Loops(loops, backAndForth)
                .Unscaled(unscaled)
                .With(*this)
                .OnComplete([this] {
                    for (auto& call : std::vector(onComplete)) call.Run();
                    completed();
                });
}

void PartTween::PlayBackwards() {
    Stop();
    tween = Tweens::Start(duration * at, [this, start = at](float part, bool) { Show(start * (1 - part)); })
                .SetEase(Ease::Linear)
                .Unscaled(unscaled)
                .With(*this);
}

void PartTween::Rewind() {
    Stop();
    Show(0);
}

// Hidden in the middle of a movement it has arrived when it is seen again.
void PartTween::Stop() {
    if (!tween) return;
    if (!isActiveAndEnabled() && !IsDestroyed() && loops > 0) tween->Seek(delay + tween->fullTime());
    tween->Kill();
}

}  // namespace Engine
