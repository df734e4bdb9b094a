/*
 * Draws an item's icon, its lit piece and its grade frame; the three are hidden first, so an
 * absent item leaves an empty place.
 */
#include "game/growth/bag/ItemCell.h"
#include "framework/ui/Pictures.h"

void ItemCell::ShowPicture(const Ref<PropEntity>& item) {
    for (auto& image : {icon, lit, di}) Pictures::Hide(image);
    if (!item) return;
    auto grade = PropQuality(item->dbData.Grade);
    lit->color = PropEntity::GetGradeColor(grade);
    item->GetPropGradeIamg(grade, Pictures::Reveal(di));
    item->GetIcon("Normal", Pictures::Reveal(icon));
    item->GetIcon("Normal.lit", Pictures::Reveal(lit));
}
