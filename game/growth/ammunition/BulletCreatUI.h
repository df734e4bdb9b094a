#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIScrollBase.h"
#include "framework/ui/UIToggle.h"
#include "game/player/weapons/BulletEntity.h"

// Where ammunition is made, one by one or many at once.
class BulletCreatUI : public UIViewBase {
    LAMPLIT_OBJECT(BulletCreatUI, (UIViewBase), dataIDs, SelectBullet, make, groupMake, ownCount, bulletName,
                   bulletDes, element, elementGroup, createOneText, createCountText, makeEffect, pad)

public:
    std::vector<int> dataIDs;  // rows of BulletData, one for each choice
    std::vector<Ref<UIToggle>> SelectBullet;
    Ref<UIBtnBase> make, groupMake;
    Ref<Text> ownCount, bulletName, bulletDes;
    Ref<Text> element, elementGroup;  // the prices
    Ref<Text> createOneText, createCountText;
    Ref<SceneObject> makeEffect;
    Ref<UIScrollBase> pad;

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;
    void OnCloseComplete() override;

private:
    void OnSelect(bool on, int index);
    void Select(int index);
    void ShowCounts();
    void OnMake() { Make(BulletCreatType::Single); }
    void GroupMake() { Make(BulletCreatType::Group); }
    void Make(BulletCreatType type);
    void Pay(BulletCreatType type);

    Ref<BulletEntity> bullet;  // the one chosen
    int index = 0;
};
