#include "game/props/finds/EquipWeaponsUI.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"

void EquipWeaponsUI::OpenEquipWeaponsUI(const Ref<WeaponEntity>& weapon) {
    UIController::Popup("EquipWeaponsUI", UITweenType::None, {weapon});
}

void EquipWeaponsUI::OnChildStart() {
    mask->AddListener({this, &EquipWeaponsUI::CloseEquipWeaponUI});
    for (int slot = 0; slot < int(equipBtns.size()); slot++)
        equipBtns[slot]->AddListener({this, &EquipWeaponsUI::equipBtnsOnClick}, slot);
}

void EquipWeaponsUI::Refresh(const Args& args) {
    weaponData = args.at(0).As<Ref<WeaponEntity>>();
    for (size_t slot = 0; slot < std::min(WeaponManager::weaponEquipSlots.size(), weaponIcon.size());
         slot++) {
        auto weapon = WeaponManager::Find(WeaponManager::weaponEquipSlots[slot].weaponID);
        equipBtns[slot]->sceneObject().SetActive(bool(weapon));
        if (!weapon) continue;
        SpriteLoader::LoadIcon(weapon->weaponData.icon, [image = weaponIcon[slot]](const Pin<Sprite>& icon) {
            if (image) image->sprite = icon;
        });
        weaponTexts[slot]->text = weapon->Tint(Language::GetContent(weapon->weaponData.name));
    }
}

void EquipWeaponsUI::equipBtnsOnClick(int slot) {
    int id = weaponData->weaponData.ID;
    if (!WeaponManager::ChangeEquipWeapon(slot, id)) return;
    EventCenter::Dispatch(Events::WeaponSuccess);
    Back();
    AudioManager::PlayUI("UI_weapon");
    AnalyticsEvent::SendEvent(AnalyticsType::EquipWeapon, std::to_string(id), false);
}
