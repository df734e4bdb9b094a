#include "game/progression/RewardLine.h"

#include "framework/ui/Pictures.h"

void RewardLine::Show(IconObject& thing, const std::string& text) {
    count->text = text;
    for (auto& [kind, image] : {std::pair{"High", icon}, {"High.lit", lit}})
        thing.GetIcon(kind, Pictures::Reveal(image));
}
