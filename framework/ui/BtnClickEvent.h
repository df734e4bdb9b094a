#pragma once

#include "framework/ui/AboveUI.h"
#include "framework/ui/UIBtnBase.h"

namespace Module {

LAMPLIT_DEFINE_ENUM(BtnClickEventType, KeyDown, KeyUp)

// Lets a logical input click a button.
class BtnClickEvent : public Component {
    LAMPLIT_OBJECT(BtnClickEvent, (Component), key, uiBtn, type)

public:
    using EventType = BtnClickEventType;
    InputKeys key = InputKeys::LeftJoyStick;
    Ref<UIBtnBase> uiBtn;
    EventType type = EventType::KeyDown;

    // A key's press for this button. The second press of a hurry does nothing elsewhere than the first one,
    // nor on the page that the first one has only just brought: nobody can have read what it would do. But
    // what acts at the press must not wait.
    static void Press(UIBtnBase& button, const Component& one, const Component& page, double shown = -1);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnKey();
    double shown = 0;
};
}  // namespace Module
