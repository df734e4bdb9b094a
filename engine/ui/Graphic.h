#pragma once

#include "engine/object/Component.h"
#include "engine/render/Overlay.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"

namespace Engine {

// Gathers what canvases draw into as few batches as their order allows.
class Brush {
public:
    struct Corner { Vector2 position, uv; };  // position in the element's own units

    std::vector<OverlayBatch> batches;
    Matrix place;          // of the element that draws now, into pixels
    float alpha = 1;
    Rect clip;             // pixels from the top left; width below 0: nothing is seen
    OverlayBatch::Blend blend = OverlayBatch::Blend::Normal;

    void Quad(const Pin<Texture>& texture, const Rect& where, const Rect& uv, const Color& color);
    // Any convex shape, as a fan.
    void Fan(const Pin<Texture>& texture, const std::vector<Corner>& corners, const Color& color);

private:
    OverlayBatch& BatchFor(const Pin<Texture>& texture);
};

// What is seen on a canvas.
class Graphic : public Component {
    LAMPLIT_OBJECT(Graphic, (Component), color, touchable, additive)

public:
    Color color;
    bool touchable = true;  // stands in the way of touches
    bool additive = false;  // light on what lies below

    virtual void Draw(Brush& brush, const Rect& rect) {}
    virtual bool IsHit(Vector2 local, const Rect& rect) const { return rect.Contains(local); }
    // As large as it wants to be, when given a width to fill.
    virtual Vector2 preferredSize(float width) const { return {0, 0}; }
    RectTransform& rectTransform() const { return static_cast<RectTransform&>(transform()); }
};

enum class Fill { None, Left, Right, Bottom, Top, Round };
LAMPLIT_ENUM(Fill, None, Left, Right, Bottom, Top, Round)

// A sprite in its rectangle, stretched by its border if it has one. Filled from a side or around, it shows a part.
class Image : public Graphic {
    LAMPLIT_OBJECT(Image, (Graphic), sprite, keepsAspect, fill, fillAmount, clockwise, touchOpacity)

public:
    Pin<Sprite> sprite;        // absent: plain colour
    bool keepsAspect = false;
    Fill fill = Fill::None;
    float fillAmount = 1;
    bool clockwise = true;
    float touchOpacity = 0;    // takes touches only where its picture is at least so opaque

    void SetNativeSize();
    void Draw(Brush& brush, const Rect& rect) override;
    bool IsHit(Vector2 local, const Rect& rect) const override;
    Vector2 preferredSize(float) const override { return sprite ? sprite->nativeSize() : Vector2{}; }

private:
    Rect Shown(const Rect& rect) const;
    void DrawSliced(Brush& brush, const Rect& rect) const;
    void DrawFilled(Brush& brush, const Rect& rect, const Rect& uv) const;
};

// A whole texture: a render texture, a video.
class RawImage : public Graphic {
    LAMPLIT_OBJECT(RawImage, (Graphic), texture, upsideDown)

public:
    Pin<Texture> texture;
    bool upsideDown = false;
    void Draw(Brush& brush, const Rect& rect) override {
        brush.Quad(texture, rect, upsideDown ? Rect{0, 1, 1, -1} : Rect{0, 0, 1, 1}, color);
    }
};

// A filled figure with a corner for each value, from 0 in the middle to 1 at the rim; the first points up.
class RadarImage : public Graphic {
    LAMPLIT_OBJECT(RadarImage, (Graphic), values)

public:
    std::vector<float> values;
    void Draw(Brush& brush, const Rect& rect) override;
};

}  // namespace Engine
