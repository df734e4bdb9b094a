#include "game/player/Player.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UIController.h"
#include "game/data/DataMgr.h"
#include "game/data/PlayerTables.h"
#include "game/data/SaveStore.h"
#include "game/data/SaveTables.h"
#include "game/flow/BattleController.h"
#include "game/player/cameras/GameCameraCtrl.h"
#include "game/player/weapons/WeaponManager.h"

using Project::Data::PlayerSaveDataAdd;

static const char saveKey[] = "Player";

void Player::OnCreated() {
    player = this;
    IBattlePlayer::current = Ref<IBattlePlayer>(this);
    characterController = sceneObject().GetComponent<CharacterController>();
    if (standSensors) standSensorPoints = standSensors->GetComponentsInChildren<PlayerSensorPoint>(true);
    if (crouchSensors) crouchSensorPoints = crouchSensors->GetComponentsInChildren<PlayerSensorPoint>(true);
}

void Player::Init() {
    if (auto bought = DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().WhereID(1)) {
        maxHpUp = ExtendUtil::ToIntField(bought->arg1);
        maxStrengthUp = ExtendUtil::ToIntField(bought->arg2);
    }
    auto rows = DataMgr::Instance().GetSqlService<Project::Data::PlayerData>().tableList();
    if (!rows.empty()) playerBaseAtt = AttributeHelper::GetAttributeByType(rows.front()).base;
    ObjectPool::Cache(decoyPath, 2);
    PlayerParts.push_back(sceneObject().AddComponent<PlayerCenterPart>());
    excDamageK = ExtendUtil::ToFloat(DataMgr::CommonData2(33038).value);
    if (auto worn = BattleController::GetCtrl<FaqiCtrl>()) faqiCtrl = worn;
    sources = BattleController::GetCtrls<IAttributeSource>();
    EventCenter::Register(Events::OnStudyGift, {this, &Player::OnStudyGift});
    EventCenter::Register(Events::GamePause, {this, &Player::OnGamePause});
    EventCenter::Register(Events::OnChangeAlchemyDrug, {this, &Player::RefeshAttribute});
    EventCenter::Register(Events::OnChangeFaqi, {this, &Player::OnChangeFaqi});
    EventCenter::Register(Events::OnChangeEquipWeapon, {this, &Player::OnChangeEquipWeapon});
}

void Player::OnDestroyed() {
    if (ContainStation(Station::Death)) UIController::canPhysiceback(true);  // the level was left meanwhile
    Async::StopAsync(this);
    Async::StopAsync(usingPill);
}

// Swords are carried in slots, talismans are not.
static bool IsPutAway(const Weapon& weapon) {
    return weapon.weaponType != WeaponType::Thrown && weapon.entity && !weapon.entity->isEquip;
}

void Player::ShowPlayer(EnterNodeType enterType) {
    lastFaqiMaxHp = faqiCtrl->faqiMaxHp;
    RefeshAttribute();
    pillCountAdd = faqiCtrl->faqiHealCount;
    pillCount = MaxPillCount();
    if (enterType == EnterNodeType::FromSave)
        if (auto text = SaveStore::Read(saveKey)) {
            auto saved = ExtendUtil::Split(*text, '|');
            if (saved.size() > 3) hurtCount = ExtendUtil::ToInt(saved[3]);
            if (saved.size() > 4) hurtDamage = ExtendUtil::ToFloat(saved[4]);
        }
    hp = maxHp, energy = maxEnergy;
    AddStrength(maxStrength);

    std::array<int, 3> ids{-1, -1, -1};  // sword, talisman, the one in hand
    if (auto text = SaveStore::Read(SaveStore::save2Path, saveKey)) {
        auto saved = ExtendUtil::Split(*text, '|');
        for (size_t i = 0; i < std::min(ids.size(), saved.size()); i++) ids[i] = ExtendUtil::ToInt(saved[i]);
    }
    weaponManager->Init(ids[0], ids[1]);
    auto& own = weaponManager->ownWeapon;
    currentWeapon = weaponManager->FindWeapon(ids[2]);
    if (!currentWeapon || !ExtendUtil::Contains(own, currentWeapon) || IsPutAway(*currentWeapon))
        currentWeapon = weaponManager->cSwordWeapon;
    if (!currentWeapon || own.empty()) currentWeapon = weaponManager->defualtWeapon;
    ShowHands();
}

