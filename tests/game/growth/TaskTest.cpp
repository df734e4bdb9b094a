#include "../monsters/MonsterTest.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "game/data/DataMgr.h"
#include "game/growth/GrowthClasses.h"
#include "game/growth/atlas/MaterialScienceCtrl.h"
#include "game/growth/atlas/MonsterAtlasCtrl.h"
#include "game/growth/forge/Forge.h"
#include "game/growth/tasks/Achievements.h"
#include "game/growth/tasks/DailyTasks.h"
#include "game/monsters/types/EliteMonster.h"
#include "game/player/gifts/GiftCtrl.h"
#include "game/progression/BagManager.h"
#include "game/progression/MoneyInfo.h"

using Project::Data::AchievementData;
using Project::Data::DailyTaskData;
using Project::Data::DailyTaskSaveData;

// Achievements and daily tasks among real monsters. Every class has two tiers, for 1 and for 3.
struct TaskTest : MonsterTest {
    Time::WallClock::time_point now = Time::WallClock::now();

    void SetUp() override {
        Run("Arena", {AddKitClasses, AddScreenClasses, AddProgressionClasses, AddPlayerClasses,
                      AddPropsClasses, AddMonstersClasses, AddGrowthClasses, Samples::AddPlayerSample});
        ASSERT_TRUE(Until([] { return Player::player && Player::player->hp > 0; }, 10));
        Wait(0.5f);
        Time::SetWallClock([this] { return now; });
        int id = 31000;
        auto& rows = Own<AchievementData>();
        for (auto& [field, rules] : AchievementBase::family)
            for (int tier : {1, 3}) {
                AchievementData row;
                row.field = field, row.targetCount = tier, row.lastid = tier == 1 ? 0 : id;
                row.reward = "20002_20032", row.rewardCount = tier == 1 ? "10_1" : "30_1";
                id = rows.Insert(row).ID;
            }
        Begin();
    }
    void TearDown() override {
        Time::SetWallClock(nullptr);
        MonsterTest::TearDown();
    }

    // A table of this test's own in place of the game's.
    template <class Row>
    static SqlService<Row>& Own() {
        constexpr int flags = Database::ReadWrite | Database::Create;
        return SqlData::InitSqlData<Row>("", flags,
                                         std::make_shared<Database>(Database::inMemory, flags, "test"));
    }
    static void Begin() {  // as the game does at each start
        AchievementManager::Instance().Dispose();
        DailyTaskManager::Instance().Dispose();
        auto process = New<AsyncLoadProcess>();
        AchievementManager::Init(process);
        DailyTaskManager::Init(process);
    }
    static AchievementBase& Goal(const std::string& field) {
        return *AchievementManager::Instance().Find(field);
    }
    static int Souls() { return MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count(); }
    static int Pills() { return BagManager::GetBagItemNum(20032); }

    static void Kill(const std::string& who, DeadType how, MonsterPartType part, WeaponType weapon) {
        auto& monster = Call(who + " 0 6 Idle");
        Damage blow;
        blow.weapon = weapon;
        monster.OnDead(monster.FindPart(part).template As<ITarget>(), how, blow);
    }
    static void Forge(int weapon) {
        while (Forge::Next(*WeaponManager::Find(weapon))) WeaponManager::UpgradeWeapon(weapon, 1);
    }
    static void Grant(int item, int count = 1) {
        PropEntity::GetEntity(item)->GetReward(float(count), RewardFlag::None);
    }
    static void Learn(GameGift::GiftBranchType branch) {
        auto talents = BattleController::GetCtrl<GiftCtrl>();
        for (auto& one : talents->gift)
            if (one->branchType == branch && one->station != GameGift::GiftStation::Owned) {
                talents->StudyGift(one);
                EventCenter::Dispatch(Events::OnStudyGift, Ref<GameGift::Gift>(one));
            }
    }
};

