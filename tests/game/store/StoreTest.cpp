/*
 * Runs offers, money and weapon draws against real save files in a temporary folder, with a clock
 * the tests can move and a seeded Random. Start closes the current run and opens the same folder
 * again, so a test calls it midway to see what a restart keeps. Draws go through the fixture's
 * Draw, which first pays for the tickets, and promises are followed through
 * LotteryCtrl::NextPromise and the counters in LocalFileMgr. The draw pool and the hooks are
 * static: Start fills the pool, and TearDown resets the clock and the teaching hook.
 */
#include <gtest/gtest.h>

#include <set>

#include "../data/Saver.h"
#include "engine/math/Random.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/DataClasses.h"
#include "game/flow/AboveFlow.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"
#include "game/progression/Collection.h"
#include "game/progression/Commercialize.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/ProgressionClasses.h"
#include "game/progression/UnfinishedGrant.h"
#include "game/store/LimitRewardCtrl.h"
#include "game/store/LotteryCtrl.h"
#include "game/store/StoreOffer.h"

// The store's side of the player's progress, without screens, in a folder that outlives its runs.
struct StoreTest : testing::Test {
    // The process id keeps test processes that run side by side out of each other's saves.
    fs::path folder = fs::temp_directory_path() / ("lamplit-store-" + std::to_string(getpid()));
    std::optional<GameRun> run;
    Time::WallClock::time_point now = Time::WallClock::from_time_t(1800000000);  // 15 January 2027, 8 h UTC

    void SetUp() override {
        fs::remove_all(folder);
        AddProgressionClasses();
        PropEntity::Add<WeaponEntity>();
        Random::Seed(3);
        // The clock reads the member each time it is asked, so adding to it takes effect at once.
        // It also holds this fixture, which is why TearDown has to take it away.
        Time::SetWallClock([this] { return now; });
        Start();
    }
    void TearDown() override {
        // The run ends before its folder is deleted, so that nothing is still using the files.
        run.reset();
        Time::SetWallClock(nullptr);
        AboveFlow::completeTeaching = [](TeachingName) { return true; };
        fs::remove_all(folder);
    }
    void Start() {
        run.reset();
        run.emplace(folder);
        AddDataClasses();
        auto& bought = DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>();
        // Only a new folder gets this first row; after a restart the saved one is found and kept.
        if (bought.tableList().empty()) bought.Insert({});
        auto process = New<AsyncLoadProcess>();
        PropEntity::Init(process);
        BagManager::Init(process);
        // Comes after the bag is loaded and before the weapons are, so what an interrupted draw
        // still owed is in place when WeaponManager looks.
        UnfinishedGrant::Finish();
        WeaponManager::Init(process);
        Collection::Init(process);
        LotteryCtrl::FillPool();
    }

    // Builds a new offer on each call, so what it knows of an earlier visit comes from what was
    // stored and not from the object.
    static Pin<StoreOffer> Offer(int id) {
        return StoreOffer::Create(*DataMgr::Instance().GetSqlService<AdsData>().WhereID(id));
    }

    static int Money(MoneyType type) { return MoneyInfo::GetMoneyEntity(type)->count(); }
    // Pays in exactly as many tickets as the draws cost, so a draw that succeeds leaves the
    // balance as it was.
    static LotteryCtrl::Results Draw(int times, const LotteryRules& rules = {}) {
        MoneyInfo::OwnMoney(MoneyType::LotteryOperators, float(times));
        return LotteryCtrl::Draw(times, rules);
    }
    static int Best(const LotteryCtrl::Results& results) {
        return int(
            std::count_if(results.begin(), results.end(), [](auto& one) { return one.quality() == 3; }));
    }
    static bool Has(const LotteryCtrl::Results& results, int weapon) {
        return std::any_of(results.begin(), results.end(),
                           [=](auto& one) { return one.luckyDrawData.RewardID == weapon; });
    }
    // Only swords of the first quality, unless a promise says otherwise.
    static void LeaveOnlyPlainOnesToChance() {
        // A weight of 0 rules a row out for chance but not for a promise. The early sword 23002 is
        // ruled out as well, so if it turns up, a promise gave it.
        for (auto& row : LotteryCtrl::luckyDrawData)
            if (row.RewardID == 23002 || LuckyDrawDataStruct{row}.quality() != 1) row.randomWeight = 0;
    }
};

