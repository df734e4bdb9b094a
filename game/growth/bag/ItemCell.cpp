#include "game/growth/bag/ItemCell.h"

void ItemCell::ShowPicture(const Ref<PropEntity>& item) {
    shown = item;
    for (auto& image : {icon, lit, di}) image->enabled(false);
    if (!item) return;
    auto show = [self = Ref<ItemCell>(this), item](const Ref<Image>& image) {
        return [=](const Pin<Sprite>& sprite) {
            if (!self || self->shown != item) return;
            image->sprite = sprite;
            image->enabled(bool(sprite));
        };
    };
    auto grade = PropQuality(item->dbData.Grade);
    lit->color = PropEntity::GetGradeColor(grade);
    item->GetPropGradeIamg(grade, show(di));
    item->GetIcon("Normal", show(icon));
    item->GetIcon("Normal.lit", show(lit));
}
