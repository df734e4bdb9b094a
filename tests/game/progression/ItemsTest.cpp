#include <gtest/gtest.h>

#include "../../TestFolder.h"
#include "../data/Saver.h"
#include "framework/core/events/EventKeys.h"
#include "framework/data/EncryptionHelper.h"
#include "game/data/ServerLogin.h"
#include "game/progression/AboveProgression.h"
#include "game/progression/BagManager.h"
#include "game/progression/Borrowed.h"
#include "game/progression/Commercialize.h"
#include "game/progression/ItemEntities.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/ProgressionClasses.h"

// Of each kind one: from PropData.table.
enum : int {
    Soul = 20002,
    Sword = 20004,
    Pill = 20032,
    Scroll = 20050,
    Herb = 20101,
    Artifact = 20301,
    Key = 20401
};

// Rooms that stand on this one bring the classes of their items.
namespace Plain {
class WeaponEntity : public PermanentEntity {
    LAMPLIT_OBJECT(WeaponEntity, (PermanentEntity))

public:
    using PermanentEntity::PermanentEntity;
};
}  // namespace Plain

// The bag between two levels of a run, in a folder that outlives its runs.
struct ItemsTest : testing::Test {
    const TestFolder folder;
    std::optional<GameRun> run;

    void SetUp() override {
        AddProgressionClasses();
        PropEntity::Add<Plain::WeaponEntity>();
        Start();
        SaveStore::Write("BattleMission", "17001", "MissionGroup");
        KeepLevel();
    }
    void TearDown() override { run.reset(); }
    void Start() {
        run.reset();
        run.emplace(folder);
        auto process = New<AsyncLoadProcess>();
        PropEntity::Init(process);
        BagManager::Init(process);
    }
    static void KeepLevel() {
        BagManager::Save();
        SaveFileStore::Flush();
        Frames();
    }
    static void Frames() {
        GameRun::Frame();
        GameRun::Frame();
        SaveThread::Finish();
    }
    static float Get(int id, float count, int editorId = 0, std::vector<std::string> match = {},
                     RewardFlag flag = RewardFlag::None) {
        return PropEntity::GetEntity(id)->GetReward(count, editorId, match, flag | RewardFlag::NoPiaoZi);
    }
    static int Money(MoneyType type) { return MoneyInfo::GetMoneyEntity(type)->count(); }
    static std::string Bag() {  // "20032*3 20401*1"
        std::string bag;
        for (auto& item : BagManager::bagList)
            bag += (bag.empty() ? "" : " ") + std::to_string(item->entity->dbData.ID) + "*" +
                   std::to_string(item->count);
        return bag;
    }
};

TEST_F(ItemsTest, AGrantCountsInWholeUnitsAndTellsWhoListens) {
    int told = -1, found = 0;
    auto listener = [&](const Ref<PropEntity>&, int count) { told = count; };
    EventCenter::Register(Events::OnGetProp, listener);
    auto herb = PropEntity::GetEntity(Herb);
    herb->onGetCollection.Add([&](const Ref<ICollection>& one) { found += one.Get() == herb.Get(); });
    struct Case {
        float count;
        RewardFlag flag;
        float granted;
        int held, told, found;
    };
    for (auto& [count, flag, granted, held, heard, seen] :
         std::vector<Case>{{0.89f, RewardFlag::None, 0, 0, -1, 0},
                           {0.9f, RewardFlag::None, 0.9f, 0, 0, 1},
                           {2.5f, RewardFlag::None, 2.5f, 2, 2, 2},
                           {3, RewardFlag::NoRecord, 3, 5, -1, 3}}) {
        told = -1;
        EXPECT_EQ(Get(Herb, count, 0, {}, flag), granted);
        EXPECT_EQ(BagManager::GetBagItemNum(Herb), held);
        EXPECT_EQ(told, heard);
        EXPECT_EQ(found, seen);
    }
}

TEST_F(ItemsTest, SoulsAreAlwaysNoticedUnlessTheCallerShowsThemItself) {
    float seen = 0;
    auto listener = [&](const Pin<Sprite>&, float count) { seen += count; };
    EventCenter::Register(Events::DropSoul, listener);
    auto souls = PropEntity::GetEntity(Soul);
    souls->GetReward(4, RewardFlag::None);
    souls->GetReward(5, RewardFlag::NoPiaoZi);
    EXPECT_EQ(seen, 4);
}

TEST_F(ItemsTest, BlessingsDoubleOnlyWhatLiesInTheLevel) {
    AboveProgression::isDoubleGetBySoul = AboveProgression::isDoubleGetByHerbs = [] { return true; };
    EXPECT_EQ(Get(Soul, 10, 5), 20);
    EXPECT_EQ(Get(Soul, 10), 10);
    EXPECT_EQ(Get(Herb, 3, 5), 6);
    EXPECT_EQ(Get(Herb, 3), 3);
    EXPECT_EQ(Get(Pill, 3, 5), 3);
    EXPECT_EQ(Money(MoneyType::Soul), 30);
    AboveProgression::isDoubleGetBySoul = AboveProgression::isDoubleGetByHerbs = [] { return false; };
}

