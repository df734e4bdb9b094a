#include "game/player/gifts/Gift.h"

#include <cmath>

#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/player/Player.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/player/weapons/WeaponEntity.h"

namespace GameGift {

Gift::Gift(GiftData data, const std::optional<GiftSaveData>& save)
    : dbData(std::move(data)),
      branchType(GiftBranchType(dbData.branchType)),
      giftType(GiftType(dbData.giftType)),
      station(save ? GiftStation(save->station) : GiftStation::Locked),
      isLearned(station == GiftStation::Owned) {
    auto split = AttributeHelper::GetAttributeByType(dbData);
    if (giftType == GiftType::Attribute)
        baseAttribute = split.base;
    else
        growUpAttribute = split.growth;
}

// {0} to {2} are its arguments, {3} to {5} the same in percent, {6} by how much the sword grows.
std::string Gift::Describe() const {
    Args figures{dbData.giftArg1, dbData.giftArg2, dbData.giftArg3};
    for (float part : {dbData.giftArg1, dbData.giftArg2, dbData.giftArg3})
        figures.emplace_back(std::round(part * 100));
    figures.emplace_back(std::round(growUpAttribute.meleeAtt * 100));
    return ExtendUtil::Format(Language::GetContent(std::to_string(dbData.describe)), figures);
}

namespace {

// Teaches a talisman, whose item the player gets, too, and loses with the talent. One that was found stays.
template <int weapon, int prop>
class Symbol : public Gift {
public:
    using Gift::Gift;
    bool isFound() const override {
        auto item = Talisman();
        return item && item->isGet() && !item->isTaught();
    }
    void ActivateGife() override {
        if (auto item = Talisman(); item && isLearned) item->Teach();
        Player::player->GetWeapon(weapon);
    }
    void ResetGife() override {
        auto item = Talisman();
        if (!item || !item->isTaught()) return;
        Player::player->RemvoveSlotWeapon(weapon);
        item->Forget();
    }

private:
    static Ref<WeaponEntity> Talisman() { return PropEntity::GetEntity(prop).As<WeaponEntity>(); }
};
using IceSymbol = Symbol<23016, 20026>;
using FireSymbol = Symbol<23015, 20025>;
using LightningSymbol = Symbol<23017, 20027>;

// Sets a value of the player, and takes it away again.
template <class Value>
class Setter : public Gift {
public:
    Setter(GiftData data, const std::optional<GiftSaveData>& save, Value Player::*target, Value value)
        : Gift(std::move(data), save), target(target), value(value) {}
    void ActivateGife() override { (*Player::player).*target = value; }
    void ResetGife() override {
        if (station == GiftStation::Owned) (*Player::player).*target = Value();
    }

private:
    Value Player::*const target;
    const Value value;
};

// A dodge protects longer, and in the last moment gives stamina back.
class PerfactDodge : public Setter<float> {
public:
    PerfactDodge(const GiftData& data, const std::optional<GiftSaveData>& save)
        : Setter(data, save, &Player::dodgeGodTimeAdd, data.giftArg1) {}
    void ActivateGife() override {
        Setter::ActivateGife();
        EventCenter::Register(Events::PerfectDodge, {this, &PerfactDodge::OnPerfectDodge});
    }
    void ResetGife() override {
        Setter::ResetGife();
        ExitBattle();
    }
    void ExitBattle() override {
        EventCenter::UnRegister(Events::PerfectDodge, {this, &PerfactDodge::OnPerfectDodge});
    }

private:
    void OnPerfectDodge() {
        if (Player::player) Player::player->ChangeStrength(dbData.giftArg2);
    }
};

class EnergyStorageAttack : public Setter<bool> {
public:
    EnergyStorageAttack(const GiftData& data, const std::optional<GiftSaveData>& save)
        : Setter(data, save, &Player::canCharge, true) {}
};

class SquatHide : public Setter<float> {
public:
    SquatHide(const GiftData& data, const std::optional<GiftSaveData>& save)
        : Setter(data, save, &Player::crouchAlarmTime, data.giftArg1) {}
};

class WeaponFaqiCountUp : public Setter<int> {
public:
    WeaponFaqiCountUp(const GiftData& data, const std::optional<GiftSaveData>& save)
        : Setter(data, save, &Player::faqiCount, int(data.giftArg1)) {}
    void ResetGife() override {
        Setter::ResetGife();
        auto artifacts = station == GiftStation::Owned ? FaqiCtrl::Get() : Ref<FaqiCtrl>();
        if (auto worn = artifacts ? artifacts->IsFaqiEquiped(FaqiCtrl::extraPlace) : Ref<FaqiItem>())
            worn->UnEquipFaqi();
    }
};

// Steps are heard less far, and the sword goes deeper.
class FootstepsDisappear : public Setter<float> {
public:
    FootstepsDisappear(const GiftData& data, const std::optional<GiftSaveData>& save)
        : Setter(data, save, &Player::MSRang, data.giftArg1) {}
    void ActivateGife() override {
        Setter::ActivateGife();
        Player::player->RSRang = dbData.giftArg2;
    }
    void ResetGife() override {
        Setter::ResetGife();
        if (station == GiftStation::Owned) Player::player->RSRang = 0;
    }
    GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>&) const override {
        return weapon.weaponType == WeaponType::MeleeWeapon ? growUpAttribute : GameAttribute();
    }
};

// Whoever is killed from behind had a pill.
class HealthAbsorb : public Gift {
public:
    using Gift::Gift;
    void ActivateGife() override {
        EventCenter::Register(Events::MonsterEndTimeLine, {this, &HealthAbsorb::OnSceneEnd});
    }
    void ResetGife() override { ExitBattle(); }
    void ExitBattle() override {
        EventCenter::UnRegister(Events::MonsterEndTimeLine, {this, &HealthAbsorb::OnSceneEnd});
    }

private:
    void OnSceneEnd(const Ref<IMonster>&, TimeLineType type) {
        if (type == TimeLineType::Ass && station == GiftStation::Owned && Player::player)
            Player::player->AddPill(1);
    }
};

template <class T>
Pin<Gift> Make(const Gift::GiftData& data, const std::optional<Gift::GiftSaveData>& save) {
    return New<T>(data, save);
}

}  // namespace

Pin<Gift> Gift::Create(const GiftData& data, const std::optional<GiftSaveData>& save) {
    if (GiftType(data.giftType) == GiftType::Attribute) return New<Gift>(data, save);
    switch (GiftName(data.ID)) {
        case GiftName::IceSymbol:
            return Make<IceSymbol>(data, save);
        case GiftName::FireSymbol:
            return Make<FireSymbol>(data, save);
        case GiftName::LightningSymbol:
            return Make<LightningSymbol>(data, save);
        case GiftName::PerfactDodge:
            return Make<PerfactDodge>(data, save);
        case GiftName::EnergyStorageAttack:
            return Make<EnergyStorageAttack>(data, save);
        case GiftName::SquatHide:
            return Make<SquatHide>(data, save);
        case GiftName::HealthAbsorb:
            return Make<HealthAbsorb>(data, save);
        case GiftName::FootstepsDisappear:
            return Make<FootstepsDisappear>(data, save);
        case GiftName::WeaponFaqiCountUp:
            return Make<WeaponFaqiCountUp>(data, save);
    }
    Log::Error("the talent ", data.ID, " has no class");
    return New<Gift>(data, save);
}

}  // namespace GameGift