TEST_F(StoreTest, ADailyOfferIsThereAgainOnTheNextDayAlsoAfterARestart) {
    auto offer = Offer(30101);
    EXPECT_FALSE(offer->isGet());
    offer->OnGet();
    Start();
    for (auto* store : {"StoreUI", "StoreUIChinese"})
        EXPECT_TRUE(StoreOffer::At(store, 1).front()->isGet()) << store;
    now += std::chrono::hours(24);
    EXPECT_FALSE(Offer(30101)->isGet());
}

TEST_F(StoreTest, EachStoreHasItsPagesAndNothingForMoneyWhereNobodyCanPay) {
    auto sold = [](const char* store, int page) {
        std::vector<int> ids;
        for (auto& offer : StoreOffer::At(store, page)) ids.push_back(offer->reward->dbData().ID);
        return ids;
    };
    EXPECT_EQ(sold("StoreUI", 1), (std::vector{30101, 30104}));
    EXPECT_EQ(sold("StoreUI", 3), (std::vector{30103}));
    EXPECT_EQ(sold("StoreUI", 5), std::vector<int>());
    EXPECT_EQ(sold("StoreUIChinese", 3), (std::vector{30102}));
    // Being able to pay is what makes the offers for money appear. The hook is static and has to
    // be null again at the end.
    Currency::startPayment = [](auto&) { return true; };
    EXPECT_EQ(sold("StoreUI", 3), (std::vector{30103, 16003, 16004})) << "what is watched for comes first";
    EXPECT_EQ(sold("StoreUI", 5), (std::vector{16008}));
    EXPECT_EQ(sold("StoreUIChinese", 3), (std::vector{30102}));
    Currency::startPayment = nullptr;
}

TEST_F(StoreTest, ATimedOfferComesBackWhenItsTimeIsOver) {
    auto offer = Offer(30102);  // by the hour
    offer->OnGet();
    // One second short of the hour; the next second completes 3600, and the offer is back exactly
    // then.
    now += std::chrono::seconds(3599);
    EXPECT_TRUE(offer->isGet());
    now += std::chrono::seconds(1);
    EXPECT_FALSE(offer->isGet());
}

TEST_F(StoreTest, AGrowingOfferClimbsItsStepsAndBeginsAnewAfterTheLastAndEachDay) {
    // A copy, so the changed steps don't reach the table's own row.
    auto row = *DataMgr::Instance().GetSqlService<AdsData>().WhereID(30103);
    row.rewardCount = "100_200_300";
    auto watch = [&] {  // each time the store is opened anew
        auto offer = StoreOffer::Create(row);
        int before = Money(MoneyType::Chakras);
        offer->reward->GetReward(offer->reward->product, RewardFlag::NoPiaoZi);
        offer->OnGet();
        return Money(MoneyType::Chakras) - before;
    };
    std::vector<int> given;
    for (int i = 0; i < 5; i++) given.push_back(watch());
    EXPECT_EQ(given, (std::vector{100, 200, 300, 100, 200}));
    // After five views the next step would have been 300; the new day starts at 100 instead.
    now += std::chrono::hours(24);
    EXPECT_EQ(watch(), 100);
}

TEST_F(StoreTest, AnOfferOfTheMomentIsThereWhenItIsWantedUntilItsTimeIsOver) {
    auto offer = New<LifeRewardBag>(Commercialize::GetRewardBag(30901)->iap);  // for a minute
    // As long as the player owns the thing, nothing is offered; using up the last one is what
    // makes it wanted.
    PropEntity::GetEntity(20032)->GetReward(1, RewardFlag::None);
    offer->TryTrigger();
    EXPECT_FALSE(offer->isActive());
    BagManager::ConsumeItem(20032, 1);
    offer->TryTrigger();
    EXPECT_TRUE(offer->isActive());
    Time::Advance(40);
    offer->OnUpdate();
    EXPECT_EQ(offer->remainTime(), 20);
    // No time is advanced in between, so the same step of 40 is taken off again: 60, then 20, then
    // over.
    offer->OnUpdate();
    offer->TryTrigger();
    EXPECT_FALSE(offer->isActive()) << "it doesn't come again";
}

