#include "framework/ui/PhoneInputField.h"

#include "framework/ui/AboveUI.h"

namespace Module {

void PhoneInputField::OnPointerDown(PointerEvent& event) {
    if (!AboveUI::openInput) return InputField::OnPointerDown(event);
    Ref<PhoneInputField> self(this);
    AboveUI::openInput(label->text, [self](const std::string& text) { if (self) self->label->text = text; },
                       [self](bool shown) { if (self && !shown) self->Focus(false); });
}

void PhoneInputField::OnPointerClick(PointerEvent& event) {
    if (!AboveUI::openInput) InputField::OnPointerClick(event);
}

}  // namespace Module
