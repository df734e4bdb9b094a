#include "engine/ui/Selectable.h"

#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/Operations.h"
#include "engine/object/SceneObject.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"

namespace Engine {

void ReadValue(Reader& reader, const Json& json, BoundCall& call) {
    ReadFields(reader, json, call);
    Reader::Step step(reader, "call");
    CheckOperation(reader, call.call);
}

void BoundCall::Run() const {
    if (target && !target->SendMessage(call, with))
        Log::Error(target->Path(), ": nothing here answers to \"", call, "\"");
}

bool Selectable::CanBeUsed() const {
    return interactable && isActiveAndEnabled() && CanvasGroup::Allows(sceneObject());
}

void Selectable::OnPointerDown(PointerEvent&) {
    pressing = CanBeUsed();
}
void Selectable::OnPointerUp(PointerEvent&) {
    pressing = false;
}

void Selectable::OnEnabled() {
    Enter(transform());
    if (!picture) picture = sceneObject().GetComponent<Image>();
    disabled = CanBeUsed() ? 0 : 1;
    ShowState();
}

void Selectable::OnDisabled() {
    Leave(transform());
    pressing = false;
    pressed = 0;
    ShowState();
}

void Selectable::OnAfterFrame() {
    if (look == Look::None) return;
    float seconds = Time::unscaledDeltaTime();
    pressed = MoveTowards(pressed, pressing ? 1 : 0, seconds / (pressing ? 0.08f : 0.14f));
    disabled = MoveTowards(disabled, CanBeUsed() ? 0 : 1, seconds / 0.14f);
    ShowState();
}

void Selectable::ShowState() {
    if (look == Look::None) return;
    if (picture && look == Look::Sprites) {
        const Pin<Sprite> sprite = pressing && pressedSprite  ? pressedSprite
                                   : chosen && selectedSprite ? selectedSprite
                                                              : Pin<Sprite>();
        if (!(picture->stateSprite == sprite)) picture->stateSprite = sprite;
    }
    for (auto& graphic : tinted)
        if (graphic)
            graphic->stateColor = pressing && pressedColor  ? pressedColor
                                  : chosen && selectedColor ? selectedColor
                                                            : std::nullopt;
    if (pressedMark && pressedMark->activeSelf() != pressing) pressedMark->SetActive(pressing);
    if (selectedGlow && selectedGlow->activeSelf() != chosen) selectedGlow->SetActive(chosen);
}

void Selectable::Change(Shade& shade, const RectTransform& rect) const {
    if (look == Look::None) return;
    shade.use *= Lerp(1, disabledAlpha, disabled);
    if (pressed <= 0) return;
    Vector2 middle = rect.rect().Center();
    Vector3 at = rect.TransformPoint({middle.x, middle.y, 0});
    float zoom = Lerp(1, pressedScale, pressed);
    shade.shift += Vector2{at.x, at.y} * ((1 - zoom) * shade.zoom);
    shade.zoom *= zoom;
}

}  // namespace Engine