static std::string Joined(std::initializer_list<Value> values) {
    std::string text;
    for (auto& value : values) text += (text.empty() ? "" : "|") + value.ToString();
    return text;
}

void Player::Save() {
    SaveStore::Write(SaveStore::savePath, saveKey, Joined({hp, energy, strength, hurtCount, hurtDamage}),
                     saveKey);
    auto id = [](const Ref<Weapon>& weapon) { return weapon ? weapon->weaponID : 0; };
    SaveStore::Write(
        SaveStore::save2Path, saveKey,
        Joined({id(weaponManager->cSwordWeapon), id(weaponManager->cPaperWeapon), id(currentWeapon)}),
        saveKey);
}

GameAttribute Player::GetPlayerAttribute(const AttributeHelper::Split& more) const {
    AttributeHelper::Split sum{playerBaseAtt + more.base, more.growth};
    for (auto& source : sources)
        if (source) {
            auto part = source->GetAttribute();
            sum.base += part.base;
            sum.growth += part.growth;
        }
    return sum.base * (1 + sum.growth);
}

GameAttribute Player::GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const {
    GameAttribute growth;
    for (auto& source : sources)
        if (source) growth += source->GetGrowAtt(weapon, part);
    return growth;
}

GameAttribute Player::MostOf(GameAttribute all, int onlyHealth, int lessEnergy) const {
    constexpr float leastEnergy = 10;
    float health = (all.hp + maxHpUp) * (1 + faqiCtrl->faqiAddMaxHp);
    all.hp = FloatField(onlyHealth >= 1 ? float(onlyHealth) : health);
    if (lessEnergy >= 1)
        all.energy = FloatField(std::max(float(all.energy) - float(lessEnergy), leastEnergy));
    all.strength = FloatField(all.strength + maxStrengthUp);
    return all;
}

void Player::AddSource(const Ref<IAttributeSource>& source) {
    if (!ExtendUtil::Contains(sources, source)) sources.push_back(source);
    RefeshAttribute();
}

void Player::RemoveSource(const Ref<IAttributeSource>& source) {
    std::erase(sources, source);
    RefeshAttribute();
}

void Player::RefeshAttribute() {
    playerAtt = GetPlayerAttribute();
    moveSpeed = playerAtt.moveSpeed;
    // More room is filled at once; what no longer fits is lost.
    auto fit = [](float value, float& most, float wanted) {
        float change = wanted > most ? wanted - most : std::min(wanted - value, 0.0f);
        most = wanted;
        return change;
    };
    auto wanted = MostOf(playerAtt, faqiCtrl->faqiMaxHp, faqiCtrl->faqiMaxMp);
    // What an artifact held down comes back empty.
    bool heals = lastFaqiMaxHp == 0 || faqiCtrl->faqiMaxHp >= 1;
    if (faqiCtrl->faqiMaxHp >= 1) lastFaqiMaxHp = faqiCtrl->faqiMaxHp;
    if (float change = fit(hp, maxHp, wanted.hp); change < 0 || (change > 0 && heals)) ChangeHp(change);
    if (float change = fit(energy, maxEnergy, wanted.energy)) ChangeEnergy(change);
    if (float change = fit(strength, maxStrength, wanted.strength)) AddStrength(change);
}

float Player::ChangeHp(float change) {
    hp = std::clamp(hp + change, 0.0f, maxHp);
    onHpChange(change);
    return hp;
}

void Player::ChangeEnergy(float change) {
    energy = std::clamp(energy + change, 0.0f, maxEnergy);
    onEnerggrChange(change);
}

void Player::ChangeStrength(float change) {
    if (change >= 0 || fightState == PlayerFightState::Fight) AddStrength(change);
}

void Player::AddStrength(float change) {
    strength = std::clamp(strength + change, 0.0f, maxStrength);
    onStrengthChange(change);
    if (strength <= 0) {
        if (AddStation(Station::Weak)) AudioManager::Play("Panting", transform());
    } else if (strength >= maxStrength) {
        RemoveStation(Station::Weak);
    }
}

void Player::FillUp() {
    lastFaqiMaxHp = faqiCtrl->faqiMaxHp;
    ChangeHp(maxHp);
    ChangeStrength(maxStrength);
    ChangeEnergy(maxEnergy);
    pillCount = MaxPillCount();
}

static void KeepBought(const char* column, int total) {
    DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().Update([](auto& row) { return row.ID == 1; },
                                                                  column, std::to_string(total));
}

