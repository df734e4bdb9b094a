#pragma once

#include "framework/core/time/Clock.h"
#include "game/flow/BattleSystem.h"
#include "game/player/IAttributeSource.h"
#include "game/player/artifacts/FaqiItem.h"
#include "game/progression/GameService.h"

// The player's artifacts: all that there are, found or not, and what those that are worn do.
class FaqiCtrl : public BattleSystem, public IAttributeSource, public INoAdsJudge {
    LAMPLIT_OBJECT(FaqiCtrl, (BattleSystem), loadFaqi)

public:
    static constexpr int extraPlace = 2;         // there with a talent only
    static Ref<FaqiCtrl> Get();                  // absent where none are worn
    static inline Pin<FaqiFuncValueSO> setting;  // what their special things are worth; there before them

    Pin<RunTimeAction> loadFaqi;
    std::vector<Pin<FaqiItem>> faqiList;  // in the order of the table

    // Effects, which the player's body asks for. Functions write them.
    float faqiAddMaxHp = 0;         // of the most health: all that adds to it
    float faqiAddMaxHpFunc = 0;     // and what a function does
    int faqiMaxHp = 0;              // the most health is just this, unless it is 0
    int faqiMaxMp = 0;              // less energy at most
    float faqiRecoverMP = 0;        // energy comes back faster by this part
    int faqiDeathCount = 0;         // deaths that don't count
    int faqiHealCount = 0;          // more pills
    float faqiHealRate = 0;         // by which they heal less
    bool faqiPerfectDodge = false;  // a dodge in the last moment counts
    bool faqiFuTrack = false;       // talismans find their way
    bool faqiDebuffKill = false;    // a second affliction breaks the guard
    bool faqiImmune = false;        // fog does nothing
    float faqiNoAdRate = 0;         // chance that an advertisement needn't be watched

    void GetNewFaqi(const Ref<FaqiEntity>& entity);  // found in the level
    void OnGranted(const FaqiEntity& entity);  // by whatever way: it can be worn, with entries of chance
    Ref<FaqiItem> IsFaqiEquiped(int equipIndex) const;  // in this place
    std::vector<Ref<FaqiItem>> GetAllFaqiIsGetted() const;
    std::vector<Ref<IRedPoint>> Dots() const;       // one lights while an artifact is new
    void ChangeFaqiEntry(const FaqiItem& refined);  // takes over what the refinery tried
    void RefreshAllFaqiFuncEntry();

    AttributeHelper::Split GetAttribute() const override;
    GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const override;
    bool CanNoAdJudge(const Ref<Iap>& item) override;

    void StartBattle(EnterNodeType enterType) override;
    void ExitBattle(OutGameStation station) override;
    void Save() override;

private:
    void LoadFaqi();
    void BuildList();

    Pin<Clock> noAdRateCD;
};

// What a function asks of the pills, whose room stands below.
class IAlchemyDrugs {
public:
    virtual ~IAlchemyDrugs() = default;
    virtual bool isHaveAlchemyActive() const = 0;
};
