#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIList.h"
#include "framework/ui/UIScrollBase.h"
#include "framework/ui/UIToggle.h"
#include "game/growth/bag/ItemCell.h"
#include "game/player/CoveringView.h"
#include "game/player/weapons/WeaponEntity.h"
#include "game/progression/BagItem.h"
#include "game/props/PropsBase.h"

// One place of the bag, with or without something in it.
class BagCell : public ItemCell {
    LAMPLIT_OBJECT(BagCell, (ItemCell), count, tipObj, isEquipObj)

public:
    Ref<Text> count;
    Ref<SceneObject> tipObj, isEquipObj;  // new; carried
    Ref<BagItem> cellEntity;

    void SetInfo(const Ref<BagItem>& entry);  // absent: an empty place
    void RefreshCount();
    void Select(bool on);
};

// What the player carries, by kinds. A door or a mechanism opens it with itself as the argument: then the
// entry that fits is chosen, and using it is what the door waits for; or the bag says that nothing fits. All
// else can only be looked at meanwhile.
class BagUI : public CoveringView {
    LAMPLIT_OBJECT(BagUI, (CoveringView), tabs, scrollRect, preview, pad, uiTitle, quality, propDes, figures,
                   abilityText, empty, nothingFits, card, use, EquipBtn, alaphCanvas)

public:
    std::vector<Ref<UIToggle>> tabs;  // as CollectionType counts
    Ref<ScrollRect> scrollRect;
    Ref<SceneObject> preview, card, empty, nothingFits;
    Ref<UIScrollBase> pad;
    Ref<Text> uiTitle, quality, propDes, figures, abilityText;
    Ref<UIBtnBase> use, EquipBtn;
    Ref<CanvasGroup> alaphCanvas;

    void OnChildStart() override;
    void OnOpenStart() override;
    void OnCloseComplete() override;
    void Refresh(const Args& args) override;

private:
    void OnChangeCollection(bool on, int tab);
    void ShowTab(int tab, const Ref<BagItem>& chosen = {});
    void SelectItem(int place);
    void ShowItem();
    void RefreshUse();
    void RefreshDots();
    void OnUseButton();
    void EquipBtnOnClick();

    UIList<BagCell> cells{"BagUI/BagItem"};
    std::vector<std::vector<Ref<BagItem>>> bagItemsList;  // by kinds
    Ref<BagItem> current;
    Ref<PropsBase> targetProp;  // that asks for something
    Ref<BagItem> targetItem;    // what fits it
    int nowTab = 0;
};
