#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Overlay.h"
#include "engine/ui/Graphic.h"

namespace Engine {

// All canvases together, as the frame sees them.
class Canvases {
public:
    static void DispatchTouches();  // by the frame: fingers become pointer events of the elements below them
    static void LayOut();           // by the frame: places, then what is drawn
    static void Clear();
    static std::vector<OverlayBatch> Draw();  // what the renderer gets, for tests and tools without one

    // Every element that a touch at this place (pixels, from the lower left) would meet, the topmost first.
    static std::vector<Ref<SceneObject>> HitTest(Vector2 pixels);
    static bool IsTouchable(const SceneObject& element);  // at its middle, where nothing covers it
    // A visible element by its object's name or by the end of its path, "MainUI/startBtn".
    static Ref<SceneObject> FindVisible(const std::string& nameOrPathEnding);
    static Vector2 CenterOf(const SceneObject& element);  // pixels, from the lower left

    // What is seen, in the order of drawing: touches meet the topmost.
    struct Seen {
        Ref<Graphic> graphic;
        Rect clip;  // pixels from the top left; no size: everything
        bool takesTouches;
        float alpha;
    };
    static const std::vector<Seen>& AllSeen();

private:
    static void Follow(SceneObject& object);
};

void AddUiClasses();

}  // namespace Engine
