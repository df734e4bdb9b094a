#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIScrollBase.h"
#include "game/props/finds/InteractiveToBag.h"

// What was found: its model, which a finger turns, and what is written about it. Whoever leaves without
// taking it finds it there again.
class BagInteractiveUI : public UIViewBase {
    LAMPLIT_OBJECT(BagInteractiveUI, (UIViewBase), pad, propName, propDescribe, putToBag, leaveBtn, backBtn)

public:
    Ref<UIScrollBase> pad;
    Ref<Text> propName, propDescribe;
    Ref<UIBtnBase> putToBag, leaveBtn, backBtn;  // backBtn: there is nothing to take
    Ref<IBag> props;

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;
    void OnCloseComplete() override;
    void OnPutToBag();

private:
    Pin<Object> keeps;  // a drop belongs to nobody any more
};

// The same for an artifact, which is told by its picture.
class BagInteractiveFaqiUI : public UIViewBase {
    LAMPLIT_OBJECT(BagInteractiveFaqiUI, (UIViewBase), icon, lit, propName, propDescribe, putToBag, leaveBtn)

public:
    Ref<Image> icon, lit;  // its strokes and its lit piece
    Ref<Text> propName, propDescribe;
    Ref<UIBtnBase> putToBag, leaveBtn;
    Ref<FaqiBase> props;

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnPutToBag();
};
