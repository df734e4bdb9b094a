#pragma once

#include "framework/core/events/RedPoint.h"
#include "game/flow/BattleSystem.h"
#include "game/progression/RewardBag.h"

// An offer that a level makes when the player seems to need it, and that ends soon after it was looked at.
class CommonLimitRewardBag : public RewardBag {
    LAMPLIT_OBJECT(CommonLimitRewardBag, (RewardBag))

public:
    using RewardBag::GetReward;
    using RewardBag::RewardBag;

    bool isActive() const { return !hasShow && isTrigger && remainTime() > 0; }
    float remainTime() const { return std::max(float(dbData().deadTune) - exitTime, 0.0f); }
    void TryTrigger() {
        if (!isTrigger && IsWanted()) Trigger();
    }
    void Trigger() { isTrigger = true, exitTime = 0; }
    void OnUpdate();  // its time runs, in pauses as well
    void GetReward(Iap::Answer callback, IapRewardFlag flag = IapRewardFlag::None) override;

protected:
    virtual bool IsWanted() = 0;

private:
    float exitTime = 0;
    bool hasShow = false, isTrigger = false;  // taken or over; wanted once
};

class BulletRewardBag : public CommonLimitRewardBag {  // nothing left to shoot with
public:
    using CommonLimitRewardBag::CommonLimitRewardBag;
    bool IsWanted() override;
};
class LifeRewardBag : public CommonLimitRewardBag {  // no pills
public:
    using CommonLimitRewardBag::CommonLimitRewardBag;
    bool IsWanted() override;
};
class EnergyRewardBag : public CommonLimitRewardBag {
public:
    using CommonLimitRewardBag::CommonLimitRewardBag;
    static constexpr float minEnergy = 30;
    bool IsWanted() override;
};

// Who stays long on a screen may lack what it asks for. Once a day.
class ScreenRewardBag : public CommonLimitRewardBag {
public:
    ScreenRewardBag(const Ref<Iap>& iap, std::string screen)
        : CommonLimitRewardBag(iap), screen(std::move(screen)) {}
    static constexpr float stopTime = 15;
    bool IsWanted() override;

private:
    const std::string screen;
};
class GiftRewardBag : public ScreenRewardBag {  // talents
public:
    explicit GiftRewardBag(const Ref<Iap>& iap) : ScreenRewardBag(iap, "GiftUI") {}
};
class WeaponUpdateRewardBag : public ScreenRewardBag {  // the forge, when nothing was forged there
public:
    explicit WeaponUpdateRewardBag(const Ref<Iap>& iap);
    bool IsWanted() override;

private:
    void OnWeaponUpgrade(int, int) { isUpdate = true; }
    bool isUpdate = false;
};

// Shows one offer at a time. No level makes any yet: its list stays empty.
class LimitRewardCtrl : public BattleSystem, public IRedPoint {
    LAMPLIT_OBJECT(LimitRewardCtrl, (BattleSystem), loadLimit)

public:
    Pin<RunTimeAction> loadLimit;
    std::vector<Pin<CommonLimitRewardBag>> limitReward;  // the first that is wanted comes first
    bool enterUI = false;                                // the player has looked at the offer

    const Pin<CommonLimitRewardBag>& reward() const { return current; }  // absent mostly
    void reward(Pin<CommonLimitRewardBag> value);
    bool redPointIsOn() const override { return current != nullptr; }

    void StartBattle(EnterNodeType) override { loadLimit = Step(&LimitRewardCtrl::LoadLimit); }
    void OnUpdate() override;

private:
    void LoadLimit();
    Pin<CommonLimitRewardBag> current;
};
