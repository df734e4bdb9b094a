/*
 * Hands a press to the SDK's text input when there is one and copies what it reports into the
 * label; without one, both pointer events go to InputField.
 */
#include "framework/ui/PhoneInputField.h"

#include "framework/data/SDKManager.h"

namespace Module {

void PhoneInputField::OnPointerDown(PointerEvent& event) {
    auto& phone = SDK::SDKManager::GetInstance().MyCommonSDK;
    if (!phone) return InputField::OnPointerDown(event);
    // The callbacks may outlive the field, so each tests this first.
    Ref<PhoneInputField> self(this);
    auto write = [self](const std::string& text) {
        if (!self) return;
        self->label->text = text;
        if (self->hint) self->hint->SetActive(text.empty());
    };
    phone->OpenInput(label->text, write, [self](bool shown) {
        if (self && !shown) self->Focus(false);
    });
}

void PhoneInputField::OnPointerClick(PointerEvent& event) {
    if (!SDK::SDKManager::GetInstance().MyCommonSDK) InputField::OnPointerClick(event);
}

}  // namespace Module
