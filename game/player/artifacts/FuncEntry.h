#pragma once

#include "engine/asset/Asset.h"
#include "framework/core/values/Value.h"
#include "game/player/artifacts/Entry.h"

class FaqiItem;

// How much the special things that artifacts do are worth: Faqi/FaqiFuncEntrySetting.asset. Parts of one,
// unless it says otherwise.
class FaqiFuncValueSO : public Asset {
    LAMPLIT_OBJECT(FaqiFuncValueSO, (Asset), faqiAddMaxHpFunc, faqiRecoverMP, faqiDeathCount, faqiMaxHp,
                   faqiMaxMp, faqiHealCount, faqiHealRate, faqiAttackReduce, faqiHp1ButAtkAdd, faqiDropSoul,
                   faqiPlayerHurt, faqiPerfectDodgeTime, faqiPerfectDodgeAddAtk, faqiNoAdRate, faqiNoAdRateCD)

public:
    float faqiAddMaxHpFunc = 0.3f, faqiRecoverMP = 1;
    int faqiDeathCount = 1, faqiMaxHp = 1, faqiMaxMp = 40, faqiHealCount = 2;
    float faqiHealRate = 0.3f;
    float faqiAttackReduce = 0.2f, faqiHp1ButAtkAdd = 1;
    float faqiDropSoul = 0.5f, faqiPlayerHurt = 0.25f;
    float faqiPerfectDodgeTime = 6;  // seconds
    float faqiPerfectDodgeAddAtk = 0.5f;
    float faqiNoAdRate = 0.3f, faqiNoAdRateCD = 300;  // chance; seconds until the next one
};

// The special thing about an artifact. Most write an effect into FaqiCtrl while theirs is worn.
class FuncEntry : public Entry {
    LAMPLIT_OBJECT(FuncEntry, (Entry))

public:
    // Of the class that the row names; a plain one, that does nothing, for an unknown name.
    static Pin<FuncEntry> FuncEntryFactory(int id);

    explicit FuncEntry(int id) : Entry(id, true) {}
    virtual void UpdateSpecialValue(const FaqiItem& owner) {}
    virtual int onlyHealth() const { return 0; }  // whoever wears it has just this
    virtual int lessEnergy() const { return 0; }
    std::string GetDescribe() const override;

protected:
    virtual Args Figures() const { return {}; }  // that its text shows
};