TEST_F(ItemsTest, StackingItemsShareAnEntryAndOthersAreTakenInOrder) {
    Get(Herb, 3), Get(Herb, 4);
    Get(Sword, 3), Get(Sword, 4);
    EXPECT_EQ(Bag(), "20101*7 20004*3 20004*4");
    EXPECT_EQ(BagManager::GetBagItemNum(Sword), 3);
    std::vector<std::vector<Ref<BagItem>>> tabs(4);
    BagManager::FillIntoByCollectionType(tabs);
    EXPECT_EQ(tabs[0].size(), 1u) << "the same sword twice";
    EXPECT_EQ(BagManager::ConsumeItem(Sword, 5), 5);
    EXPECT_EQ(Bag(), "20101*7 20004*2");
    EXPECT_EQ(BagManager::ConsumeItem(Sword, 10), 2);
    EXPECT_EQ(BagManager::ConsumeItem(Sword, 1), 0);
    Get(Scroll, 1);  // not for the bag
    EXPECT_EQ(BagManager::ConsumeItem(PropEntity::GetEntity(Scroll), 1), 0);
    EXPECT_EQ(Bag(), "20101*7");
}

TEST_F(ItemsTest, EverythingIsThereAfterARestartAndTheRunsThingsGoWithTheRun) {
    Get(Key, 1, 7, {"Shed", "Attic"});
    Get(Sword, 1), Get(Sword, 2);  // two entries of one item
    Get(Pill, 2), Get(Artifact, 1);
    BagManager::ConsumeItem(Pill, 2);
    KeepLevel();
    Start();
    EXPECT_EQ(Bag(), "20401*1 20004*1 20004*2 20301*1");
    auto key = BagManager::FindItem(Key);
    EXPECT_EQ(key->editorId, 7);
    EXPECT_EQ(key->matchInfo, (std::vector<std::string>{"Shed", "Attic"}));
    BagManager::NewGame();
    EXPECT_EQ(Bag(), "20004*1 20004*2 20301*1");
}

// What a code or the store gives in the menu was paid for: it may not depend on the next level's save.
TEST_F(ItemsTest, WhatComesOutsideALevelIsKeptAtOnce) {
    Get(Pill, 2), Get(Herb, 1);
    Frames();
    Start();
    EXPECT_EQ(Bag(), "20032*2 20101*1");

    SaveStore::DeleteFile(false);  // the run is over, with all that belonged to it
    Get(Pill, 3);
    Frames();
    EXPECT_FALSE(SaveStore::hasSave()) << "there is no run to go on with";
    Start();
    EXPECT_EQ(Bag(), "20101*1 20032*3");
    BagManager::NewGame();
    EXPECT_EQ(Bag(), "20101*1 20032*3") << "they were bought for it";
    SaveStore::Write("BattleMission", "17001", "MissionGroup");
    KeepLevel();
    BagManager::NewGame();
    EXPECT_EQ(Bag(), "20101*1");
}

TEST_F(ItemsTest, RecordsOfAnotherBuildStayInTheFile) {
    std::vector<std::string> strange{"99999|3||0", "20101", "20032|x||0", "20101|4||0"};
    for (auto& record : strange) SaveStore::Write(SaveStore::save2Path, record, record, "BagItem");
    SaveFileStore::Flush();
    Frames();
    Start();
    EXPECT_EQ(Bag(), "20032*0 20101*4");
    KeepLevel();
    auto kept = SaveStore::ReadGroup(SaveStore::save2Path, "BagItem");
    EXPECT_EQ(kept, (std::vector<std::string>{"20101|4||0", "99999|3||0", "20101"}));
}

TEST_F(ItemsTest, AKeyFindsItsDoor) {
    struct Door : Object, IMatch {
        void OnMatchSuccess(const std::vector<Ref<IMatch>>&) override { met++; }
        bool CanMatch(const Ref<IMatch>&) override { return false; }
        int met = 0;
    };
    auto door = New<Door>(), other = New<Door>();
    Match::GetMatch("Shed", "Battle")->TryAddToStore(Ref<Door>(door));
    Match::GetMatch("Well", "Battle")->TryAddToStore(Ref<Door>(other));
    Get(Key, 1, 7, {"", "Shed"});
    auto key = BagManager::FindItem(Key);
    EXPECT_EQ(door->met, 1);
    EXPECT_EQ(BagManager::Match(Ref<Door>(door)), key);
    EXPECT_FALSE(BagManager::Match(Ref<Door>(other)));
    EXPECT_TRUE(key->entity->IsShowButton(Ref<Door>(door), key));
    EXPECT_FALSE(key->entity->IsShowButton({}, key));

    Match::ClearAll();  // the level is left, and entered again
    EXPECT_FALSE(BagManager::Match(Ref<Door>(door)));
    BagManager::InitBagMatch();
    Match::GetMatch("Shed", "Battle")->TryAddToStore(Ref<Door>(door));
    EXPECT_EQ(BagManager::Match(Ref<Door>(door)), key);
    Match::ClearAll();
}