TEST_F(StoreTest, TheEarlySwordComesWithinTheFirstFiveDrawsOneByOneOrAtOnce) {
    LeaveOnlyPlainOnesToChance();
    for (int i = 1; i <= 4; i++) EXPECT_FALSE(Has(Draw(1), 23002));
    EXPECT_EQ(LotteryCtrl::NextPromise({}).draws, 1);
    EXPECT_TRUE(Has(Draw(1), 23002));
    EXPECT_FALSE(Has(Draw(10), 23002)) << "once on each device";

    // Forgets the counters but not the sword, so ownership alone has to cancel the promise.
    LocalFileMgr::RemoveAllKey();
    EXPECT_FALSE(LotteryCtrl::NextPromise({}).isEarly) << "who has it is owed nothing";
    EXPECT_FALSE(Has(Draw(10), 23002));

    LocalFileMgr::RemoveAllKey();
    WeaponManager::Find(23002)->collectionStation(CollectionStation::UnGet);
    EXPECT_TRUE(Has(Draw(10), 23002));
    // Go by the values: the key ending in Times holds the sword's id, and the one ending in
    // WeaponId holds the number of draws, here 10.
    EXPECT_EQ(LocalFileMgr::GetInt("LotteryUI_BeforeDrawRecordTimes"), 23002);
    EXPECT_EQ(LocalFileMgr::GetInt("LotteryUI_BeforeDrawRecordWeaponId"), 10);
    EXPECT_EQ(LocalFileMgr::GetInt("LotteryUI_MinimumRecordDrawTimes"), 0) << "these don't count for it";
}

TEST_F(StoreTest, AfterwardsOneOfTenIsOfTheHighestQuality) {
    LeaveOnlyPlainOnesToChance();
    // Gets the early sword out of the way, so that the count to ten starts from zero.
    Draw(10);
    for (int i = 1; i <= 9; i++) EXPECT_EQ(Best(Draw(1)), 0) << i;
    EXPECT_EQ(LotteryCtrl::NextPromise({}).draws, 1);
    EXPECT_EQ(Best(Draw(1)), 1);
    EXPECT_EQ(LotteryCtrl::NextPromise({}).draws, 10);
    EXPECT_EQ(Best(Draw(10)), 1);
    EXPECT_EQ(Best(Draw(10)), 1);
    // Three promises have been kept since, one by single draws and two by tens. The next draw
    // starts the tally over at 0/3.
    EXPECT_EQ(LocalFileMgr::GetString("AddUpQualityTimes"), "3/3");
    Draw(1);
    EXPECT_EQ(LocalFileMgr::GetString("AddUpQualityTimes"), "0/3");
}

TEST_F(StoreTest, ASwordIsGivenOnceAndPaysSoulsFromThenOn) {
    auto leaveOne = [] {
        // The comparison gives 1 for this sword and 0 for the others, so chance can only pick
        // 23004. The test makes four draws in all, which stays below the fifth, where the early
        // promise would step in.
        for (auto& row : LotteryCtrl::luckyDrawData) row.randomWeight = row.RewardID == 23004;
    };
    leaveOne();
    auto results = Draw(3);
    EXPECT_TRUE(results[0].isFirstGet);
    EXPECT_FALSE(results[1].isFirstGet);
    // The first draw gives the sword and the other two pay 60 souls each.
    EXPECT_EQ(Money(MoneyType::Soul), 120);
    EXPECT_EQ(Money(MoneyType::LotteryOperators), 0);
    run->Frame(), run->Frame();
    Start();
    leaveOne();
    EXPECT_TRUE(WeaponManager::Find(23004)->isGet());
    EXPECT_FALSE(Draw(1)[0].isFirstGet);
}

