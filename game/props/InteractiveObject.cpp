#include "game/props/InteractiveObject.h"

#include "framework/ui/Language.h"

std::string InteractiveObject::deed() const {
    auto style = interactiveStyle();
    return Language::GetContent(style == InterActiveStyle::Watch      ? "3155"
                                : style == InterActiveStyle::HideDoor ? "3156"
                                : style == InterActiveStyle::Lockdead ? "3153"
                                                                      : "3154");
}
