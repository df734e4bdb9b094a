#pragma once

#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"

namespace Engine {

// A value on a line; `bar` is filled up to it, `knob` stands on it, `percent` says it.
class Slider : public Selectable, public IDrag {
    LAMPLIT_OBJECT(Slider, (Selectable), low, high, whole, start, bar, knob, percent, onChange)

public:
    float low = 0, high = 1;
    bool whole = false;  // whole numbers only
    Ref<RectTransform> bar, knob;
    Ref<Text> percent;
    std::vector<BoundCall> onChange;
    Event<float> changed;

    float value() const { return start; }
    void value(float next);  // raises `changed` when it is another

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override { Follow(event); }
    void OnEnabled() override;
    void OnAfterFrame() override;

private:
    void Follow(PointerEvent& event);
    void Show() const;
    float start = 0;
};

}  // namespace Engine
