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

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnKey();
    double shown = 0;
};
}  // namespace Module
