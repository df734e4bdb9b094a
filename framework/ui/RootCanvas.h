#pragma once

#include "engine/object/Component.h"

namespace Module {
using namespace Engine;

// The canvas in reference units, worked out before anything that fits itself into it starts.
class RootCanvas : public Component {
    LAMPLIT_OBJECT(RootCanvas, (Component))

public:
    static constexpr int stepOrder = -900;
    static inline Ref<RootCanvas> Instance;

    float Width = 1920, Height = 1080;
    float SafeWidth = 1920;  // of what no camera notch or rounded corner cuts off

    void ResetCanvas();
    void OnCreated() override { Instance = Ref<RootCanvas>(this), ResetCanvas(); }
    void OnFrame() override;  // a desktop's window changes its size

private:
    int width = 0, height = 0;  // in pixels, as last worked out
};

// Lets a canvas scale by height on screens wider than 16:9, else by width.
class CanvasFiter : public Component {
    LAMPLIT_OBJECT(CanvasFiter, (Component))

public:
    static constexpr int stepOrder = -900;
    void Fit();
    void OnCreated() override { Fit(); }
    void OnFrame() override { Fit(); }
};

}  // namespace Module
