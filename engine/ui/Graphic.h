#pragma once

#include "engine/object/Component.h"
#include "engine/ui/Brush.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

// What is seen on a canvas.
class Graphic : public Component {
    LAMPLIT_OBJECT(Graphic, (Component), color, touchable, additive)

public:
    Color color;
    std::optional<Color> stateColor;  // shown instead while a control is pressed or chosen
    bool touchable = true;            // stands in the way of touches
    bool additive = false;            // light on what lies below

    virtual void Draw(Brush& brush, const Rect& rect) {}
    virtual bool IsHit(Vector2 local, const Rect& rect) const { return rect.Contains(local); }
    // As large as it wants to be, when given a width to fill.
    virtual Vector2 preferredSize(float width) const { return {0, 0}; }
    const Color& shownColor() const { return stateColor ? *stateColor : color; }
    RectTransform& rectTransform() const { return RectTransform::Get(transform()); }

    void OnEnabled() override;
    void OnDisabled() override;
};

// A whole texture: a render texture, a video.
class RawImage : public Graphic {
    LAMPLIT_OBJECT(RawImage, (Graphic), texture, upsideDown)

public:
    Pin<Texture> texture;
    bool upsideDown = false;
    void Draw(Brush& brush, const Rect& rect) override {
        brush.Quad(texture, rect, upsideDown ? Rect{0, 1, 1, -1} : Rect{0, 0, 1, 1}, shownColor());
    }
};

// A filled figure with a corner for each value, from 0 in the middle to 1 at the rim; the first points up.
class RadarImage : public Graphic {
    LAMPLIT_OBJECT(RadarImage, (Graphic), values)

public:
    std::vector<float> values;
    void Draw(Brush& brush, const Rect& rect) override;

private:
    Pin<Texture> edge;  // opaque but for its first column, which smooths the rim
};

// A rim in one colour around the picture or text on the same object.
class Outline : public Component, public Shading {
    LAMPLIT_OBJECT(Outline, (Component), color, width)

public:
    Color color{0, 0, 0, 0.5f};
    float width = 1;
    void Change(Shade& shade, const RectTransform&) const override {
        shade.outline = color, shade.outlineWidth = width;
    }
    void OnEnabled() override { Enter(transform()); }
    void OnDisabled() override { Leave(transform()); }
};

}  // namespace Engine
