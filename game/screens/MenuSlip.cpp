#include "game/screens/MenuSlip.h"

#include "engine/math/Scalar.h"
#include "framework/core/time/TimeHelper.h"

using namespace Module;

// Measures of the slip, and what the light adds to them.
constexpr float lampSize = 148, lampGrows = 27, paperHeight = 330, paperGrows = 44, paperTop = 260,
                paperDrops = 57;

void MenuSlip::OnEnabled() {
    UIBtnBase::OnEnabled();
    light = lit;
    angle = 0;
    Push(-8);  // all alike, or they would cover each other
    Hang();
}

void MenuSlip::OnPointerDown(PointerEvent& event) {
    UIBtnBase::OnPointerDown(event);
    if (isPressed()) Push(event.position.x > transform().position().x ? -8.0f : 8.0f);
}

void MenuSlip::OnChildUpdate() {
    float seconds = std::min(TimeHelper::unscaledDeltaTimeIgnorePause(), 0.05f);
    swing += (-angle * 9 - swing * 0.9f) * seconds;
    angle += swing * seconds;
    light = MoveTowards(light, lit, seconds / (lit ? 0.18f : 0.12f));
    Hang();
}

void MenuSlip::Hang() {
    float k = 1 - (1 - light) * (1 - light);
    transform().localEulerAngles({0, 0, angle});
    lamp->anchoredPosition({0, -100 - 32 * k});
    lamp->sizeDelta({lampSize + lampGrows * k, (lampSize + lampGrows * k) * 0.932f});
    paper->anchoredPosition({0, -paperTop - paperDrops * k});
    paper->sizeDelta({paper->sizeDelta().x, paperHeight + paperGrows * k});
    cord->sizeDelta({cord->sizeDelta().x, paperTop + paperDrops * k});
    burning->alpha = litPaper->alpha = k;
    glow->alpha = k;
}