TEST_F(TaskTest, EachAchievementCountsItsOwnDeeds) {
    using enum DeadType;
    using enum MonsterPartType;
    using enum GameGift::GiftBranchType;
    using Counts = std::map<std::string, int>;
    auto draw = [](int times, int best) {
        for (int i = 0; i < best; i++) EventCenter::Dispatch(Events::LotteryGetGodQuality);
        EventCenter::Dispatch(Events::LotteryRecordTimes, times);
    };
    std::vector<std::tuple<const char*, std::function<void()>, Counts>> deeds{
        {"silent", [] { Kill("ManBody", AssDead, Body, {}); }, {{"AssKiller", 1}}},
        {"executed", [] { Kill("ManBody", ExcDead, Head, {}); }, {{"ChujueKiller", 1}}},
        {"a sword on the head",
         [] { Kill("ManBody", Shot, Head, WeaponType::MeleeWeapon); },
         {{"JianKiller", 1}, {"HeadKiller", 1}, {"PistorlKiller", 1}, {"ShotGunKiller", 1}}},
        {"a talisman on the teapot",
         [] { Kill("WalkTeapot", Shot, Body, WeaponType::Thrown); },
         {{"FuKiller", 1}, {"TaoGuan", 1}, {"PistorlKiller", 1}, {"ShotGunKiller", 1}}},
        {"by another monster", [] { Kill("ManBody", FromMonster, Body, {}); }, {}},
        {"a jar", [] { EventCenter::Dispatch(Events::OnTaoGangBroken); }, {{"TaoGuan", 1}}},
        {"two frozen", [] { EventCenter::Dispatch(Events::FreezeMonster, 2); }, {}},
        {"three frozen", [] { EventCenter::Dispatch(Events::FreezeMonster, 3); }, {{"IceMonster", 1}}},
        {"death", [] { EventCenter::Dispatch(Events::OnPlayerDeath); }, {{"Death", 1}}},
        {"chakras", [] { Grant(20001, 70); }, {{"GetMaiLun", 70}}},
        {"souls", [] { Grant(20002, 70); }, {}},
        {"the mirror", [] { Grant(20201); }, {{"FindZFJ", 1}}},
        {"the umbrella", [] { Grant(20202); }, {{"FindXRK", 1}}},
        {"a recipe", [] { Grant(20044); }, {{"PeiFangQuan", 1}}},
        {"the same recipe", [] { Grant(20044); }, {}},
        {"an artifact",
         [] { FaqiCtrl::Get()->GetNewFaqi(PropEntity::GetEntity(20301).As<FaqiEntity>()); },
         {{"FaQiQuan", 1}}},
        {"the same artifact",
         [] { FaqiCtrl::Get()->GetNewFaqi(PropEntity::GetEntity(20301).As<FaqiEntity>()); },
         {}},
        {"a sword", [] { Grant(20005); }, {{"WuQiQuan", 2}}},  // and the first one
        {"a talisman", [] { Grant(20025); }, {}},
        {"a page of the atlas", [] { MonsterAtlasCtrl::onUnlock({}); }, {{"RelockAtlas", 1}}},
        {"a material", [] { MaterialScienceCtrl::onUnlock({}); }, {{"CaiJi", 1}}},
        {"a pill", [] { EventCenter::Dispatch(Events::AchievementMakeAlchemy); }, {{"LianJin", 1}}},
        {"a legendary entry", [] { EventCenter::Dispatch(Events::OnGetLegendEntry); }, {{"XiLian", 1}}},
        {"ten draws, one of the best", [=] { draw(10, 1); }, {{"ChouJiang", 10}, {"FirstCW", 1}}},
        {"a draw", [=] { draw(1, 0); }, {{"ChouJiang", 1}}},
        {"stealth", [] { Learn(Assassination); }, {{"FirstTalent", 4}, {"AssFull", 1}, {"ExorcismFull", 1}}},
        {"fight", [] { Learn(Fight); }, {{"FirstTalent", 4}, {"FightFull", 1}, {"JingbuFull", 1}}},
        {"survival", [] { Learn(Survival); }, {{"FirstTalent", 4}, {"SneakFull", 1}, {"ZhujiFull", 1}}},
        // That of the talisman from above needn't be learned.
        {"talismans", [] { Learn(Technology); }, {{"FirstTalent", 3}, {"TecFull", 1}, {"GiftFull", 1}}},
        {"one step of the forge", [] { WeaponManager::UpgradeWeapon(23001, 1); }, {{"FirstWeaponUP", 1}}},
    };
    std::map<int, Counts> tops{{23001, {{"HTMJianFull", 1}}},
                               {23003, {{"ShotGunFull", 1}}},
                               {23004, {{"NUFull", 1}}},
                               {23005, {{"MP5Full", 1}}},
                               {23010, {{"CTMJianFull", 1}, {"CCMJianFull", 1}}},
                               {23011, {{"CLQJianFull", 1}, {"CCMJianFull", 1}}},
                               {23012, {{"CTSJianFull", 1}, {"CCMJianFull", 1}}},
                               {23014, {{"TianshiFuFull", 1}, {"FuFull", 1}}},
                               {23015, {{"FireFuFull", 1}, {"FuFull", 1}}},
                               {23016, {{"IceFuFull", 1}, {"FuFull", 1}}},
                               {23017, {{"ThunderFuFull", 1}, {"FuFull", 1}}}};
    for (auto& [weapon, counts] : tops) {
        auto entity = WeaponManager::Find(weapon);
        int steps = int(WeaponManager::weaponAllPartDataDic[weapon].size()) - (weapon == 23001);
        counts["FirstWeaponUP"] = steps;
        deeds.push_back({"forged to the top", [weapon = weapon] { Forge(weapon); }, counts});
    }
    std::set<std::string> seen{"CompleteAch",      "WatchAds",         "MissionComplete",
                               "PerfectKillBoss1", "PerfectKillBoss2", "PerfectKillBoss3"};  // below
    for (auto& [name, deed, counts] : deeds) {
        Counts before, gained;
        for (auto& one : AchievementManager::Instance().Achievements) before[one->field] = one->currentCount;
        deed();
        for (auto& one : AchievementManager::Instance().Achievements)
            if (int more = one->currentCount - before[one->field]) gained[one->field] = more;
        EXPECT_EQ(gained, counts) << name;
        for (auto& [field, _] : counts) seen.insert(field);
    }
    for (auto& [field, _] : AchievementBase::family) EXPECT_TRUE(seen.contains(field)) << field;

    // What was forged can be taken back; what was reached can't.
    WeaponManager::Find(23016)->ResetLevel();
    EventCenter::Dispatch(Events::WeaponResetTypeSymbol);
    EXPECT_EQ(Goal("FuFull").disCount, 3);
    EXPECT_EQ(Goal("FuFull").currentCount, 4);
}

