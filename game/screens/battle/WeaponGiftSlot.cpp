/*
 * Fills the weapon selector and carries out the choice made in it. Show makes it active but
 * transparent, and Refresh gives each place its weapon; a place reports back when its icon has
 * been dealt with, and the last report starts the fade-in. The shared counter refreshing also
 * holds off taps on weapons until then. A weapon tap or the remedy in the middle ends by having
 * gameUI close the selector.
 */
#include "game/screens/battle/WeaponGiftSlot.h"

#include "framework/core/loading/SpriteLoader.h"
#include "framework/ui/Language.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"
#include "game/progression/ItemEntities.h"
#include "game/screens/battle/GameUI.h"

void GameUIWeaponSlot::Refresh(int weaponId, std::function<void()> callBack) {
    Refresh(Player::player->weaponManager->FindWeapon(weaponId), std::move(callBack));
}

void GameUIWeaponSlot::Refresh(const Ref<Weapon>& newWeapon, std::function<void()> callBack) {
    // A weapon without its entity counts as an empty place, as name, grade and icon all come from
    // there.
    weapon = newWeapon && newWeapon->entity ? newWeapon : Ref<Weapon>();
    btn->interactable = bool(weapon);
    weaponIcon->sceneObject().SetActive(false);
    weaponName->sceneObject().SetActive(bool(weapon));
    selectImg->SetActive(false);
    // An empty place reports at once, or the count in WeaponGiftSlot would never reach zero.
    if (!weapon) return callBack();

    auto& hands = *Player::player->weaponManager;
    selectImg->SetActive(
        weapon == (weapon->weaponType == WeaponType::Thrown ? hands.cPaperWeapon : hands.cSwordWeapon));
    auto& row = weapon->entity->weaponData;
    weaponName->text = Language::GetContent(row.name);
    if (weapon->entity->dbData.Grade) weaponName->text = weapon->entity->Tint(weaponName->text);
    SpriteLoader::LoadIcon(row.icon, [self = Ref(this), shown = weapon, callBack](const Pin<Sprite>& icon) {
        if (!self) return;
        // The place may have been given another weapon while the icon loaded. An outdated or
        // failed icon is not shown, but the report below still comes.
        if (icon && self->weapon == shown) {
            self->weaponIcon->sprite = icon;
            self->weaponIcon->sceneObject().SetActive(true);
        }
        callBack();
    });
}

void WeaponGiftSlot::OnCreated() {
    gameUI = sceneObject().GetComponentInParent<GameUI>();
    for (auto* slots : {&weaponSlots, &paperSlits})
        for (auto& slot : *slots) slot->btn->AddListener({this, &WeaponGiftSlot::OnSelect}, slot);
    midBtn->AddListener({this, &WeaponGiftSlot::OnMinBtnClick});
}

void WeaponGiftSlot::Show() {
    canvasGroup->alpha = 0;
    sceneObject().SetActive(true);
    Refresh();
}

void WeaponGiftSlot::Close() {
    canvasGroup->alpha = 0;
    sceneObject().SetActive(false);
}

void WeaponGiftSlot::Refresh() {
    auto player = Player::player;
    if (!player) return;
    auto& equipped = WeaponManager::weaponEquipSlots;
    auto& talismans = player->weaponManager->weaponSolts;
    size_t swordCount = std::min(weaponSlots.size(), equipped.size());
    size_t talismanCount = std::min(paperSlits.size(), talismans.size());

    // The full count has to stand before the loops, because empty places call ready during them.
    // Five swords and three talismans start it at 8.
    refreshing = int(swordCount + talismanCount);
    auto ready = [self = Ref(this)] {
        if (self && --self->refreshing == 0) self->canvasGroup->FadeTo(1, 0.3f).Unscaled().Id(*self);
    };
    for (size_t i = 0; i < swordCount; i++) weaponSlots.at(i)->Refresh(equipped[i].weaponID, ready);
    for (size_t i = 0; i < talismanCount; i++) paperSlits.at(i)->Refresh(talismans[i].weapon, ready);

    int count = BagManager::GetBagItemNum(propID);
    midBtn->sceneObject().SetActive(count > 0);
    // At full health the remedy stays visible but can't be pressed.
    midBtn->interactable = player->hp < player->maxHp;
    midCount->text = std::to_string(count);
}

void WeaponGiftSlot::OnSelect(const Ref<GameUIWeaponSlot>& slot) {
    if (refreshing > 0) return;
    if (slot->weapon && Player::player) Player::player->ChangeWeapon(slot->weapon);
    gameUI->CloseWeaponSelect();
}

void WeaponGiftSlot::OnMinBtnClick() {
    if (auto remedy = PropEntity::GetEntity(propID).As<HPEntity>()) remedy->OnUse();
    gameUI->CloseWeaponSelect();
}
