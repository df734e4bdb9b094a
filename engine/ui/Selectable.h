#pragma once

#include "engine/object/Callback.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"

namespace Engine {

// A call that content binds to a control: {"target": "/Panel", "call": "Open", "with": ["BagUI"]}.
struct BoundCall {
    LAMPLIT_DESCRIBE(BoundCall, (), target, call, with)
    Ref<SceneObject> target;
    std::string call;
    Json with = Json::array();
    void Run() const;
};
void ReadValue(Reader& reader, const Json& json, BoundCall& call);

LAMPLIT_DEFINE_ENUM(Look, None, Fade, Sprites)

// A control that shows whether it is pressed, chosen or out of use: it shrinks, fades and changes its picture
// as it is drawn, its own scale and opacity stay as they are.
class Selectable : public Component, public Shading, public IPointerDown, public IPointerUp {
    LAMPLIT_OBJECT(Selectable, (Component), interactable, look, picture, pressedSprite, selectedSprite,
                   pressedMark, selectedGlow, tinted, pressedColor, selectedColor, pressedScale,
                   disabledAlpha)

public:
    bool interactable = true;
    Look look = Look::Sprites;
    Ref<Image> picture;  // whose sprite changes; absent: the one on this object
    Pin<Sprite> pressedSprite, selectedSprite;
    Ref<SceneObject> pressedMark;      // shown while pressed
    Ref<SceneObject> selectedGlow;     // shown while selected
    std::vector<Ref<Graphic>> tinted;  // take these colours
    std::optional<Color> pressedColor, selectedColor;
    float pressedScale = 0.95f, disabledAlpha = 0.38f;

    bool isPressed() const { return pressing; }
    bool isSelected() const { return chosen; }
    void isSelected(bool value) { chosen = value; }
    bool CanBeUsed() const;  // it and the groups around it

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnAfterFrame() override;
    void Change(Shade& shade, const RectTransform& rect) const override;

private:
    void ShowState();
    bool pressing = false, chosen = false;
    float pressed = 0, disabled = 0;  // how far each state is shown, 0 to 1
};

}  // namespace Engine
