#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollRect.h"
#include "framework/ui/UIList.h"
#include "game/store/ShopItem.h"

// Ammunition to be had.
class BulletUIItem : public ShopItem {
    LAMPLIT_OBJECT(BulletUIItem, (ShopItem))

public:
    void Buy() override;
};

// The shop for ammunition.
class BulletUI : public UIViewBase {
    LAMPLIT_OBJECT(BulletUI, (UIViewBase), dataIDs, scrollRect, canvasGroup)

public:
    std::vector<int> dataIDs;  // rows of TongYong, whose lockID lists what is sold
    Ref<ScrollRect> scrollRect;
    Ref<CanvasGroup> canvasGroup;

    void Refresh(const Args& args) override;

private:
    UIList<BulletUIItem> items{"BulletUI/ShopItem"};
};
