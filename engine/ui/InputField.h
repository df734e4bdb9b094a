#pragma once

#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"

namespace Engine {

// A line that the player writes. It listens from a tap on it to a tap elsewhere, or to Return,
// or until something lies over it.
class InputField : public Selectable, public IPointerClick {
    LAMPLIT_OBJECT(InputField, (Selectable), label, hint, limit)

public:
    Ref<Text> label;
    Ref<SceneObject> hint;  // shown while it is empty
    int limit = 0;          // characters; 0: any number

    Event<const std::string&> changed, submitted;
    const std::string& text() const { return written; }
    void text(std::string value);
    bool isFocused() const { return focused; }
    void Focus(bool value);

    void OnPointerClick(PointerEvent&) override {
        if (CanBeUsed()) Focus(true);
    }
    void OnFrame() override;
    void OnDisabled() override;

private:
    void Show();
    std::string written;
    size_t caret = 0;
    bool focused = false;
    Ref<Image> mark;  // the caret
};

}  // namespace Engine
