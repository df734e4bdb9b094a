#pragma once

#include "engine/ui/Selectable.h"

namespace Engine {

class Button : public Selectable, public IPointerClick {
    LAMPLIT_OBJECT(Button, (Selectable), atPress, onClick)

public:
    bool atPress = false;  // clicks as soon as the finger comes down: for what must not wait
    std::vector<BoundCall> onClick;
    Event<> clicked;

    // As if it had been tapped, whether it can be used or not.
    void Click() {
        for (auto& call : std::vector(onClick)) call.Run();
        clicked();
    }
    void OnPointerDown(PointerEvent& event) override {
        Selectable::OnPointerDown(event);
        if ((hasClicked = atPress && isPressed())) Click();
    }
    void OnPointerClick(PointerEvent&) override {
        if (!std::exchange(hasClicked, false) && CanBeUsed()) Click();
    }

private:
    bool hasClicked = false;
};

}  // namespace Engine