TEST_F(TaskTest, WhatIsDoneOnceIsKeptWithAllThatFollows) {
    auto atlas = New<MonsterAtlasCtrl>();
    atlas->OnRestart(EnterNodeType::Restart);
    auto herbs = New<MaterialScienceCtrl>();
    herbs->StartBattle(EnterNodeType::Restart);
    herbs->OnRestart(EnterNodeType::Restart);
    Mission::Init(New<AsyncLoadProcess>());
    std::vector<std::pair<const char*, std::function<void()>>> deeds{
        {"a night is won", [] { Mission::Find(Mission::firstNight)->Complete(60); }},
        {"a recipe", [] { Grant(20044); }},
        {"a herb", [] { Grant(20101); }},
        {"a page of the atlas", [&] { atlas->GetMonsterAtlas(atlas->monsterAtlas[0]); }},
        {"a sword, which is carried", [] { Grant(20005); }},
        {"another sword in its place", [] { WeaponManager::ChangeEquipWeapon(1, 23004); }},
        {"another look", [] { WeaponManager::Find(23001)->ChangeSkin(WeaponManager::allSkins.at(22051)); }},
    };
    for (auto& [name, deed] : deeds) {
        int before = Commits();
        deed();
        EXPECT_EQ(Commits(), before + 1) << name;
    }
}

