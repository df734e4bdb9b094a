#pragma once

#include "engine/object/Component.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Brush.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

class Tween;

// A layer of screens over the picture. A root canvas lays its rectangle over the whole screen, scaled so that
// the reference size fits: by the width at match 0, by the height at match 1. A canvas below another is drawn
// with it, unless it sorts itself.
class Canvas : public Component {
    LAMPLIT_OBJECT(Canvas, (Component), order, sortsItself, takesTouches, reference, match)

public:
    int order = 0;
    bool sortsItself = false;
    bool takesTouches = true;  // else they fall through to what lies below
    Vector2 reference{1920, 1080};
    float match = 0;

    bool isRoot() const;
    void Fit();

    void OnEnabled() override;
    void OnDisabled() override;
    static const std::vector<Canvas*>& all();
    // Of the first root canvas: what writing is drawn for.
    static float pixelsPerUnit();

private:
    float factor = 1;
};

// Fades, locks or lets through all below it.
class CanvasGroup : public Component, public Shading {
    LAMPLIT_OBJECT(CanvasGroup, (Component), alpha, interactable, blocksTouches, ignoresParents, ignoresUse)

public:
    float alpha = 1;
    bool interactable = true, blocksTouches = true, ignoresParents = false;
    bool ignoresUse = false;  // as clear on a control that is out of use

    // Whether all groups around this object let it be used.
    static bool Allows(const SceneObject& object);

    Tween& FadeTo(float target, float seconds);

    void Change(Shade& shade, const RectTransform& rect) const override;
    void OnEnabled() override;
    void OnDisabled() override;
};

// Nothing below it is seen or touched outside its rectangle.
class RectMask : public Component {
    LAMPLIT_OBJECT(RectMask, (Component))

public:
    void OnEnabled() override {
        if (auto* rect = RectTransform::Of(&transform())) rect->parts.mask = this;
    }
    void OnDisabled() override {
        if (auto* rect = RectTransform::Of(&transform())) rect->parts.mask = nullptr;
    }
};

}  // namespace Engine
