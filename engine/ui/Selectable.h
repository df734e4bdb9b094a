#pragma once

#include "engine/object/Callback.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

namespace Engine {

// A call that content binds to a control: {"target": "/Panel", "call": "Open", "with": ["BagUI"]}.
struct BoundCall {
    LAMPLIT_DESCRIBE(BoundCall, (), target, call, with)
    Ref<SceneObject> target;
    std::string call;
    Json with = Json::array();
    void Run() const { if (target) target->SendMessage(call, with); }
};

enum class Look { None, Fade, Sprites };
LAMPLIT_ENUM(Look, None, Fade, Sprites)

// A control that shows whether it is pressed, chosen or out of use.
class Selectable : public Component, public IPointerDown, public IPointerUp {
    LAMPLIT_OBJECT(Selectable, (Component), interactable, look, picture, pressedSprite, selectedSprite, selectedGlow, pressedScale, disabledAlpha)

public:
    bool interactable = true;
    Look look = Look::Sprites;
    Ref<Image> picture;          // whose sprite changes; absent: the one on this object
    Pin<Sprite> pressedSprite, selectedSprite;
    Ref<SceneObject> selectedGlow;  // shown while selected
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

private:
    bool pressing = false, chosen = false;
    float pressed = 0, disabled = 0;  // how far each state is shown, 0 to 1
    Pin<Sprite> usual;
};

class Button : public Selectable, public IPointerClick {
    LAMPLIT_OBJECT(Button, (Selectable), onClick)

public:
    std::vector<BoundCall> onClick;
    Event<> clicked;
    void OnPointerClick(PointerEvent& event) override;
};

class ToggleGroup;

// On or off; `mark` is seen while it is on, `otherwise` while it is off.
class Toggle : public Selectable, public IPointerClick {
    LAMPLIT_OBJECT(Toggle, (Selectable), on, group, mark, otherwise, onChange)

public:
    bool on = false;  // as authored; afterwards isOn
    Ref<ToggleGroup> group;
    Ref<SceneObject> mark, otherwise;
    std::vector<BoundCall> onChange;
    Event<bool> changed;

    bool isOn() const { return on; }
    // Raises `changed` when the value is another. In a group the member that was on goes off first, with its event.
    void isOn(bool value);

    void OnPointerClick(PointerEvent& event) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class ToggleGroup;
    void Show() const;
};

// At most one of its toggles is on; exactly one, unless all may be off.
class ToggleGroup : public Component {
    LAMPLIT_OBJECT(ToggleGroup, (Component), allowsAllOff)

public:
    bool allowsAllOff = false;
    const std::vector<Ref<Toggle>>& members() const { return toggles; }
    void OnStart() override;

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

// A value on a line; `bar` is filled up to it, `knob` stands on it.
class Slider : public Selectable, public IDrag, public IPrepareDrag {
    LAMPLIT_OBJECT(Slider, (Selectable), low, high, whole, start, bar, knob)

public:
    float low = 0, high = 1;
    bool whole = false;  // whole numbers only
    float start = 0;     // as authored; afterwards value
    Ref<RectTransform> bar, knob;
    Event<float> changed;

    float value() const { return start; }
    void value(float next);

    void OnPointerDown(PointerEvent& event) override;
    void OnPrepareDrag(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override { Follow(event); }
    void OnEnabled() override;

private:
    void Follow(PointerEvent& event);
    void Show() const;
};

}  // namespace Engine
