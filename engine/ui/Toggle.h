#pragma once

#include "engine/ui/Selectable.h"

namespace Engine {

class ToggleGroup;

// On or off; `mark` is seen while it is on, `otherwise` while it is off.
class Toggle : public Selectable, public IPointerClick {
    LAMPLIT_OBJECT(Toggle, (Selectable), on, group, mark, otherwise, onChange)

public:
    Ref<SceneObject> mark, otherwise;
    std::vector<BoundCall> onChange;
    Event<bool> changed;

    bool isOn() const { return on; }
    // Raises `changed` when the value is another. In a group the member that was on goes off first, with its
    // event.
    void isOn(bool value) { Set(value, true); }
    void Set(bool value, bool tell);

    Ref<ToggleGroup> toggleGroup() const { return group; }
    void toggleGroup(Ref<ToggleGroup> value);

    void OnPointerClick(PointerEvent&) override {
        if (CanBeUsed()) isOn(!on);
    }
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Show() const;
    bool on = false;
    Ref<ToggleGroup> group;
};

// At most one of its toggles is on; exactly one, unless all may be off.
class ToggleGroup : public Component {
    LAMPLIT_OBJECT(ToggleGroup, (Component), allowsAllOff)

public:
    bool allowsAllOff = false;

    // The enabled ones, in the order in which they joined; a screen may sort them.
    std::vector<Ref<Toggle>> toggles;
    bool isAnyOn() const;
    // Turns all others off, with or without their events.
    void TurnOthersOff(Toggle& on, bool tell = true);
    // With several on, the first stays; with none, the first goes on, unless all may be off.
    void Settle();
    void OnStart() override { Settle(); }
};

}  // namespace Engine
