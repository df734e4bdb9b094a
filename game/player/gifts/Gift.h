#pragma once

#include "game/data/GameAttribute.h"
#include "game/data/PlayerTables.h"
#include "game/data/SaveTables.h"
#include "game/flow/IMonster.h"

class Weapon;

// Talents.
namespace GameGift {

LAMPLIT_DEFINE_ENUM_FROM(1, GiftBranchType, Assassination, Fight, Survival, Technology)

LAMPLIT_DEFINE_ENUM(GiftType, Attribute, Buff, Skill)  // adds to the player, to its blows, or changes a rule

LAMPLIT_DEFINE_ENUM(GiftStation, Locked, Running, Owned)  // Running: it can be learned

// Those with a class of that name, by their rows of GiftData.
enum class GiftName {
    IceSymbol = 15001,
    FireSymbol = 15002,
    LightningSymbol = 15003,
    PerfactDodge = 15004,
    EnergyStorageAttack = 15005,
    SquatHide = 15011,
    HealthAbsorb = 15013,
    FootstepsDisappear = 15015,
    WeaponFaqiCountUp = 15025
};

// One talent, for as long as a level lasts.
class Gift : public Object {
    LAMPLIT_OBJECT(Gift, ())

public:
    using GiftData = Project::Data::GiftData;
    using GiftSaveData = Project::Data::GiftSaveData;

    Gift(GiftData data, const std::optional<GiftSaveData>& save);
    // With the class that its row asks for.
    static Pin<Gift> Create(const GiftData& data, const std::optional<GiftSaveData>& save);

    const GiftData dbData;
    const GiftBranchType branchType;
    const GiftType giftType;
    GiftStation station;
    bool isLearned;                 // it was paid for
    GameAttribute baseAttribute;    // what it adds to the player
    GameAttribute growUpAttribute;  // and to its blows, as a part of them

    void Unlock() { station = GiftStation::Running; }
    // What it would teach, the player has from elsewhere: it counts as learned, without a price.
    virtual bool isFound() const { return false; }

    // While there is a player: its effect begins, and ends when the player wants to choose anew.
    virtual void ActivateGife() {}
    virtual void ResetGife() {}
    virtual GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const { return {}; }
    virtual void ExitBattle() {}

    std::string Describe() const;  // with its figures
};

}  // namespace GameGift
