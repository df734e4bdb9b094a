#include "../screens/FrontTest.h"
#include "engine/platform/Network.h"
#include "engine/platform/Storage.h"
#include "framework/core/events/EventKeys.h"
#include "framework/data/Channel.h"
#include "framework/data/phone/Phone.h"
#include "framework/data/phone/PhoneObject.h"
#include "framework/kit/KitClasses.h"
#include "framework/ui/UICommpont.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/progression/BagManager.h"
#include "game/progression/Commercialize.h"
#include "game/progression/GameService.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/Offer.h"
#include "game/progression/ProgressionClasses.h"

using namespace Project::Data;
using SDK::Advertisement;

// Of AdsData and IapData: 50 souls; a pill; 10 pills; 3000 souls, 1500 chakras and 20 tickets, once; no
// advertisements for good.
enum : int { SoulAd = 30101, PillAd = 30104, Pills = 16006, Premium = 16008, NoAds = 16007 };

struct BundleTest : FrontTest {
    std::string answers;  // of all requests: "+" granted, "-" failed

    BundleTest() {
        AddKitClasses();
        AddProgressionClasses();
    }
    void SetUp() override {
        FrontTest::SetUp();
        Ready();
    }
    void TearDown() override {
        SDK::Phone::advertisement = Advertisement::Watched;
        Currency::startPayment = nullptr;
        RewardBag::OnGetRewardBag.Clear();
        FrontTest::TearDown();
    }
    static void Ready() {
        RewardBag::nextAds = 0;
        ASSERT_TRUE(Until([] { return Top() == "MainUI" && !UICommpont::isFreezed(); }));
        Frames(20);
    }
    Pin<RewardBag> Ask(int id, IapRewardFlag flag = IapRewardFlag::None) {
        auto bag = Commercialize::GetRewardBag(id);
        bag->GetReward([this](auto& result) { answers += result->isSuccess() ? "+" : "-"; }, flag);
        return bag;
    }
    static int Souls() { return MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count(); }
    static int AdsShown() {  // as the table counts them: from 0
        auto rows = DataMgr::Instance().GetSqlService<AdsSaveData>().tableList();
        return rows.empty() ? -1 : rows.front().Count;
    }
};

TEST_F(BundleTest, OnlyAnAdvertisementWatchedToItsEndIsRewardedAndTheGameGoesOnInEveryCase) {
    struct Case {
        Advertisement ends;
        float seconds;
        const char *answers, *popup;
        int souls, counted;
    };
    for (auto& [ends, seconds, told, popup, souls, counted] :
         {Case{Advertisement::Watched, 3, "+", "MainUI", 50, 1},
          Case{Advertisement::ClosedEarly, 3, "-", "AdsFail", 50, 1},
          Case{Advertisement::Failed, 3, "-", "AdsFail", 50, 1},
          Case{Advertisement::Silent, 31, "", "MainUI", 50, 1}}) {
        SDK::Phone::advertisement = ends;
        answers = "";
        auto bag = Ask(SoulAd);
        EXPECT_TRUE(UICommpont::isFreezed());
        Frames(int(seconds * 20));
        EXPECT_FALSE(UICommpont::isFreezed()) << EnumName(ends);
        EXPECT_EQ(answers, told) << EnumName(ends);
        EXPECT_EQ(Top(), popup);
        EXPECT_EQ(Souls(), souls);
        EXPECT_EQ(bag->payCount(), counted);
        EXPECT_EQ(bag->iap->totayGetCount(), counted);
        if (Top() == "AdsFail") UIController::Back();
        Frames(16 * 20);
    }
    EXPECT_EQ(AdsShown(), 3) << "the first one made the row";
}

