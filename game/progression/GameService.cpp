/*
 * Carries out rewards that act on the player at once instead of going into the bag. A ServiceData
 * row names its class in a text field, and GetService looks that name up in a table of
 * constructors. At start-up Init builds the rows marked as global and keeps them in serviceList.
 * Services that lift advertisements share the globalService flags, which are emptied at the end of
 * a run, so a lasting purchase is saved as a ServiceSaveData row and read again when the service
 * is constructed.
 */
#include "game/progression/GameService.h"

#include <map>

#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/flow/BattleController.h"
#include "game/progression/AboveProgression.h"

using Project::Data::PlayerSaveDataAdd;
using Project::Data::ServiceData;
using Project::Data::ServiceSaveData;

template <class... All>
static std::map<std::string, Pin<GameService> (*)(const ServiceData&)> ServiceClasses() {
    // One entry comes out for each class in the pack, keyed by its className, so the text in the
    // row's field has to match that name exactly.
    return {{All::className, [](const ServiceData& row) { return Pin<GameService>(New<All>(row)); }}...};
}

Pin<GameService> GameService::GetService(const ServiceData& row) {
    // Built once, at the first call. A new kind of service must be added to this list, or its rows
    // give an empty Pin.
    static const auto classes =
        ServiceClasses<GameService, NoAdsService, AddMaxLife, AddMaxStrength, RecoverLife, MultipleReward>();
    // A row without a class name gets the plain GameService, whose GetReward does nothing but
    // return the count.
    auto found = classes.find(row.field.empty() ? className : row.field);
    return found == classes.end() ? Pin<GameService>() : found->second(row);
}

Pin<GameService> GameService::GetService(int id) {
    auto row = DataMgr::Instance().GetSqlService<ServiceData>().WhereID(id);
    return row ? GetService(*row) : Pin<GameService>();
}

void GameService::Init(Pin<AsyncLoadProcess>) {
    // Both are static and outlive the run. Without this the next Init would append to the old
    // list, and the flags of one run would still hold in the next.
    EndOfRun::Add([] {
        serviceList.clear();
        globalService = ServiceType::None;
    });
    // Constructing is more than filling the list: NoAdsService sets its flag in the constructor if
    // a purchase is still running.
    for (auto& row : DataMgr::Instance().GetSqlService<ServiceData>().tableList())
        if (row.global == 1)
            if (auto service = GetService(row)) serviceList.push_back(service);
}

// There may be no level, so the pointer is tested before the level is asked.
bool GameService::ContainService(ServiceType type) {
    auto& level = BattleController::ctrlProcedure();
    return Has(globalService, type) || (level && level->ContainService(type));
}

void GameService::GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) {
    SpriteLoader::LoadIcon(dbData.icon + LitEnding(type), std::move(callback));
}

std::string GameService::GetText(const std::string& type) {
    if (type == "Title") return Language::GetContent(dbData.title);
    if (type == "Des") return Language::GetContent(dbData.des);
    if (type == "GetDes") return Language::GetContent(dbData.getdes);
    return "";
}

static std::optional<ServiceSaveData> Bought(int id) {
    return DataMgr::Instance().GetSqlService<ServiceSaveData>().Where(
        [=](auto& one) { return one.targetId == id; });
}

NoAdsService::NoAdsService(ServiceData row) : GameService(std::move(row)) {
    auto bought = Bought(dbData.ID);
    if (!bought) return;
    // An expired row is deleted, not just ignored, because GetReward inserts a new one only when
    // none is found.
    if (DateTime::Parse(bought->deadLine).value_or(DateTime()) > TimeHelper::now())
        AddGlobalService(ServiceType::NoAds);
    else
        DataMgr::Instance().GetSqlService<ServiceSaveData>().Delete(Column("targetId") == dbData.ID);
}

// The flag works at once for this run, and the row brings it back in later ones. A second grant
// finds the row and adds no other. The answer is 1, whatever the count.
float NoAdsService::GetReward(float, RewardFlag) {
    AddGlobalService(ServiceType::NoAds);
    const DateTime forGood(9999, 12, 31);
    if (!Bought(dbData.ID))
        DataMgr::Instance().GetSqlService<ServiceSaveData>().Insert({0, dbData.ID, forGood.ToString()});
    return 1;
}

bool NoAdsService::CanIgnoreAds(const Ref<Iap>& item) {
    // A payment is turned away before the artifacts are asked, so it can't use up their chance.
    if (!item.As<AdsIap>()) return false;
    auto artifacts = BattleController::GetCtrl<INoAdsJudge>();
    return (artifacts && artifacts->CanNoAdJudge(item)) || ContainService(ServiceType::NoAds);
}

// Between levels it is written where the next player reads it.
static void AddBought(const std::function<bool(int)>& toPlayer, std::string PlayerSaveDataAdd::*column,
                      int more) {
    // When toPlayer reports true the player has taken the increase and nothing is saved here.
    // Otherwise it is added to the number kept as text in row 1: "10" and 5 more become "15".
    if (toPlayer(more)) return;
    auto& saves = DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>();
    auto row = saves.WhereID(1);
    if (!row) return Log::Error("there is no row to keep what was bought for good");
    (*row).*column = std::to_string(ExtendUtil::ToInt((*row).*column) + more);
    saves.Update(*row);
}

float AddMaxLife::GetReward(float count, RewardFlag) {
    // The cast drops the fraction, so 2.9 adds 2, while the caller still gets 2.9 back.
    AddBought(AboveProgression::addMaxHp, &PlayerSaveDataAdd::arg1, int(count));
    return count;
}

float AddMaxStrength::GetReward(float count, RewardFlag) {
    AddBought(AboveProgression::addMaxStrength, &PlayerSaveDataAdd::arg2, int(count));
    return count;
}

// 0 is what the base class answers as well; -1 says that it can't be used now, between levels.
int RecoverLife::stationCode() const {
    return BattleController::ctrlProcedure() ? 0 : -1;
}
float RecoverLife::GetReward(float count, RewardFlag) {
    // Asked again at the grant, since the level may have ended after the offer was shown. The
    // count is returned even if nobody was healed.
    if (stationCode() == 0) AboveProgression::useMorphine(count);
    return count;
}

int MultipleReward::stationCode() const {
    return BattleController::GetCtrl<IFurnace>() ? 0 : -1;
}
float MultipleReward::GetReward(float count, RewardFlag) {
    // One group for each grant, whatever the count is.
    if (auto furnace = BattleController::GetCtrl<IFurnace>()) furnace->OwnGroup(1);
    return count;
}
