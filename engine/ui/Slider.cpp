#include "engine/ui/Slider.h"

#include <cmath>

#include "engine/math/Scalar.h"

namespace Engine {

void Slider::value(float next) {
    next = std::clamp(whole ? std::round(next) : next, std::min(low, high), std::max(low, high));
    if (next == start) return;
    start = next;
    Show();
    for (auto& call : std::vector(onChange)) call.Run();
    changed(start);
}

void Slider::Show() const {
    float part = high != low ? Clamp01((start - low) / (high - low)) : 0;
    if (bar) bar->Anchors({0, 0}, {part, 1});
    if (knob) knob->Anchors({part, 0.5f}, {part, 0.5f});
    if (percent) percent->text = std::to_string(std::lround(start * 100));
}

void Slider::OnEnabled() {
    Selectable::OnEnabled();
    Show();
}

// Only what can be moved has its lantern.
void Slider::OnAfterFrame() {
    Selectable::OnAfterFrame();
    if (knob) knob->sceneObject().SetActive(interactable);
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event);
}

void Slider::Follow(PointerEvent& event) {
    if (!CanBeUsed()) return;
    auto& area = RectTransform::Get(transform());
    Rect rect = area.rect();
    if (rect.width > 0)
        value(low + (high - low) * Clamp01((area.ScreenToLocal(event.position).x - rect.x) / rect.width));
}

}  // namespace Engine
