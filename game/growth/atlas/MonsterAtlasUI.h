#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIList.h"
#include "framework/ui/UIScrollBase.h"
#include "game/growth/atlas/MonsterAtlasCtrl.h"
#include "game/player/CoveringView.h"

// A monster in the list: its face, or only its shadow.
class MonsterAtlasItem : public Component {
    LAMPLIT_OBJECT(MonsterAtlasItem, (Component), icon, lit, text)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> icon, lit;
    Ref<Text> text;

    void SetItem(const MonsterAtlas& page);
    void Click(bool isSelect) { button()->isSelected(isSelect); }
    Ref<UIBtnBase> button() const { return sceneObject().GetComponent<UIBtnBase>(); }
};

// The monsters themselves on a small stage, with what the player has learnt of them.
class MonsterAtlasUI : public CoveringView {
    LAMPLIT_OBJECT(MonsterAtlasUI, (CoveringView), list, alaphCanvas, pad, NotUnlocked, Unlocked, MonsterMode,
                   UnlockedTip, title, killMonsterCount, teXing, monsterDes, kangXing, attackType)

public:
    Ref<ScrollRect> list;
    Ref<CanvasGroup> alaphCanvas;
    Ref<UIScrollBase> pad;
    Ref<SceneObject> NotUnlocked, Unlocked, MonsterMode;
    Ref<Text> UnlockedTip, title, killMonsterCount, teXing, monsterDes, kangXing, attackType;

    void OnChildStart() override;
    void OnCloseComplete() override;
    void Refresh(const Args& args) override;

private:
    void AtlasDataSort();  // who is known comes first
    void OnClickMonsterManuaItem(int index);

    UIList<MonsterAtlasItem> monsterManuaItemList{"MonsterAtlasUI/MonsterAtlasItem"};
    Ref<MonsterAtlasCtrl> atlas;
};