TEST_F(ItemsTest, AnAccountRoundsToTheEvenNeighbourAndIsStoredAtOnce) {
    Get(Soul, 10), Get(Soul, 2.5f);
    EXPECT_EQ(Money(MoneyType::Soul), 12);
    int change = 0;
    MoneyInfo::onMoneyChanged.Add(
        [&](MoneyType type, int by) { change = type == MoneyType::Soul ? by : -1; });
    MoneyInfo::GetMoneyEntity(MoneyType::Soul)->SpendMoney(1);
    Get(Soul, 2.5f, 0, {}, RewardFlag::NoRecord);
    EXPECT_EQ(Money(MoneyType::Soul), 14);
    EXPECT_EQ(change, 2);
    auto account = ServerLogin::Account();
    EXPECT_EQ(EncryptionHelper::AesDecrypt(account->soul, PlayerInfo::pid()), "14");
    EXPECT_EQ(account->totalSoul, 12);
    EXPECT_EQ(account->consumSoul, 1);
    Start();
    EXPECT_EQ(Money(MoneyType::Soul), 14);

    account->soul = "no cipher";
    DataMgr::Instance().GetSqlService<PlayerSaveData>().Update(*account);
    Start();
    EXPECT_EQ(Money(MoneyType::Soul), 0);
}

TEST_F(ItemsTest, APriceIsPaidInFullOrNotAtAll) {
    using enum MoneyType;
    MoneyInfo::OwnMoney(MoneyType::Soul, 40);
    MoneyInfo::OwnMoney(Chakras, 5);
    struct Case {
        std::vector<Cost> price;
        bool paid;
        int souls, chakras;
    };
    for (auto& [price, paid, souls, chakras] :
         std::vector<Case>{{{}, false, 40, 5},
                           {{{MoneyType::Soul, 30}, {MoneyType::Soul, 30}}, false, 40, 5},
                           {{{MoneyType::Soul, 30}, {Chakras, 6}}, false, 40, 5},
                           {{{MoneyType::Soul, 50}, {MoneyType::Soul, -10}}, false, 40, 5},
                           {{{MoneyType::Soul, 1}, {MoneyType(20099), 1}}, false, 40, 5},
                           {{{MoneyType::Soul, 30}, {Chakras, 5}, {MoneyType::Soul, 10}}, true, 0, 0}}) {
        EXPECT_EQ(MoneyInfo::Spend(MoneySpendFlag::NotToShop, price), paid);
        EXPECT_EQ(Money(MoneyType::Soul), souls);
        EXPECT_EQ(Money(Chakras), chakras);
    }
}

TEST_F(ItemsTest, ALineOfABundleGrantsItsCountAsOftenAsAskedFor) {
    auto line = Commercialize::GetRewardContent(Herb, 3);
    EXPECT_EQ(line->GetReward(2, RewardFlag::None), 6);
    EXPECT_EQ(line->finalCount, 6);
    EXPECT_EQ(BagManager::GetBagItemNum(Herb), 6);
    auto nothing = Commercialize::GetRewardContent(29001, 3);
    EXPECT_EQ(nothing->GetReward(2, RewardFlag::None), 0);
    EXPECT_EQ(nothing->GetText("Title"), "");
}

TEST_F(ItemsTest, ALevelThatIsNotKeptLeavesNothingBehind) {
    Get(Pill, 3);
    Get(Key, 1, 5, {"store"});
    auto before = Bag();
    auto night = New<Borrowed>();
    SaveStore::Write("Lantern", "27", "");
    night->BattlePrepare(EnterNodeType::Restart);
    EXPECT_FALSE(SaveStore::Read("Lantern")) << "it is another level's";
    Get(Key, 1, 6, {"moon"});
    BagManager::ConsumeItem(Pill, 2);
    SaveStore::Write("Lost", "True", "");
    SaveFileStore::Flush();
    Frames();
    night->ExitBattle(OutGameStation::Break);
    EXPECT_EQ(Bag(), before);
    EXPECT_FALSE(SaveStore::Read("Lost"));
    EXPECT_EQ(SaveStore::Read("Lantern"), "27");
    for (auto& item : BagManager::bagList)
        if (item->entity->dbData.ID == Key) {
            EXPECT_EQ(item->matchInfo, std::vector<std::string>{"store"});
        }

    night->BattlePrepare(EnterNodeType::Restart);
    SaveStore::Write("Lost", "True", "");
    SaveFileStore::Flush();
    Frames();
    Start();  // it was killed there
    EXPECT_EQ(Bag(), before);
    EXPECT_FALSE(SaveStore::Read("Lost"));
}
