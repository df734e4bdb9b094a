/*
 * Makes the object behind an artifact's special thing and lets it act on the game. The factory
 * picks a class by the name in the EntryData row. From there an entry works in two ways:
 * UpdateSpecialValue puts values into fields of FaqiCtrl, and some constructors set texts that
 * SplitAttribute turns into attributes. Where an event changes what an entry gives, the entry
 * notes it in itself first. Amounts are read from one shared asset, so that an effect and its text
 * agree.
 */
#include "game/player/artifacts/FuncEntry.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/time/Clock.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"

// The asset has to be there before an entry is built: some constructors already read it, and it is
// used here without a check.
static const FaqiFuncValueSO& Worth() {
    return *FaqiCtrl::setting;
}

// Whole numbers for the text: 0.3 becomes 30, and the rounding hides what a float can't hold
// exactly.
static Value Percent(float part) {
    return std::round(part * 100);
}

static std::string Growth(float part) {
    return "%" + Culture::Text(part);
}

// Writes one effect: its value while the artifact is worn, else none.
template <class T>
static void WriteEffect(T FaqiCtrl::*effect, T value, const FaqiItem& owner) {
    // An artifact that isn't worn writes too, false or zero, which is how its effect ends; so the
    // last one to write a field decides. T is taken from the field and from the value, and both
    // must be of the same type.
    if (auto artifacts = FaqiCtrl::Get()) (*artifacts).*effect = owner.IsEquip() ? value : T();
}

namespace {

class AutoTrack_FuncEntry : public FuncEntry {  // talismans find their way, and do less
    LAMPLIT_OBJECT(AutoTrack_FuncEntry, (FuncEntry))

public:
    explicit AutoTrack_FuncEntry(int id) : FuncEntry(id) {
        SetText("gunAtt", Growth(-Worth().faqiAttackReduce));
        SplitAttribute();
    }
    void UpdateSpecialValue(const FaqiItem& owner) override {
        WriteEffect(&FaqiCtrl::faqiFuTrack, true, owner);
    }
    GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const override {
        auto growth = FuncEntry::GetGrowAtt(weapon, part);
        // Whatever the base gives for melee is emptied, and the rest is handed on as it came.
        growth.meleeAtt = FloatField();
        return growth;
    }
    Args Figures() const override { return {Percent(Worth().faqiAttackReduce)}; }
};

class DeadResistant_FuncEntry : public FuncEntry {  // dies in the player's place until a lantern mends it
    LAMPLIT_OBJECT(DeadResistant_FuncEntry, (FuncEntry))

public:
    // 1 while whole, 0 once used. It is kept here because the field in FaqiCtrl is emptied when
    // the artifact comes off, and UpdateSpecialValue fills it from here again.
    int resistantCount = 1;

    explicit DeadResistant_FuncEntry(int id) : FuncEntry(id) {
        EventCenter::Register(Events::OnInteracterDenglong, {this, &DeadResistant_FuncEntry::Mend});
        EventCenter::Register(Events::YinYangYuEffect, {this, &DeadResistant_FuncEntry::Break});
    }
    void UpdateSpecialValue(const FaqiItem& owner) override {
        WriteEffect(&FaqiCtrl::faqiDeathCount, resistantCount, owner);
    }

private:
    // Taken off and worn again, it is still broken.
    void Break() { resistantCount = 0; }
    // The count comes first, since the refresh is to carry it to FaqiCtrl, and the player's
    // attributes last, so that they are reckoned from the new state. Either may be absent.
    void Mend() {
        resistantCount = 1;
        if (auto artifacts = FaqiCtrl::Get()) artifacts->RefreshAllFaqiFuncEntry();
        if (Player::player) Player::player->RefeshAttribute();
    }
};

class Dodge_FuncEntry : public FuncEntry {  // a dodge in the last moment makes stronger for a while
    LAMPLIT_OBJECT(Dodge_FuncEntry, (FuncEntry))

public:
    Pin<Clock> countDown;
    bool isActive = false;

