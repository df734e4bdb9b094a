#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

namespace Engine {

LAMPLIT_DEFINE_ENUM(Fill, None, Left, Right, Bottom, Top, Round)

// A sprite in its rectangle, stretched by its border if it has one. Filled from a side or around, it shows a
// part.
class Image : public Graphic {
    LAMPLIT_OBJECT(Image, (Graphic), sprite, keepsAspect, tiles, fill, fillAmount, clockwise, touchOpacity)

public:
    Pin<Sprite> sprite;       // absent: plain colour
    Pin<Sprite> stateSprite;  // shown instead while a control is pressed or chosen
    bool keepsAspect = false;
    bool tiles = false;  // repeats in its own size
    Fill fill = Fill::None;
    float fillAmount = 1;
    bool clockwise = true;
    float touchOpacity = 0;  // takes touches only where its picture is at least so opaque
    int awaited = 0;         // number of the latest picture that was asked for, by who loads them

    void SetNativeSize();
    void Draw(Brush& brush, const Rect& rect) override;
    bool IsHit(Vector2 local, const Rect& rect) const override;
    Vector2 preferredSize(float) const override { return sprite ? sprite->nativeSize() : Vector2{}; }

private:
    // Along one axis: a stretch of the rectangle, and the pixels of the sprite that it shows.
    struct Stretch {
        float from, to, firstPixel, lastPixel;
        bool Cut(float low, float high);  // to what lies between; false when nothing is left
    };
    using Axis = std::array<Stretch, 3>;
    static Axis Laid(float from, float length, float pixels, const Sprite& sprite);

    const Sprite* shown() const { return stateSprite ? stateSprite.Get() : sprite.Get(); }
    Rect Fitted(const Rect& rect) const;
    void Show(Brush& brush, Stretch x, Stretch y, const Rect& window) const;
    void ShowTiles(Brush& brush, const Rect& rect, const Rect& window) const;
    void ShowRound(Brush& brush, const Axis& x, const Axis& y) const;
};

}  // namespace Engine