TEST_F(TaskTest, EveryKindIsCountedOnItsOwnPage) {
    auto atlas = New<MonsterAtlasCtrl>();
    atlas->OnRestart(EnterNodeType::Restart);
    for (auto& name : Kinds()) {
        if (name == "PaperSelf") continue;  // the player's own shape is in no book
        auto& monster = Call(name + " 0 6 Idle");
        auto page = atlas->MonsterIDGetMonsterAtlasData(monster.data().ID);
        ASSERT_TRUE(page) << name;
        int before = page->kills();
        monster.OnDead({}, DeadType::Shot, {});
        EXPECT_EQ(page->kills(), before + 1) << name;
    }
}

TEST_F(TaskTest, BossesCountUnharmedOnTheSecondRoadAlone) {
    Project::Data::MissionData road;
    road.ID = 17002;
    Pin<Mission> mission = New<Mission>(road);
    auto boss = [](const std::string& who) {
        EventCenter::Dispatch(
            Events::KillBoss,
            Ref<MT::EliteMonster>(dynamic_cast<MT::EliteMonster*>(&Call(who + " 0 8 Idle"))));
    };
    boss("KillFishMan");
    EXPECT_EQ(Goal("PerfectKillBoss1").currentCount, 0);
    BattleController::ctrlProcedure()->mission = mission;
    boss("KillFishMan");
    boss("LiuSon");
    EXPECT_EQ(Goal("PerfectKillBoss1").currentCount, 1);
    EXPECT_EQ(Goal("PerfectKillBoss2").currentCount, 1);
    boss("GhostLiu");
    EventCenter::Dispatch(Events::OnPlayerDeath);
    boss("GhostLiu");
    EXPECT_EQ(Goal("PerfectKillBoss3").currentCount, 0) << "both forms in one attempt";
    boss("GhostLiu2");
    boss("GhostLiu2");
    EXPECT_EQ(Goal("PerfectKillBoss3").currentCount, 1);
    EventCenter::Dispatch(Events::CompleteMission, mission);
    EXPECT_EQ(Goal("MissionComplete").currentCount, 2);
    BattleController::ctrlProcedure()->mission = nullptr;
}

TEST_F(TaskTest, ARewardIsClaimedOnceAndStaysClaimed) {
    auto jar = [] { EventCenter::Dispatch(Events::OnTaoGangBroken); };
    auto tier = [] { return Goal("TaoGuan").currReward(); };
    EXPECT_EQ(tier()->GetReward(1, RewardFlag::None), 0) << "not reached yet";
    jar();
    EXPECT_TRUE(Goal("TaoGuan").redPointIsOn());
    Begin();
    EXPECT_TRUE(Goal("TaoGuan").redPointIsOn());

    Ref<AchievementReward> first = tier();
    EXPECT_EQ(first->GetText("GetDes"),
              first->reward[0]->GetText("GetDes") + "\n" + first->reward[1]->GetText("GetDes"));
    EXPECT_EQ(first->GetReward(1, RewardFlag::None), 1);
    EXPECT_EQ(first->GetReward(1, RewardFlag::None), 0);
    EXPECT_EQ(Souls(), 10);
    EXPECT_EQ(Pills(), 1);
    EXPECT_EQ(tier()->dbData.targetCount, 3);
    EXPECT_EQ(Goal("CompleteAch").currentCount, 1);
    for (int start = 0; start < 2; start++) {
        Begin();
        EXPECT_EQ(tier()->dbData.targetCount, 3);
        EXPECT_FALSE(Goal("TaoGuan").redPointIsOn());
        EXPECT_EQ(Goal("TaoGuan").currentCount, 1);
        EXPECT_EQ(Goal("CompleteAch").currentCount, 1);
    }

    // After the last one nothing counts any more, until there is another tier.
    jar(), jar();
    tier()->GetReward(1, RewardFlag::None);
    EXPECT_EQ(Souls(), 40);
    EXPECT_TRUE(Goal("TaoGuan").isComplete());
    jar();
    Begin();
    jar();
    EXPECT_TRUE(Goal("TaoGuan").isComplete());
    EXPECT_EQ(Goal("TaoGuan").currentCount, 4);
    AchievementData more = tier()->dbData;
    more.lastid = more.ID, more.targetCount = 5;
    DataMgr::Instance().GetSqlService<AchievementData>().Insert(more);
    Begin();
    EXPECT_EQ(tier()->dbData.targetCount, 5);
    jar();
    EXPECT_TRUE(Goal("TaoGuan").redPointIsOn());
}

