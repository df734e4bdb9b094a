#pragma once

#include <array>
#include <bitset>
#include <initializer_list>

#include "engine/math/Matrix.h"
#include "engine/render/Overlay.h"

namespace Engine {

class RectTransform;
class Transform;

// What the surroundings of an element do to how it is seen and touched.
struct Shade {
    float alpha = 1;
    float use = 1;  // less on a control that is out of use; fades like alpha
    bool touches = true;
    Rect clip;       // pixels from the top left; no size: everything; negative size: nothing
    float zoom = 1;  // of what is pressed; places become place * zoom + shift, in pixels
    Vector2 shift;
    Color outline{0, 0, 0, 0};  // of the element itself
    float outlineWidth = 0;
};

// A component that changes how its object, with all below it, is drawn.
class Shading {
public:
    virtual ~Shading() = default;
    virtual void Change(Shade& shade, const RectTransform& rect) const = 0;

protected:
    void Enter(Transform& transform);  // while the component is enabled
    void Leave(Transform& transform);
};

// Gathers what canvases draw into as few batches as their order allows: a piece joins an earlier batch of its
// kind when nothing drawn since lies below it.
class Brush {
public:
    struct Corner {
        Vector2 position, uv;  // in the element's own units; 0 to 1
    };

    void Begin(const Matrix& place, const Shade& shade, OverlayBatch::Blend blend);
    void Quad(const Pin<Texture>& texture, const Rect& where, const Rect& uv, const Color& color);
    // Any convex shape.
    void Fan(const Pin<Texture>& texture, std::initializer_list<Corner> corners, const Color& color);
    void End();

    // Pixels for each unit of the element.
    float scale() const { return unit; }
    // Where a place of the element lies, in pixels from the lower left.
    Vector2 PixelOf(Vector2 local) const;

    // The rectangle with its edges on whole pixels, where they keep hairlines even; turned or pressed it
    // stays as it is.
    Rect Snapped(const Rect& rect) const;

    std::vector<OverlayBatch> Take();

private:
    // Which parts of the screen a batch has drawn on.
    struct Covered {
        std::array<std::bitset<128>, 72> rows;
    };
    void Start(const Pin<Texture>& texture);
    void Place();
    OverlayBatch& BatchBelow(const Rect& bounds);

    std::vector<OverlayBatch> batches;
    std::vector<Covered> covered;
    Shade shade;
    OverlayBatch::Blend blend = OverlayBatch::Blend::Normal;
    Vector2 across, up, origin;  // the element's axes and pivot on the screen, in pixels from the top left
    float unit = 1;
    // The piece under way: shapes of one texture.
    Pin<Texture> texture;
    std::vector<OverlayVertex> vertices;
    std::vector<uint32_t> indices;
};

}  // namespace Engine