    explicit Dodge_FuncEntry(int id) : FuncEntry(id) {
        SetText("gunAtt", Growth(Worth().faqiPerfectDodgeAddAtk));
        SetText("meleeAtt", Growth(Worth().faqiPerfectDodgeAddAtk));
        SplitAttribute();
        EventCenter::Register(Events::PerfectDodge, {this, &Dodge_FuncEntry::Begin});
        EventCenter::Register(Events::OnPlayerDeath, {this, &Dodge_FuncEntry::End});
    }
    void UpdateSpecialValue(const FaqiItem& owner) override {
        // PlayerDodge reads this flag when it sets out its decoy: without it the time for a
        // perfect dodge is zero.
        WriteEffect(&FaqiCtrl::faqiPerfectDodge, true, owner);
    }
    GameAttribute GetGrowAtt(const Weapon&, const Ref<IMonsterPart>&) const override {
        return isActive ? growUpAttribute : GameAttribute();
    }
    Args Figures() const override {
        return {Percent(Worth().faqiPerfectDodgeAddAtk), Worth().faqiPerfectDodgeTime};
    }

private:
    // The clock is made at the first perfect dodge and kept, as autoKill is off. Another one while
    // it runs starts the time again but adds no more strength: with 6 seconds, dodges at 0 and 4
    // last until 10.
    void Begin() {
        if (!countDown) {
            countDown = New<Clock>(Worth().faqiPerfectDodgeTime);
            countDown->autoKill = false;
            countDown->onComplete.Add({this, &Dodge_FuncEntry::End});
        }
        countDown->Restart();
        isActive = true;
    }
    void End() {
        if (countDown) countDown->Stop();
        isActive = false;
    }
};

class Execution_FuncEntry : public FuncEntry {  // a second affliction breaks the guard
    LAMPLIT_OBJECT(Execution_FuncEntry, (FuncEntry))

public:
    using FuncEntry::FuncEntry;
    void UpdateSpecialValue(const FaqiItem& owner) override {
        WriteEffect(&FaqiCtrl::faqiDebuffKill, true, owner);
    }
};

class HPOne_FuncEntry : public FuncEntry {  // next to no health, and a hand like thunder
    LAMPLIT_OBJECT(HPOne_FuncEntry, (FuncEntry))

public:
    explicit HPOne_FuncEntry(int id) : FuncEntry(id) {
        SetText("gunAtt", Growth(Worth().faqiHp1ButAtkAdd));
        SetText("meleeAtt", Growth(Worth().faqiHp1ButAtkAdd));
        SplitAttribute();
    }
    void UpdateSpecialValue(const FaqiItem& owner) override {
        WriteEffect(&FaqiCtrl::faqiMaxHp, onlyHealth(), owner);
    }
    // Above zero it also makes FaqiItem::sparesHealth false, worn or not. By the asset's defaults
    // the text gets 1 and 100: health is a plain number, attack a part.
    int onlyHealth() const override { return Worth().faqiMaxHp; }
    GameAttribute GetGrowAtt(const Weapon&, const Ref<IMonsterPart>&) const override {
        return growUpAttribute;
    }
    Args Figures() const override { return {Worth().faqiMaxHp, Percent(Worth().faqiHp1ButAtkAdd)}; }
};

class HealCount_FuncEntry : public FuncEntry {  // more pills, each heals less
    LAMPLIT_OBJECT(HealCount_FuncEntry, (FuncEntry))

public:
    using FuncEntry::FuncEntry;
    void UpdateSpecialValue(const FaqiItem& owner) override {
        WriteEffect(&FaqiCtrl::faqiHealCount, Worth().faqiHealCount, owner);
        WriteEffect(&FaqiCtrl::faqiHealRate, Worth().faqiHealRate, owner);
    }
    Args Figures() const override { return {Worth().faqiHealCount, Percent(Worth().faqiHealRate)}; }
};

class MPRecover_FuncEntry : public FuncEntry {  // less energy that comes back sooner
    LAMPLIT_OBJECT(MPRecover_FuncEntry, (FuncEntry))

public:
    using FuncEntry::FuncEntry;
    void UpdateSpecialValue(const FaqiItem& owner) override {
        WriteEffect(&FaqiCtrl::faqiMaxMp, lessEnergy(), owner);
        WriteEffect(&FaqiCtrl::faqiRecoverMP, Worth().faqiRecoverMP, owner);
    }
    int lessEnergy() const override { return Worth().faqiMaxMp; }
    Args Figures() const override { return {Percent(Worth().faqiRecoverMP), Worth().faqiMaxMp}; }
};

class MoreSoul_FuncEntry : public FuncEntry {  // more souls, deeper wounds
    LAMPLIT_OBJECT(MoreSoul_FuncEntry, (FuncEntry))

public:
    explicit MoreSoul_FuncEntry(int id) : FuncEntry(id) {
        // Nothing goes to FaqiCtrl here: the attributes made of these two texts are the whole
        // effect.
        SetText("SoulDropRate", Culture::Text(Worth().faqiDropSoul));
        SetText("PlayerHurtK", Culture::Text(Worth().faqiPlayerHurt));
        SplitAttribute();
    }
    Args Figures() const override { return {Percent(Worth().faqiDropSoul), Percent(Worth().faqiPlayerHurt)}; }
};

class NoAd_FuncEntry : public FuncEntry {  // some advertisements needn't be watched
    LAMPLIT_OBJECT(NoAd_FuncEntry, (FuncEntry))

public:
    using FuncEntry::FuncEntry;
    void UpdateSpecialValue(const FaqiItem& owner) override {
        WriteEffect(&FaqiCtrl::faqiNoAdRate, Worth().faqiNoAdRate, owner);
    }
    Args Figures() const override { return {Percent(Worth().faqiNoAdRate)}; }
};

class PoisonImmune_FuncEntry : public FuncEntry {  // fog does nothing
    LAMPLIT_OBJECT(PoisonImmune_FuncEntry, (FuncEntry))

public:
    using FuncEntry::FuncEntry;
    void UpdateSpecialValue(const FaqiItem& owner) override {
        WriteEffect(&FaqiCtrl::faqiImmune, true, owner);
    }
};

class SlowHeal_FuncEntry : public FuncEntry {  // more health while a pill works
    LAMPLIT_OBJECT(SlowHeal_FuncEntry, (FuncEntry))

public:
    // Only Look changes it; UpdateSpecialValue goes by this and doesn't ask for the pills itself.
    bool isAlchemyStay = false;