TEST_F(StoreTest, AGameThatIsKilledInADrawHasTakenTheTicketsGivenTheSwordsAndCountedThem) {
    LeaveOnlyPlainOnesToChance();
    Draw(10);
    // Nine draws without the best quality, so the promise falls due within the next ten.
    for (int i = 0; i < 9; i++) Draw(1);
    SaveThread::Finish();
    fs::copy(folder / "Preferences.json", folder / "Earlier.json");
    std::set<int> swords;
    for (auto& result : Draw(10)) swords.insert(result.weapon()->dbData.ID);
    SaveThread::Finish();
    // The run still works in the old folder, while the fixture now names a copy of it, which Start
    // opens and TearDown deletes. The old one therefore has to be removed by hand below.
    auto alive = std::exchange(folder, folder.string() + "-killed");
    fs::remove_all(folder);
    fs::copy(alive, folder, fs::copy_options::recursive);  // before the frame's end, which saves the bag
    // Puts back the preferences from before the draw, as if the kill had come before they were
    // written. The kept promise has to be known from elsewhere.
    fs::rename(folder / "Earlier.json", folder / "Preferences.json");
    Start();
    EXPECT_EQ(LotteryCtrl::NextPromise({}).draws, 10) << "the promise was kept";
    fs::remove_all(alive);
    EXPECT_EQ(Money(MoneyType::LotteryOperators), 0);
    for (int id : swords) EXPECT_EQ(BagManager::GetBagItemNum(id), 1) << id;
}

TEST_F(StoreTest, WhatIsDrawnFollowsTheChancesThatAreShown) {
    std::map<int, int> drawn;
    // At this number of draws the standard deviation of a share is at most about 0.0035, so the
    // tolerance of 0.012 is more than three of them.
    const int times = 20000;
    for (auto& one : LotteryCtrl::GetDrawData(times)) drawn[one.luckyDrawData.ID]++;
    float sum = 0;
    for (auto& row : LotteryCtrl::luckyDrawData) {
        float chance = LotteryCtrl::Chance(row);
        sum += chance;
        EXPECT_NEAR(float(drawn[row.ID]) / times, chance, 0.012f) << row.RewardID;
    }
    EXPECT_NEAR(sum, 1, 1e-5f);
}

TEST_F(StoreTest, NoTicketIsTakenForADrawThatCannotBe) {
    MoneyInfo::OwnMoney(MoneyType::LotteryOperators, 3);
    EXPECT_TRUE(LotteryCtrl::Draw(10, {}).empty());
    // The pool is static, so the copy restores the weights that are set to 0 below.
    auto pool = LotteryCtrl::luckyDrawData;
    LotteryRules unknown;
    unknown.beforeDrawWeaponId = 1;
    EXPECT_TRUE(LotteryCtrl::Draw(1, unknown).empty());
    for (auto& row : LotteryCtrl::luckyDrawData) row.randomWeight = 0;
    EXPECT_TRUE(LotteryCtrl::Draw(1, {}).empty());
    // Too few tickets, an unknown sword and a pool without weights were each refused, and not one
    // of the three tickets is gone.
    EXPECT_EQ(Money(MoneyType::LotteryOperators), 3);
    LotteryCtrl::luckyDrawData = pool;
}

TEST_F(StoreTest, TheLessonsDrawGivesItsSwordAndCountsForNothing) {
    // Only this one lesson counts as not yet done, which is what makes the next draw the lesson's
    // own.
    AboveFlow::completeTeaching = [](TeachingName name) {
        return name != TeachingName::WeaponRandomTeaching;
    };
    int counted = 0;
    EventCenter::Register(Events::LotteryRecordTimes, [&](int times) { counted += times; });
    EXPECT_TRUE(Has(Draw(1), LotteryRules().guideMustBeWeaponId));
    // The early promise hasn't moved, although the event did report one draw.
    EXPECT_EQ(LocalFileMgr::GetInt("LotteryUI_BeforeDrawRecordWeaponId"), 0);
    EXPECT_EQ(counted, 1);

    // The game was killed before it remembered the lesson.
    EXPECT_FALSE(Draw(1)[0].isFirstGet);
    EXPECT_GT(Money(MoneyType::Soul), 0);
}
