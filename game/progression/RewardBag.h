#pragma once

#include "engine/object/Callback.h"
#include "game/progression/Iap.h"
#include "game/progression/RewardContent.h"

enum class IapRewardFlag {
    None = 0,
    NoAudio = 1,
    NoLoading = 2,  // touches are not kept away meanwhile
    NoAnalysis = 4,
    Free = 8,         // nothing is watched or paid
    NoUpdateDB = 16,  // no record of the payment or advertisement
    NoPause = 32,     // the level goes on
    NoRecord = 64,    // these three are handed to what is granted
    NoPiaoZi = 128,
    NoDouble = 256
};
LAMPLIT_FLAGS(IapRewardFlag)

// What the player gets for an advertisement or for money. Screens ask for it by Offer; one that can close
// meanwhile keeps only a Ref of itself in the callback. The bundle itself tells the player why there is
// nothing.
class RewardBag : public Object, public IRewardObject {
    LAMPLIT_OBJECT(RewardBag, ())

public:
    explicit RewardBag(const Ref<Iap>& iap) : RewardBag(iap, iap->dbData()) {}
    // With what this copy of its row says that it gives.
    RewardBag(const Ref<Iap>& iap, const Project::Data::IapSqlData& row);
    ~RewardBag() override;

    const Pin<Iap> iap;
    const Project::Data::IapSqlData& dbData() const { return iap->dbData(); }
    const std::vector<Pin<RewardContent>> content;
    float product = 1;  // multiplies every line

    bool isAds() const { return bool(Ref<Iap>(iap).As<AdsIap>()); }
    IapState iapState() const { return iap->iapState(); }
    int index() const { return dbData().level; }  // its place in the store
    int payCount() const;                         // grants on this device
    std::string payCountKey() const;

    // 0: can be offered; 1: bought out; else that of the first line that can't be granted.
    int stationCode() const override;
    // "Title", "Des", "rewardCount", "GetDes"; its own, or those of its only line.
    std::string GetText(const std::string& type) override;
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override;

    // Lets the player watch or pay, grants, and answers. There is no answer when the player asks for a second
    // advertisement within 15 seconds, which he is told, and when none ever ends; the game goes on after 30
    // seconds then.
    virtual void GetReward(Iap::Answer callback, IapRewardFlag flag = IapRewardFlag::None);
    // Only grants its lines.
    float GetReward(float count, RewardFlag flag) override;

    static inline Event<const Ref<RewardBag>&> OnGetRewardBag;  // one that was watched or paid for
    static int secondsToWait();        // until the next advertisement can be asked for
    static inline double nextAds = 0;  // when that is, by Time::unscaledSinceStart
    static void PayFailTips(const Ref<RewardBag>& bag);

private:
    // The game stands still meanwhile.
    void Pay(const Pin<IapResult>& result, const Iap::Answer& callback, IapRewardFlag flag, bool isFree);
    void Grant(const IapResult& result, IapRewardFlag flag);
};