TEST_F(TaskTest, WhatIsShownMayBeginAnewAndOnlyNewHeightsCount) {
    auto& goal = Goal("LianJin");
    for (auto& [reset, more, shown, current] :
         std::vector<std::tuple<bool, int, int, int>>{{false, 1, 1, 1},
                                                      {false, 1, 2, 2},
                                                      {false, 1, 3, 3},
                                                      {true, 1, 1, 3},
                                                      {false, 1, 2, 3},
                                                      {false, 1, 3, 3},
                                                      {false, 1, 4, 4}}) {
        if (reset) goal.TryQuantityReset(0);
        goal.TryAddCount(more);
        EXPECT_EQ(goal.disCount, shown);
        EXPECT_EQ(goal.currentCount, current);
    }
}

TEST_F(TaskTest, TasksLastForADay) {
    auto& rows = Own<DailyTaskData>();
    for (auto& [field, always] : std::vector<std::pair<const char*, int>>{
             {"KillHead", 0}, {"BreakLimbs", 0}, {"BulletConsume", 0}, {"BulletCreator", 1}}) {
        DailyTaskData row;
        row.field = field, row.autoMustShow = always;
        row.rate = "1_0", row.taskComplete = "3_90", row.reward = "20002_20001", row.rewardRate = "0_1";
        row.rewardCount = "5|7_50|70", row.getDes = "31000_31000";
        rows.Insert(row);
    }
    auto& saved = DataMgr::Instance().GetSqlService<DailyTaskSaveData>();
    saved.Delete(Condition::All());
    Begin();
    auto tasks = [] { return DailyTaskManager::Instance().DailyTasks; };
    auto made = [] { EventCenter::Dispatch(Events::BulletCreat, 20); };
    auto chakras = [] { return MoneyInfo::GetMoneyEntity(MoneyType::Chakras)->count(); };
    ASSERT_EQ(tasks().size(), 3u);
    EXPECT_EQ(tasks()[0]->dbData.field, "BulletCreator");
    EXPECT_EQ(tasks()[0]->taskReward.completeCount, 3);

    made(), made();
    EXPECT_FALSE(tasks()[0]->GetReward());
    std::string second = tasks()[1]->dbData.field;
    Begin();
    EXPECT_EQ(tasks()[0]->currentCount, 2);
    EXPECT_EQ(tasks()[1]->dbData.field, second);
    made(), made();
    EXPECT_EQ(tasks()[0]->currentCount, 3);
    EXPECT_TRUE(tasks()[0]->GetReward());
    EXPECT_FALSE(tasks()[0]->GetReward());
    EXPECT_EQ(chakras(), 7);
    Begin();
    EXPECT_EQ(tasks()[0]->station, TaskStation::Rewarded);

    // The next day begins while the game runs, and only once.
    now += std::chrono::hours(24);
    Wait(0.1f);
    EXPECT_EQ(tasks()[0]->station, TaskStation::UnComplete);
    made(), made(), made();
    Begin();
    EXPECT_EQ(tasks()[0]->station, TaskStation::CompleteUnReward);

    // The one after it while it doesn't. What was reached comes by itself.
    DailyTaskManager::Instance().Dispose();
    now += std::chrono::hours(24);
    Begin();
    EXPECT_EQ(chakras(), 14);
    EXPECT_EQ(tasks()[0]->currentCount, 0);

    // Rows that are too many, or that name nothing any more.
    DailyTaskSaveData stray;
    stray.targetID = 99;
    saved.Insert(stray);
    Begin();
    EXPECT_EQ(tasks().size(), 3u);
    made();
    EXPECT_EQ(saved.tableList().size(), 3u);
}
