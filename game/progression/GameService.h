#pragma once

#include "framework/core/objects/IRewardObject.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "game/flow/BattleTypes.h"
#include "game/progression/Iap.h"

// Something that is done for the player when it is granted, instead of put into the bag. The row of
// ServiceData names the class.
class GameService : public Object, public IRewardObject {
    LAMPLIT_OBJECT(GameService, ())

public:
    static inline ServiceType globalService = ServiceType::None;  // for the whole run
    static inline std::vector<Pin<GameService>> serviceList;
    static void Init(Pin<AsyncLoadProcess> process);  // start-up step: those that are there from the start
    static Pin<GameService> GetService(int id);       // a new one at each call; none for an unknown class
    static Pin<GameService> GetService(const Project::Data::ServiceData& row);
    static bool ContainService(ServiceType type);  // the run's, or the level's
    static void AddGlobalService(ServiceType type) { globalService = globalService | type; }

    explicit GameService(Project::Data::ServiceData row) : dbData(std::move(row)) {}
    const Project::Data::ServiceData dbData;

    int stationCode() const override { return 0; }
    float GetReward(float count, RewardFlag) override { return count; }
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override;
    std::string GetText(const std::string& type) override;
};

class NoAdsService : public GameService {
    LAMPLIT_OBJECT(NoAdsService, (GameService))

public:
    explicit NoAdsService(Project::Data::ServiceData row);
    float GetReward(float count, RewardFlag flag) override;

    // Asked once for each advertisement: an artifact's chance is used up by it.
    static bool CanIgnoreAds(const Ref<Iap>& item);
};

class AddMaxLife : public GameService {
    LAMPLIT_OBJECT(AddMaxLife, (GameService))

public:
    using GameService::GameService;
    float GetReward(float count, RewardFlag flag) override;
};

class AddMaxStrength : public GameService {
    LAMPLIT_OBJECT(AddMaxStrength, (GameService))

public:
    using GameService::GameService;
    float GetReward(float count, RewardFlag flag) override;
};

class RecoverLife : public GameService {
    LAMPLIT_OBJECT(RecoverLife, (GameService))

public:
    using GameService::GameService;
    int stationCode() const override;  // only in a level
    float GetReward(float count, RewardFlag flag) override;
};

// The pills that the furnace has just made, once more.
class MultipleReward : public GameService {
    LAMPLIT_OBJECT(MultipleReward, (GameService))

public:
    using GameService::GameService;
    int stationCode() const override;  // only in a level
    float GetReward(float count, RewardFlag flag) override;
};

// What services and advertisements ask of a level's systems that stand in rooms above.
class INoAdsJudge {  // the artifacts
public:
    virtual ~INoAdsJudge() = default;
    virtual bool CanNoAdJudge(const Ref<Iap>& item) = 0;  // this advertisement needn't be watched
};
class IFurnace {  // the alchemy
public:
    virtual ~IFurnace() = default;
    virtual void OwnGroup(int groups) = 0;  // of the pill that is being made
};
