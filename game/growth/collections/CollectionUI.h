#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIList.h"
#include "framework/ui/UIScrollBase.h"
#include "framework/ui/UIToggle.h"
#include "game/growth/bag/ItemCell.h"
#include "game/player/weapons/WeaponEntity.h"
#include "game/progression/Collection.h"

// A place in the book: a thing, or a lock where it will be.
class CollectionItem : public ItemCell {
    LAMPLIT_OBJECT(CollectionItem, (ItemCell), lockIcon, tipObj)

public:
    Ref<SceneObject> lockIcon, tipObj;
    Ref<Collection> target;

    void Init(const Ref<Collection>& entry);
    bool isLock() const { return !target->target->isGet(); }
    void Refesh();
};

// A look of the weapon that is shown.
class CollectionSkinItem : public Component {
    LAMPLIT_OBJECT(CollectionSkinItem, (Component), skinIcon, lit, lockIcon, equipICon, tipObj)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> skinIcon, lit;
    Ref<SceneObject> lockIcon, equipICon, tipObj;
    Ref<SkinEntity> skin;

    void Init(const Ref<SkinEntity>& look);
    void Refesh();
    Ref<UIBtnBase> button() const { return sceneObject().GetComponent<UIBtnBase>(); }
};

// The book of all that was ever found, by kinds. Weapons change their looks here.
class CollectionUI : public UIViewBase {
    LAMPLIT_OBJECT(CollectionUI, (UIViewBase), tabs, scrollRect, preview, pad, card, propName, quality,
                   propDes, found, skinItemRoot, skinName, itemGrid, itemsCanvas)

public:
    std::vector<Ref<UIToggle>> tabs;  // as CollectionType counts
    Ref<ScrollRect> scrollRect;
    Ref<SceneObject> preview, card, skinItemRoot;
    Ref<UIScrollBase> pad;
    Ref<Text> propName, quality, propDes, found, skinName;
    Ref<Transform> itemGrid;  // of the looks
    Ref<CanvasGroup> itemsCanvas;

    void OnChildStart() override;
    void OnOpenStart() override;
    void OnCloseComplete() override;
    void Refresh(const Args& args) override;

private:
    void OnChangeCollection(bool on, int tab);
    void ShowTab(int tab);
    void OnSelectItem(int place);
    void RefreshDots();
    void ShowSkins();
    void OnClickItem(const Ref<SkinEntity>& skin);

    UIList<CollectionItem> cells{"CollectionUI/CollectionItem"};
    UIList<CollectionSkinItem> skins{"CollectionUI/CollectionSkinItem"};
    std::vector<Ref<Collection>> chosen;  // in each tab
    Ref<WeaponEntity> weapon;             // whose looks are shown
    int nowTab = 0;
};