TEST_F(BundleTest, ASecondAdvertisementBeginsAQuarterOfAMinuteAfterTheFirstIfHeWaits) {
    Ask(SoulAd);
    Frames(10 * 20);
    Ask(SoulAd);
    Frames(20);
    UIController::Back();
    Frames(10 * 20);
    EXPECT_EQ(answers, "+") << "he didn't want to wait";
    Ask(SoulAd);
    Frames(5 * 20);
    EXPECT_EQ(answers, "++");
    Ask(SoulAd);
    Frames(9 * 20);
    EXPECT_EQ(answers, "++");
    Frames(6 * 20);
    EXPECT_EQ(answers, "+++") << "it begins by itself";
}

TEST_F(BundleTest, WhereThereIsNoShopAPurchaseFailsAtOnceAndSaysSo) {
    auto bag = Ask(Premium);
    EXPECT_EQ(answers, "-");
    EXPECT_FALSE(UICommpont::isFreezed());
    Frames(10);
    EXPECT_EQ(Top(), "PayFailUI");
    EXPECT_EQ(Souls(), 0);
    EXPECT_EQ(bag->stationCode(), 0);
    EXPECT_TRUE(DataMgr::Instance().GetSqlService<IapSaveData>().tableList().empty());
}

TEST_F(BundleTest, APaymentIsGrantedByTheReplyThatBelongsToIt) {
    PretendNetwork(true);
    Currency::startPayment = [](auto&) { return true; };
    auto bag = Ask(Premium);
    auto item = Ref<Iap>(bag->iap).As<Currency>();
    for (auto* reply : {"", "no reply", "{\"isPurchase\": true, \"sku\": \"another\"}", "[1]"})
        item->OnCallBack(reply);
    EXPECT_EQ(answers, "");
    std::string paid = R"({"isPurchase": true, "sku": "lamplit.premium", "plantOrder": "A7"})";
    item->OnCallBack(paid);
    item->OnCallBack(paid);
    EXPECT_EQ(answers, "+");
    EXPECT_EQ(Souls(), 3000);
    EXPECT_EQ(MoneyInfo::GetMoneyEntity(MoneyType::LotteryOperators)->count(), 20);
    EXPECT_EQ(bag->stationCode(), 1) << "bought out";
    auto orders = DataMgr::Instance().GetSqlService<IapSaveData>().tableList();
    ASSERT_EQ(orders.size(), 1u);
    EXPECT_EQ(std::to_string(orders[0].station) + orders[0].plantOrder, "1A7");

    Ask(Premium);
    item->OnCallBack(R"({"isPurchase": false, "sku": "lamplit.premium"})");
    EXPECT_EQ(answers, "+-");
    EXPECT_EQ(DataMgr::Instance().GetSqlService<IapSaveData>().tableList()[1].station, 0);
}

TEST_F(BundleTest, APaidOrderThatNeverArrivedIsGrantedOnceAndClosedThen) {
    if (Channel::isChina()) GTEST_SKIP() << "its shops close their orders themselves";
    int closings = 0;
    auto tellOrders = [&] {  // a shop that never gets to closing one
        auto& shop = SDK::PhoneObject::Instance("vostrane.sdk.iap.IAPManager").methods;
        auto before = shop;
        shop["QueryPurchasesInAppAsync"] = [](auto&) {
            SDK::SendPhoneMessage("QueryPurchasesInAppCallBack", "");
            SDK::SendPhoneMessage("QueryPurchasesInAppCallBack", "B1|lamplit.souls_small");
            SDK::SendPhoneMessage("QueryPurchasesInAppCallBack", "B2|unknown");
            return Value();
        };
        shop["ConsumeOrder"] = [&](const Args& arguments) {
            EXPECT_EQ(arguments[0].ToString(), "lamplit.souls_small");
            closings++;
            return Value();
        };
        Commercialize::QueryPurchases();
        EXPECT_EQ(Souls(), 600);
        int soFar = closings;
        SaveThread::Finish();
        Frames(20);
        EXPECT_EQ(closings, soFar + 1) << "once what was given is on the disk";
        shop = before;
    };
    for (int i = 0; i < 2; i++) tellOrders();
    Quit();
    Run();
    Ready();
    tellOrders();
    EXPECT_EQ(closings, 3);
}

