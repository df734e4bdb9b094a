#pragma once

#include "engine/ui/Image.h"
#include "framework/ui/UIBtnBase.h"
#include "game/progression/PropEntity.h"

// A place with the picture of an item: its strokes, their lit piece and the frame in the colour of its grade.
class ItemCell : public Component {
    LAMPLIT_OBJECT(ItemCell, (Component), icon, lit, di)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> icon, lit, di;

    void ShowPicture(const Ref<PropEntity>& item);  // absent: an empty place
    Ref<UIBtnBase> button() const { return sceneObject().GetComponent<UIBtnBase>(); }
};
