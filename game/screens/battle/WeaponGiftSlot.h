#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/player/weapons/Weapon.h"

class GameUI;

// A place of the weapon selector.
class GameUIWeaponSlot : public Component {
    LAMPLIT_OBJECT(GameUIWeaponSlot, (Component), btn, weaponIcon, weaponName, selectImg)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> btn;
    Ref<Image> weaponIcon;
    Ref<Text> weaponName;
    Ref<SceneObject> selectImg;  // it is in the hand, or comes into it by the quick change
    Ref<Weapon> weapon;          // absent: an empty place

    void Refresh(int weaponId, std::function<void()> callBack);
    void Refresh(const Ref<Weapon>& newWeapon,
                 std::function<void()> callBack);  // calls back once all is there
};

// The weapon selector: swords to the left, talismans to the right, a remedy between them. The battle stands
// still meanwhile.
class WeaponGiftSlot : public Component {
    LAMPLIT_OBJECT(WeaponGiftSlot, (Component), weaponSlots, paperSlits, midBtn, midCount, canvasGroup)

public:
    static constexpr bool bindsByName = true;
    static constexpr int propID = 20032;  // the remedy
    std::vector<Ref<GameUIWeaponSlot>> weaponSlots, paperSlits;
    Ref<UIBtnBase> midBtn;
    Ref<Text> midCount;
    Ref<CanvasGroup> canvasGroup;
    Ref<GameUI> gameUI;

    void Show();
    void Close();
    void Refresh();
    void OnSelect(const Ref<GameUIWeaponSlot>& slot);
    void OnMinBtnClick();

    void OnCreated() override;
    void OnDisabled() override { Tweens::Kill(*this); }

private:
    int refreshing = 0;  // places that are not ready yet
};
