#include "game/player/body/PlayerHands.h"

#include "engine/time/Time.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "game/data/DataMgr.h"
#include "game/data/PlayerTables.h"
#include "game/data/SaveStore.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponManager.h"

using Station = PlayerStation;

void PlayerHands::OnDestroyed() {
    PlayerSide::OnDestroyed();
    Async::StopAsync(usingPill);
}

void PlayerHands::TakeBody(Keeper who) {
    bodyKeepers = bodyKeepers | who;
    player->characterController->enabled(false);
}

void PlayerHands::GiveBody(Keeper who) {
    if (std::exchange(bodyKeepers, bodyKeepers & ~who) != who) return;
    player->characterController->enabled(true);
    player->characterController->Move({});
}

void PlayerHands::TakeHands(Keeper who, PlayerTimelineModel::ShowModel with, const char* animation) {
    handKeepers = handKeepers | who;
    if (player->currentWeapon) player->currentWeapon->TakeBack();
    auto& body = *player->timelineModel;
    body.Wear(*player->weaponManager);
    body.Show(with);
    player->cameraFllowTrans = body.camerTrans;
    if (animation) body._anim->CrossFadeInSeconds(animation, 0.1f);
}

void PlayerHands::GiveHands(Keeper who) {
    if (std::exchange(handKeepers, handKeepers & ~who) == who) ShowHands();
}

void PlayerHands::ShowHands() {
    player->timelineModel->Hide();
    auto weapon = player->currentWeapon;
    if (!weapon) return;
    // A tap from before is forgotten, a finger that is still down isn't.
    auto& button = player->attackButton;
    if (Time::sinceStart() - button.since > 0.4f) button.asks = false;
    weapon->TakeOut();
    player->cameraFllowTrans = weapon->cameraPoint;
    auto row = DataMgr::Instance().GetSqlService<Project::Data::WeaponData>().WhereID(weapon->weaponID);
    weaponIcon = row ? row->icon : "";
}

// Swords are carried in slots, talismans are not.
static bool IsPutAway(const Weapon& weapon) {
    return weapon.weaponType != WeaponType::Thrown && weapon.entity && !weapon.entity->isEquip;
}

void PlayerHands::Begin() {
    std::array<int, 3> ids{-1, -1, -1};  // sword, talisman, the one in hand
    if (auto text = SaveStore::Read(SaveStore::save2Path, ::Player::saveKey)) {
        auto saved = ExtendUtil::Split(*text, '|');
        for (size_t i = 0; i < std::min(ids.size(), saved.size()); i++) ids[i] = ExtendUtil::ToInt(saved[i]);
    }
    auto& all = *player->weaponManager;
    all.Init(ids[0], ids[1]);
    auto weapon = all.FindWeapon(ids[2]);
    if (!weapon || !ExtendUtil::Contains(all.ownWeapon, weapon) || IsPutAway(*weapon))
        weapon = all.cSwordWeapon;
    if (!weapon || all.ownWeapon.empty()) weapon = all.defualtWeapon;
    player->currentWeapon = weapon;
    ShowHands();
}

void PlayerHands::Save() const {
    auto id = [](const Ref<Weapon>& weapon) { return std::to_string(weapon ? weapon->weaponID : 0); };
    auto& all = *player->weaponManager;
    std::string ids = id(all.cSwordWeapon) + "|" + id(all.cPaperWeapon) + "|" + id(player->currentWeapon);
    SaveStore::Write(SaveStore::save2Path, ::Player::saveKey, ids, ::Player::saveKey);
}

void PlayerHands::ChangeWeapon(const Ref<Weapon>& weapon) {
    auto& held = player->currentWeapon;
    if (!weapon || weapon == held) return;
    BreakUsePill();
    if (held) held->TakeBack();
    held = weapon;
    // What was held back with the other one is over. Keys that come together both count.
    constexpr float together = 0.15f;
    if (Time::sinceStart() - player->attackButton.since > together) player->attackButton = {};
    player->weaponManager->ChangeWeapon(weapon);
    if (handKeepers == Keeper()) ShowHands();
}

void PlayerHands::WeaponQuickChange() {
    auto& held = player->currentWeapon;
    if (!held || held->weaponType == WeaponType::Empty) return;
    auto& all = *player->weaponManager;
    ChangeWeapon(held->weaponType == WeaponType::Thrown ? all.cSwordWeapon : all.cPaperWeapon);
}

void PlayerHands::OnChangeEquipWeapon() {
    auto& all = *player->weaponManager;
    auto former = all.cSwordWeapon;
    if (!former || !IsPutAway(*former)) return;
    auto& slots = WeaponManager::weaponEquipSlots;
    size_t slot = size_t(former->entity->lastEquipIndex);  // -1 is beyond them, too
    auto next = slot < slots.size() ? all.FindWeapon(slots[slot].weaponID) : Ref<Weapon>();
    if (!next) return;
    player->currentWeapon == former ? ChangeWeapon(next) : all.ChangeWeapon(next);
}

float PlayerHands::draught() const {
    return player->maxHp * player->argConfig->pillRate * (1 - player->faqiCtrl->faqiHealRate);
}

Method PlayerHands::UsePill() {
    if (player->ContainStation(Station::UsePill) || player->pillCount < 1) co_return;
    if (!player->IsAlive() || player->inTimeline) co_return;
    AudioManager::Play("Player_medicine", transform(), AudioFlag::None, usingPill);
    TakeHands(Keeper::Pill, PlayerTimelineModel::ShowModel::HuLu, "UsePill");
    player->AddStation(Station::UsePill);
    co_await Async::WaitforSeconds(1.6f, usingPill);
    player->ChangeHp(draught());
    player->pillCount--;
    co_await Async::WaitforSeconds(0.4f, usingPill);
    player->RemoveStation(Station::UsePill);
    GiveHands(Keeper::Pill);
}

void PlayerHands::BreakUsePill() {
    if (!player->RemoveStation(Station::UsePill)) return;
    GiveHands(Keeper::Pill);
    Async::StopAsync(usingPill);
    AudioManager::StopGroup(usingPill, true);
}
