#include "engine/ui/Selectable.h"

#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"

namespace Engine {

bool Selectable::CanBeUsed() const { return interactable && isActiveAndEnabled() && CanvasGroup::Allows(sceneObject()); }

void Selectable::OnPointerDown(PointerEvent&) { pressing = CanBeUsed(); }
void Selectable::OnPointerUp(PointerEvent&) { pressing = false; }

void Selectable::OnEnabled() {
    if (!picture) picture = sceneObject().GetComponent<Image>();
    if (picture && !usual) usual = picture->sprite;
}

void Selectable::OnDisabled() {
    pressing = false;
    pressed = 0;
}

void Selectable::OnAfterFrame() {
    if (look == Look::None) return;
    float seconds = Time::unscaledDeltaTime();
    float pressedNow = MoveTowards(pressed, pressing ? 1 : 0, seconds / (pressing ? 0.08f : 0.14f));
    float disabledNow = MoveTowards(disabled, CanBeUsed() ? 0 : 1, seconds / 0.14f);
    if (pressedNow != pressed) transform().localScale(Vector3::one * Lerp(1, pressedScale, pressedNow));
    pressed = pressedNow;
    if (disabledNow != disabled || disabled > 0) {
        disabled = disabledNow;
        auto group = sceneObject().GetComponent<CanvasGroup>();
        if (!group) group = Ref<CanvasGroup>(sceneObject().AddComponent<CanvasGroup>());
        group->alpha = Lerp(1, disabledAlpha, disabled);
    }
    if (picture && look == Look::Sprites) picture->sprite = pressing && pressedSprite ? pressedSprite : chosen && selectedSprite ? selectedSprite : usual;
    if (selectedGlow && selectedGlow->activeSelf() != chosen) selectedGlow->SetActive(chosen);
}

void Button::OnPointerClick(PointerEvent&) {
    if (!CanBeUsed()) return;
    for (auto& call : onClick) call.Run();
    clicked();
}

void Toggle::Show() const {
    if (mark) mark->SetActive(on);
    if (otherwise) otherwise->SetActive(!on);
}

void Toggle::isOn(bool value) {
    if (value == on) return;
    if (group && group->isActiveAndEnabled()) {
        if (!value && !group->allowsAllOff && isActiveAndEnabled()) return;  // the last one stays on
        if (value)
            for (auto& other : std::vector(group->toggles))
                if (other && other.Get() != this && other->on) {
                    other->on = false;
                    other->Show();
                    other->changed(false);
                }
    }
    on = value;
    Show();
    for (auto& call : onChange) call.Run();
    changed(on);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (CanBeUsed()) isOn(!on);
}

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    if (group) group->toggles.push_back(Ref<Toggle>(this));
    Show();
}

void Toggle::OnDisabled() {
    Selectable::OnDisabled();
    if (group) std::erase(group->toggles, Ref<Toggle>(this));
}

void ToggleGroup::OnStart() {
    // With several on, the first stays; with none, the first goes on.
    Ref<Toggle> first;
    for (auto& toggle : std::vector(toggles))
        if (toggle && toggle->on) {
            if (!first) first = toggle;
            else toggle->on = false, toggle->Show();
        }
    if (!first && !allowsAllOff && !toggles.empty() && toggles[0]) toggles[0]->isOn(true);
}

void Slider::value(float next) {
    next = std::clamp(whole ? std::round(next) : next, std::min(low, high), std::max(low, high));
    if (next == start) return;
    start = next;
    Show();
    changed(start);
}

void Slider::Show() const {
    float part = high != low ? (start - low) / (high - low) : 0;
    if (bar) bar->Anchors({0, 0}, {part, 1});
    if (knob) knob->Anchors({part, 0.5f}, {part, 0.5f});
}

void Slider::OnEnabled() {
    Selectable::OnEnabled();
    Show();
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event);
}

void Slider::Follow(PointerEvent& event) {
    if (!CanBeUsed()) return;
    auto& area = static_cast<RectTransform&>(transform());
    Rect rect = area.rect();
    if (rect.width > 0) value(low + (high - low) * Clamp01((area.ScreenToLocal(event.position).x - rect.x) / rect.width));
}

}  // namespace Engine
