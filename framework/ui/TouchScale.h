#pragma once

#include <limits>

#include "engine/ui/RectTransform.h"

namespace Module {
using namespace Engine;

// Two fingers, wherever they are, make an element larger and smaller.
class TouchScale : public Component {
    LAMPLIT_OBJECT(TouchScale, (Component), image, minScale, maxScale, speed, ResetScale)

public:
    Ref<RectTransform> image;
    float minScale = 0, maxScale = std::numeric_limits<float>::max();
    float speed = 0.1f;  // for each 100 pixels

    void ResetScale() { image->localScale(oriScale); }
    void OnCreated() override {
        if (image) oriScale = image->localScale();
    }
    void OnFrame() override;

private:
    Vector3 oriScale{1, 1, 1};
    float lastDistance = 0;
    bool isTwoTouch = false;
};

}  // namespace Module
