/*
 * Finds rewards and bags by id, opens the store, and handles purchases through the payment SDK.
 * The table an id belongs to decides where its reward or bag is looked up. Init goes through the
 * products and asks for their prices; replies are matched to products by sku. QueryPurchases goes
 * through the open orders: Restore gives what is owed, KeepAsGiven records the order, and
 * CloseWhenSaved closes it once that record is saved.
 */
#include "game/progression/Commercialize.h"

#include "engine/loop/Stage.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/data/Channel.h"
#include "framework/data/SDKManager.h"
#include "framework/data/SaveFileStore.h"
#include "framework/ui/UIController.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/flow/Mission.h"
#include "game/progression/GameService.h"
#include "game/progression/Offer.h"
#include "game/progression/PropEntity.h"

using Project::Data::AdsData;
using Project::Data::IapData;
using Project::Data::IapSaveData;

// Keyed by what DataMgr::GetDbType gives for the id; an id of another table yields an empty
// reward.
std::map<int, std::function<Pin<IRewardObject>(int)>> Commercialize::tables{
    {17, [](int id) { return Pin<IRewardObject>(Mission::Find(id)); }},
    {20, [](int id) { return Pin<IRewardObject>(PropEntity::GetEntity(id)); }},
    {21, [](int id) { return Pin<IRewardObject>(GameService::GetService(id)); }},
};

Pin<IRewardObject> Commercialize::GetReward(int id) {
    auto table = tables.find(DataMgr::GetDbType(id));
    return table == tables.end() ? Pin<IRewardObject>() : table->second(id);
}

template <class Row>
static Pin<RewardBag> BagOf(int id) {
    auto row = DataMgr::Instance().GetSqlService<Row>().WhereID(id);
    return row ? Commercialize::GetRewardBag(*row) : Pin<RewardBag>();
}
Pin<RewardBag> Commercialize::GetRewardBag(int id) {
    int table = DataMgr::GetDbType(id);
    return table == 30 ? BagOf<AdsData>(id) : table == 16 ? BagOf<IapData>(id) : Pin<RewardBag>();
}

const char* Commercialize::Store() {
    return Channel::isChina() ? "StoreUIChinese" : "StoreUI";
}
void Commercialize::OpenStore() {
    UIController::Open(Store(), UITweenType::None);
}

static bool Gives(const RewardBag& bag, int item) {
    // A bag that holds the item along with others doesn't count.
    if (bag.content.size() != 1) return false;
    auto only = bag.content[0]->reward.As<PropEntity>();
    return only && only->dbData.ID == item;
}
void Commercialize::OpenStoreFor(int item) {
    // Offer pages count from 1 and the store's argument from 0: an offer on page 2 opens the store
    // with 1. Without a fitting offer the store opens plainly.
    for (int page = 1, pages = Offer::Pages(Store()); page <= pages; page++)
        for (auto& bag : Offer::At(Store(), page))
            if (Gives(*bag, item)) return void(UIController::Open(Store(), UITweenType::None, {page - 1}));
    OpenStore();
}

bool Commercialize::HaveAds(AdsType type) {
    auto& ads = SDK::SDKManager::GetInstance().MyAdSDK;
    if (!ads) return false;
    return type == AdsType::Interstitial ? ads->InterstitialAdIsReady()
                                         : type == AdsType::Reward && ads->RewardVideoAdIsReady();
}

// The shop's answer goes to the product.
static bool StartPayment(const std::string& sku) {
    // The reply may come much later, so sku is captured by value and the product is looked up
    // then.
    SDK::SDKManager::GetInstance().MyIAPSDK->Purchase(sku, SDK::E_SkuType::inapp,
                                                      [sku](const std::string& reply) {
                                                          if (auto item = Iap::GetIapBySku(sku))
                                                              item->OnCallBack(reply);
                                                      });
    // Means that the purchase was asked for, not that it succeeded.
    return true;
}

void Commercialize::Init(Pin<AsyncLoadProcess>) {
    if (Stage::options().developer) Currency::startPayment = StartPayment;
    for (auto& row : DataMgr::Instance().GetSqlService<IapData>().tableList()) Iap::GetIap(row);
    auto& shop = SDK::SDKManager::GetInstance().MyIAPSDK;
    if (Channel::isChina() || !shop) return;
    auto keepPrice = [](const std::string& reply) {  // "price|sku"
        auto fields = ExtendUtil::Split(reply, '|');
        if (fields.size() < 2) return;
        if (auto item = Iap::GetIapBySku(fields[1])) item->_price = fields[0];
    };
    for (auto kind : {SDK::E_SkuType::inapp, SDK::E_SkuType::subs})
        shop->QueryGoodsDetailsAsync(kind, keepPrice);
}

static void KeepAsGiven(const std::string& order, const Ref<Currency>& item) {
    auto& orders = DataMgr::Instance().GetSqlService<IapSaveData>();
    // Takes over a row of this sku that is still at station 0, or adds one, so that the given
    // order has a row at station 1 for Restore to find.
    auto row = orders.Where([&](auto& one) { return one.station == 0 && one.sku == item->sku(); });
    if (!row) {
        IapSaveData lost;
        lost.iapId = item->dbData().ID, lost.sku = item->sku();
        row = orders.Insert(lost);
    }
    row->station = 1, row->plantOrder = order;
    orders.Update(*row);
}

static Method CloseWhenSaved(std::string sku) {
    // Closing earlier could lose the order: if the game ended before the save, neither the shop
    // nor the file would know of it. sku is a copy because the coroutine outlives its caller.
    co_await Async::WaitUntil(SaveFileStore::isSaved);
    if (!SaveFileStore::leavesFilesAlone) SDK::SDKManager::GetInstance().MyIAPSDK->ConsumeOrder(sku, nullptr);
}

// The shop tells of an order until it is closed. So that comes last, and what it was for is given once,
// whenever the game ends meanwhile.
static void Restore(const std::string& order, const std::string& sku) {
    auto item = Iap::GetIapBySku(sku);
    if (!item) return;
    auto isGiven = [&] {
        return DataMgr::Instance().GetSqlService<IapSaveData>().Where(
            [&](auto& one) { return one.station == 1 && one.plantOrder == order; });
    };
    // An order given before, whose closing was cut short, skips this and is just closed.
    if (!isGiven())
        Offer{.id = item->dbData().ID, .deed = [=] { KeepAsGiven(order, item); }}.Bag()->GetReward(
            nullptr, IapRewardFlag::NoLoading | IapRewardFlag::Free | IapRewardFlag::NoUpdateDB);
    // Asked again since the deed may not have run yet; the order then stays open and is met at a
    // later query.
    if (isGiven()) CloseWhenSaved(sku);
}

void Commercialize::QueryPurchases() {
    auto& shop = SDK::SDKManager::GetInstance().MyIAPSDK;
    if (Channel::isChina() || !shop) return;
    shop->QueryPurchasesInAppAsync([](const std::string& reply) {  // "order|sku" for each open order
        auto fields = ExtendUtil::Split(reply, '|');
        if (fields.size() >= 2) Restore(fields[0], fields[1]);
    });
}
