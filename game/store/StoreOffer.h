#pragma once

#include "game/progression/RewardBag.h"

// An offer that is watched for again and again: when it is there, as this device remembers it.
class StoreOffer : public Object {
public:
    static Pin<StoreOffer> Create(const Project::Data::AdsData& row);  // by its adsArg3; none for other kinds

    explicit StoreOffer(Project::Data::AdsData row);
    const Project::Data::AdsData row;
    const Pin<RewardBag> reward;

    virtual bool isGet() = 0;              // taken, and not there again yet
    virtual std::string remainTime() = 0;  // until it is
    virtual void OnGet() = 0;              // it was granted

protected:
    std::string Key(const char* kind) const { return kind + std::to_string(row.ID); }
};

class DailySupply : public StoreOffer {  // once a day
public:
    const char* ClassName() const override { return "DailySupply"; }
    using StoreOffer::StoreOffer;
    bool isGet() override;
    std::string remainTime() override;
    void OnGet() override;
};

class StoreTimeReward : public StoreOffer {  // again after deadTune seconds
public:
    const char* ClassName() const override { return "StoreTimeReward"; }
    using StoreOffer::StoreOffer;
    bool isGet() override;
    std::string remainTime() override;
    void OnGet() override;
};

// Gives more each time, by the steps in rewardCount, and begins anew after the last one and each day.
class AddCountBag : public StoreOffer {
public:
    const char* ClassName() const override { return "AddCountBag"; }
    explicit AddCountBag(Project::Data::AdsData row);
    bool isGet() override { return false; }
    std::string remainTime() override { return ""; }
    void OnGet() override;

private:
    int beishu() const;  // the multiplier less one
    int Beishu(size_t step) const;
    std::vector<int> steps;
};
