#include "game/player/weapons/WeaponSight.h"

#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "game/player/Player.h"

void WeaponSight::ShowSight() {
    isShow = true;
    sceneObject().SetActive(true);
}

void WeaponSight::HideSight() {
    isShow = false;
    sceneObject().SetActive(false);
}

void SpreadingSight::Place(float spread) {
    auto ways = Ways();
    for (size_t i = 0; i < std::min(ways.size(), crossLines.size()); i++)
        if (crossLines[i]) crossLines[i]->anchoredPosition(ways[i] * spread);
}

void SpreadingSight::ShowSight() {
    WeaponSight::ShowSight();
    Place(weapon ? weapon->GetAccurate() : 0);
}

void SpreadingSight::OnFrame() {
    if (!isShow || !Player::player) return;
    value = SmoothDamp(value, weapon ? weapon->GetAccurate() : 0, yVelocity, smoothTime, Time::deltaTime());
    Place(value);
}

void ThrowCrosshair::OnFrame() {
    if (isShow && aimImage) aimImage->color = weapon && weapon->aimMonster ? aimColor : norColor;
}

void WeaponSightManager::OnCreated() {
    clock = New<Clock>(0.3f);
    clock->autoKill = false;
    clock->onComplete.Add({this, &WeaponSightManager::HideMarks});
    HideMarks();
    EventCenter::Register(Events::HitMonster, {this, &WeaponSightManager::HitMonster});
}

// The screen outlives the levels' players.
void WeaponSightManager::OnFrame() {
    if (player != Player::player) Follow(Player::player);
}

void WeaponSightManager::Follow(const Ref<Player>& other) {
    player = other;
    if (!player) return;
    player->onAddStation.Add({this, &WeaponSightManager::OnAddStation});
    player->onRemoveStation.Add({this, &WeaponSightManager::OnRemoveStation});
    ChangeWeapon(player->currentWeapon);
}

void WeaponSightManager::OnAddStation(PlayerStation flag) {
    if (flag == PlayerStation::WeaponChanging) HideSight();
}

void WeaponSightManager::OnRemoveStation(PlayerStation flag) {
    if (flag == PlayerStation::WeaponChanging) ChangeWeapon(player->currentWeapon);
}

void WeaponSightManager::ChangeWeapon(const Ref<Weapon>& weapon) {
    currentWeaponSight = nullptr;
    int type = weapon ? int(weapon->weaponType) : 0;
    for (auto& config : weaponSightConfigs)
        if (type && !currentWeaponSight && (config.weaponType & type) == type)
            currentWeaponSight = config.sight;
    if (currentWeaponSight) currentWeaponSight->SetWeapon(weapon);
    if (!normalSight) return;
    if (currentWeaponSight && player && !player->isAim)
        normalSight->ShowSight();
    else
        normalSight->HideSight();
}

void WeaponSightManager::ShowSight() {
    if (!currentWeaponSight) return;
    if (normalSight) normalSight->HideSight();
    currentWeaponSight->ShowSight();
}

void WeaponSightManager::HideSight() {
    if (!currentWeaponSight) return;
    currentWeaponSight->HideSight();
    if (normalSight) normalSight->ShowSight();
}

static bool IsOn(const Ref<SceneObject>& mark) {
    return mark && mark->activeSelf();
}

static void Switch(const Ref<SceneObject>& mark, bool on) {
    if (mark) mark->SetActive(on);
}

void WeaponSightManager::HideMarks() {
    for (auto& mark : {hiteffect, killffect, headHitEffect, headKillEffect}) Switch(mark, false);
}

void WeaponSightManager::HitMonster(bool isAlive, const Ref<IMonsterPart>& part) {
    bool isHead = part && part->partType() == MonsterPartType::Head;
    Ref<SceneObject> mark;
    if (isAlive) {
        mark = part && (isHead || IsOn(headHitEffect)) ? headHitEffect : hiteffect;
        if (mark == headHitEffect) Switch(hiteffect, false);
    } else {
        Switch(hiteffect, false);
        Switch(headHitEffect, false);
        mark = isHead && !IsOn(headKillEffect) ? headKillEffect : killffect;
    }
    if (IsOn(mark)) return;
    Switch(mark, true);
    clock->Restart();
}
