#pragma once

#include <array>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/player/weapons/WeaponManager.h"

// All places for swords are taken: the player picks the one to give up for the new one.
class EquipWeaponsUI : public UIViewBase {
    LAMPLIT_OBJECT(EquipWeaponsUI, (UIViewBase), equipBtns, mask, weaponIcon, weaponTexts)

public:
    std::vector<Ref<UIBtnBase>> equipBtns;  // one for each place
    Ref<UIBtnBase> mask;                    // behind them
    std::vector<Ref<Image>> weaponIcon;
    std::vector<Ref<Text>> weaponTexts;
    Ref<WeaponEntity> weaponData;  // the new one

    static void OpenEquipWeaponsUI(const Ref<WeaponEntity>& weapon);
    void CloseEquipWeaponUI() { Back(); }

    void OnChildStart() override;
    void Refresh(const Args& args) override;

private:
    void equipBtnsOnClick(int slot);
};
