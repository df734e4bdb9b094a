#include "engine/ui/Canvas.h"

#include <cmath>

#include "engine/platform/Screen.h"

namespace Engine {

static std::vector<Canvas*> canvases;

const std::vector<Canvas*>& Canvas::all() { return canvases; }

void Canvas::OnEnabled() {
    canvases.push_back(this);
    if (isRoot()) Fit();
}

void Canvas::OnDisabled() { std::erase(canvases, this); }

bool Canvas::isRoot() const { return !sceneObject().parent() || !sceneObject().parent()->GetComponentInParent<Canvas>(); }

void Canvas::Fit() {
    float width = float(Screen::width()), height = float(Screen::height());
    factor = std::pow(width / reference.x, 1 - match) * std::pow(height / reference.y, match);
    auto* rect = dynamic_cast<RectTransform*>(&transform());
    if (!rect) return;
    Vector2 size{width / factor, height / factor};
    Vector3 place{width / 2, height / 2, 0}, scale{factor, factor, 1};
    if (rect->full.x == size.x && rect->full.y == size.y && rect->localPosition() == place && rect->localScale() == scale) return;
    rect->hold.reset();
    rect->middle = {0.5f, 0.5f};
    rect->size = size;
    rect->localScale(scale);
    rect->localPosition(place);
    rect->Arrange();
}

bool CanvasGroup::Allows(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->parent())
        if (auto group = at->GetComponent<CanvasGroup>(); group && group->enabled()) {
            if (!group->interactable) return false;
            if (group->ignoresParents) return true;
        }
    return true;
}

}  // namespace Engine
