#include "game/progression/RewardLine.h"

void RewardLine::Show(IconObject& thing, const std::string& text) {
    count->text = text;
    int mine = ++latest;
    for (auto& [kind, image] : {std::pair{"High", icon}, {"High.lit", lit}}) {
        image->enabled(false);
        thing.GetIcon(kind, [=, self = Ref<RewardLine>(this), image = image](const Pin<Sprite>& sprite) {
            if (!self || mine != self->latest) return;
            image->sprite = sprite;
            image->enabled(sprite != nullptr);
        });
    }
}