void Player::AddMaxHp(int more) {
    maxHpUp += more;
    KeepBought("arg1", maxHpUp);
    RefeshAttribute();
    ChangeHp(float(more));
}

void Player::AddMaxStrength(int more) {
    maxStrengthUp += more;
    KeepBought("arg2", maxStrengthUp);
    RefeshAttribute();
    ChangeStrength(float(more));
}

void Player::OnChangeFaqi() {
    RefeshAttribute();
    int more = faqiCtrl->faqiHealCount;
    if (more == std::exchange(pillCountAdd, more)) return;
    const char first[] = "FirstAddPillCount";  // the first artifact that gives pills brings one
    if (more > 0 && !LocalFileMgr::ContainKey(first)) {
        LocalFileMgr::SetInt(first, 0);
        AddPill(1);
    }
    if (more == 0) pillCount = std::min(pillCount, argConfig->pillCount);
}

void Player::OnChangeEquipWeapon() {
    auto former = weaponManager->cSwordWeapon;
    if (!former || !IsPutAway(*former)) return;
    auto& slots = WeaponManager::weaponEquipSlots;
    size_t slot = size_t(former->entity->lastEquipIndex);  // -1 is beyond them, too
    auto next = slot < slots.size() ? weaponManager->FindWeapon(slots[slot].weaponID) : Ref<Weapon>();
    if (!next) return;
    currentWeapon == former ? ChangeWeapon(next) : weaponManager->ChangeWeapon(next);
}

bool Player::AddStation(Station flag) {
    if (ContainStation(flag) || (ContainStation(Station::Death) && flag != Station::GodState)) return false;
    if (auto* rule = argConfig->GetRejectStation(flag))
        for (auto out : rule->outStations) RemoveStation(out);
    if (flag == Station::Running) DoEvCamFov(70, 0.2f);
    _station = _station | flag;
    onAddStation(flag);
    return true;
}

bool Player::RemoveStation(Station flag) {
    auto* rule = argConfig->GetBaseStation(flag);
    if (rule && ExtendUtil::Contains(removing, flag)) {
        if (!std::exchange(toldCircle, true))
            Log::Error("baseStationConfig leads from ", EnumName(flag), " back to it");
    } else if (rule) {
        removing.push_back(flag);
        for (auto out : rule->outStations) RemoveStation(out);
        removing.pop_back();
    }
    if (!ContainStation(flag)) return false;
    if (flag == Station::Running) DoEvCamFov(60, 0.2f);
    if (flag == Station::DragMove) GiveBody(Keeper::Drag);
    _station = _station & ~flag;
    onRemoveStation(flag);
    return true;
}

void Player::OpenPlayerCamera() {
    if (cameraCtrl) cameraCtrl->OpenCamera();
}

void Player::ClosePlayerCamera() {
    if (cameraCtrl) cameraCtrl->CloseCamera();
}

void Player::DoEvCamFov(float target, float seconds) {
    if (fovTween) fovTween->Kill();
    fovTween = Tweens::To<float>([eyes = evCamera] { return eyes->fieldOfView; },
                                 [eyes = evCamera, hands = effectCamera](float degrees) {
                                     eyes->fieldOfView = degrees;
                                     if (hands) hands->fieldOfView = degrees;
                                 },
                                 target, seconds)
                   .Unscaled()
                   .With(*evCamera);
}

IBattlePlayer::Condition Player::condition() const {
    auto type = currentWeapon ? currentWeapon->weaponType : WeaponType::Empty;
    auto hand = type == WeaponType::Empty    ? Condition::Empty
                : type == WeaponType::Thrown ? Condition::Talisman
                                             : Condition::Sword;
    return {.hp = hp,
            .maxHp = maxHp,
            .strength = strength,
            .maxStrength = maxStrength,
            .energy = energy,
            .maxEnergy = maxEnergy,
            .pillCount = pillCount,
            .canStand = canStand,
            .isSquat = isSquat,
            .isRun = IsRun,
            .notRun = NotRun(),
            .hand = hand,
            .weaponIcon = weaponIcon,
            .baseHp = playerBaseAtt.hp,
            .baseStrength = playerBaseAtt.strength,
            .isFighting = fightState == PlayerFightState::Fight,
            .isWeak = ContainStation(Station::Weak)};
}

void Player::Listen(Callback<Station> added, Callback<Station> removed) {
    onAddStation.Add(std::move(added));
    onRemoveStation.Add(std::move(removed));
}
