#pragma once

#include "game/progression/RewardBag.h"

// Something in the store, and when it can be had, as this device remembers it. This one always can.
class StoreOffer : public Object {
public:
    const char* ClassName() const override { return "StoreOffer"; }

    static std::vector<Pin<StoreOffer>> At(const std::string& store, int page);  // as Offer::At
    static Pin<StoreOffer> Create(Project::Data::AdsData row);  // of the kind that its adsArg3 says
    static bool IsGiftWaiting();                                // on the first page of the store

    explicit StoreOffer(Project::Data::AdsData row);
    explicit StoreOffer(const Pin<RewardBag>& product) : reward(product) {}
    const Project::Data::AdsData row;  // of what is watched for
    const Pin<RewardBag> reward;

    virtual bool isGift() const { return false; }    // a dot tells when it is there again
    virtual bool isGet() { return false; }           // taken, and not there again yet
    virtual std::string remainTime() { return ""; }  // until it is
    virtual void OnGet() {}                          // it was granted
    std::string badge() const;                       // what is said for it
    bool isRaised() const;                           // it gives more, since the blood moon

protected:
    std::string Key(const char* kind) const { return kind + std::to_string(row.ID); }
};

class DailySupply : public StoreOffer {  // once a day
public:
    const char* ClassName() const override { return "DailySupply"; }
    using StoreOffer::StoreOffer;
    bool isGift() const override { return true; }
    bool isGet() override;
    std::string remainTime() override;
    void OnGet() override;
};

class StoreTimeReward : public StoreOffer {  // again after deadTune seconds
public:
    const char* ClassName() const override { return "StoreTimeReward"; }
    using StoreOffer::StoreOffer;
    bool isGift() const override { return true; }
    bool isGet() override;
    std::string remainTime() override;
    void OnGet() override;
};

// Gives more each time, by the steps in rewardCount, and begins anew after the last one and each day.
class AddCountBag : public StoreOffer {
public:
    const char* ClassName() const override { return "AddCountBag"; }
    explicit AddCountBag(Project::Data::AdsData row);
    void OnGet() override;

private:
    int beishu() const;  // the multiplier less one
    int Beishu(size_t step) const;
    std::vector<int> steps;
};