TEST_F(BundleTest, FreeOnesAndTheServiceWithoutAdvertisementsGrantAtOnce) {
    int watched = 0, counted = 0;
    EventCenter::Register(Events::AdsWatch, [&] { watched++; });
    auto count = [&](const Ref<RewardBag>&) { counted++; };
    RewardBag::OnGetRewardBag.Add(count);
    Ask(SoulAd, IapRewardFlag::Free);
    EXPECT_EQ(answers + std::to_string(watched), "+0");
    Ask(NoAds, IapRewardFlag::Free);
    Ask(SoulAd), Ask(SoulAd);
    EXPECT_EQ(answers + std::to_string(watched), "++++2");
    EXPECT_EQ(Souls(), 150);
    EXPECT_EQ(counted, 0);
    EXPECT_EQ(AdsShown(), -1);

    Quit();
    Run();
    Ready();
    EXPECT_TRUE(GameService::ContainService(ServiceType::NoAds)) << "what was bought for good stays";
}

TEST_F(BundleTest, WhatNeedsALevelIsRefusedBeforeAnythingIsWatched) {
    Ask(30501);  // pills of the furnace
    EXPECT_EQ(answers, "-");
    EXPECT_EQ(Question(), Language::GetContent("3300"));
    EXPECT_EQ(AdsShown(), -1);
    Commercialize::GetReward(21002)->GetReward(2.7f, RewardFlag::None);
    EXPECT_EQ(DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().WhereID(1)->arg1, "2")
        << "more health waits for the next level";
}

TEST_F(BundleTest, ABundleIsWholeAlsoWhenTheGameIsKilledInItsMiddle) {
    auto disk = folder.string() + "-killed";
    std::filesystem::remove_all(disk);
    Ask(PillAd, IapRewardFlag::Free);
    SaveThread::Finish();
    std::filesystem::copy(folder, disk, std::filesystem::copy_options::recursive);  // as it is found
    Quit();
    options.data = disk;
    for (int start = 0; start < 2; start++) {
        Run();
        Ready();
        EXPECT_EQ(BagManager::GetBagItemNum(20032), 1);
        EXPECT_EQ(Commercialize::GetRewardBag(PillAd)->payCount(), 1);
        Frames(20);
        Quit();
    }
    std::filesystem::remove_all(disk);
}

TEST_F(BundleTest, WhoeverCountsBundlesKeepsHisCountWithWhatTheyGive) {
    RewardBag::OnGetRewardBag.Add([](auto&) { MoneyInfo::OwnMoney(MoneyType::Chakras, 1); });
    int before = 0, after = 0;
    Commercialize::GetRewardBag(SoulAd)->GetReward([&](auto&) { after = Commits(); });
    before = Commits();  // while it is watched
    ASSERT_TRUE(Until([&] { return after > 0; }));
    EXPECT_EQ(after, before + 1);
}

TEST_F(BundleTest, ReportsNameTheLevelWhereAListOffers) {
    std::vector<int> missions;
    LogListener listener([&](auto, const std::string& line) {
        const std::string mark = "reported: ";
        if (size_t at = line.find(mark); at != std::string::npos)
            missions.push_back(Json::parse(line.substr(at + mark.size()))["missionId"]);
    });
    AnalyticsEvent::areLogged = true;
    AnalyticsEvent::currentMission = [] { return 17001; };
    Offer::Show(SoulAd);
    Offer::Show(SoulAd, true);
    Offer::Ask({SoulAd});
    Offer::Ask(Commercialize::GetRewardBag(SoulAd), nullptr);
    AnalyticsEvent::areLogged = false;
    EXPECT_EQ(missions, (std::vector{0, 17001, 0, 17001}));
}
