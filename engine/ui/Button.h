#pragma once

#include "engine/ui/Selectable.h"

namespace Engine {

class Button : public Selectable, public IPointerClick {
    LAMPLIT_OBJECT(Button, (Selectable), onClick)

public:
    std::vector<BoundCall> onClick;
    Event<> clicked;

    // As if it had been tapped, whether it can be used or not.
    void Click() {
        for (auto& call : std::vector(onClick)) call.Run();
        clicked();
    }
    void OnPointerClick(PointerEvent&) override {
        if (CanBeUsed()) Click();
    }
};

}  // namespace Engine
