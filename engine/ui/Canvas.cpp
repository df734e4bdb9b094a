/*
 * Keeps the list of enabled canvases, fits root canvases to the screen and lets groups fade or
 * lock what lies below them. Canvases and groups enter themselves in the parts of their
 * RectTransform when enabled and withdraw when disabled; the walk that draws finds them there. The
 * factor that pixelsPerUnit reports is set by Fit.
 */
#include "engine/ui/Canvas.h"

#include <cmath>

#include "engine/object/Log.h"
#include "engine/platform/Screen.h"
#include "engine/time/Tween.h"

namespace Engine {

static std::vector<Canvas*> canvases;

const std::vector<Canvas*>& Canvas::all() {
    return canvases;
}

float Canvas::pixelsPerUnit() {
    for (Canvas* canvas : canvases)
        if (canvas->isRoot()) return canvas->factor;
    return float(Screen::height()) / 1080;
}

void Canvas::OnEnabled() {
    canvases.push_back(this);
    if (auto* rect = RectTransform::Of(&transform()))
        rect->parts.canvas = this;
    else
        Log::Error(sceneObject().Path(), ": a canvas needs a \"rect\"");
    if (isRoot()) Fit();
}

void Canvas::OnDisabled() {
    std::erase(canvases, this);
    if (auto* rect = RectTransform::Of(&transform())) rect->parts.canvas = nullptr;
}

bool Canvas::isRoot() const {
    return !sceneObject().parent() || !sceneObject().parent()->GetComponentInParent<Canvas>();
}

void Canvas::Fit() {
    float width = float(Screen::width()), height = float(Screen::height());
    // At match 0 only the width counts: a screen of 1440x1080 against 1920x1080 gives factor 0.75
    // and a size of 1920x1440 units. Between 0 and 1 the powers blend both ratios.
    factor = std::pow(width / reference.x, 1 - match) * std::pow(height / reference.y, match);
    auto* rect = RectTransform::Of(&transform());
    if (!rect) return;
    rect->Keep();
    Vector2 size{width / factor, height / factor};
    Vector3 place{width / 2, height / 2, 0}, scale{factor, factor, 1};
    // LayOut calls this for each root every time, so a canvas that already fits leaves before any
    // setter runs.
    if (rect->full.x == size.x && rect->full.y == size.y && rect->Transform::position() == place &&
        rect->localScale() == scale && rect->rotation() == Quaternion{})
        return;
    rect->middle = {0.5f, 0.5f};
    rect->localScale(scale);
    rect->SetSize(size);
    rect->rotation({});  // whatever scene of the world it belongs to
    rect->position(place);
}

void CanvasGroup::Change(Shade& shade, const RectTransform&) const {
    // Groups multiply: 0.5 from above and 0.8 here give 0.4, or 0.8 if parents are ignored.
    shade.alpha = (ignoresParents ? 1 : shade.alpha) * alpha;
    if (ignoresParents || ignoresUse) shade.use = 1;
    shade.touches = (ignoresParents || shade.touches) && blocksTouches;
}

void CanvasGroup::OnEnabled() {
    Enter(transform());
    // Two entries for two uses: drawing goes through the shadings, Allows looks at group.
    if (auto* rect = RectTransform::Of(&transform())) rect->parts.group = this;
}

void CanvasGroup::OnDisabled() {
    Leave(transform());
    if (auto* rect = RectTransform::Of(&transform())) rect->parts.group = nullptr;
}

Tween& CanvasGroup::FadeTo(float target, float seconds) {
    Ref<CanvasGroup> self(this);
    return Tweens::To<float>([self] { return self->alpha; }, [self](float value) { self->alpha = value; },
                             target, seconds)
        .With(*this);
}

// Climbs from the object itself. A group's own lock is asked first, so it counts even where
// ignoresParents then ends the climb.
bool CanvasGroup::Allows(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->parent())
        if (auto* rect = RectTransform::Of(&at->transform()); rect && rect->parts.group) {
            if (!rect->parts.group->interactable) return false;
            if (rect->parts.group->ignoresParents) return true;
        }
    return true;
}

}  // namespace Engine
