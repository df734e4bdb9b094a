#pragma once

#include "engine/ui/InputField.h"

namespace Module {
using namespace Engine;

// A field that is written in the phone's own text input, where there is one. What was written stands in its
// label.
class PhoneInputField : public InputField {
    LAMPLIT_OBJECT(PhoneInputField, (InputField))

public:
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
};

}  // namespace Module