    explicit SlowHeal_FuncEntry(int id) : FuncEntry(id) {
        EventCenter::Register(Events::OnChangeAlchemyDrug, {this, &SlowHeal_FuncEntry::Look});
    }
    void UpdateSpecialValue(const FaqiItem& owner) override {
        // Worn without a pill at work, it still gives zero. The 0 becomes a float beside the other
        // branch, as WriteEffect needs.
        WriteEffect(&FaqiCtrl::faqiAddMaxHpFunc, isAlchemyStay ? Worth().faqiAddMaxHpFunc : 0, owner);
    }
    Args Figures() const override { return {Percent(Worth().faqiAddMaxHpFunc)}; }

private:
    void Look() {
        auto pills = BattleController::GetCtrl<IAlchemyDrugs>();
        isAlchemyStay = pills && pills->isHaveAlchemyActive();
        if (auto artifacts = FaqiCtrl::Get()) artifacts->RefreshAllFaqiFuncEntry();
        if (Player::player) Player::player->RefeshAttribute();  // which may have heard of the pill before
    }
};

// Compares the name with the className of each kind in the list and builds only the one that fits.
// A new kind takes effect once it stands in Functions and a row's classType spells its className.
template <class... Kinds>
struct Factory {
    static Pin<FuncEntry> Make(const std::string& name, int id) {
        Pin<FuncEntry> made;
        ((name == Kinds::className ? void(made = New<Kinds>(id)) : void()), ...);
        return made ? made : New<FuncEntry>(id);
    }
};
using Functions = Factory<AutoTrack_FuncEntry, DeadResistant_FuncEntry, Dodge_FuncEntry, Execution_FuncEntry,
                          HPOne_FuncEntry, HealCount_FuncEntry, MPRecover_FuncEntry, MoreSoul_FuncEntry,
                          NoAd_FuncEntry, PoisonImmune_FuncEntry, SlowHeal_FuncEntry>;

}  // namespace

Pin<FuncEntry> FuncEntry::FuncEntryFactory(int id) {
    auto row = DataMgr::Instance().GetSqlService<Project::Data::EntryData>().WhereID(id);
    return Functions::Make(row ? row->classType : "", id);
}

// One method for all kinds: Figures is virtual and gives the numbers for the translated text, such
// as 2 and 30 for HealCount_FuncEntry by the asset's defaults.
std::string FuncEntry::GetDescribe() const {
    return ExtendUtil::Format(Language::GetContent(dbData.des), Figures());
}
