/*
 * Learns and forgets talents and checks what that does to the player, to his weapons and to the
 * saved rows. StudyGift and RestGift change the state, Begin loads it again as the start of a
 * level does, and Rows counts what the save table holds. The longest test follows a talisman that
 * can come from a talent or be found, and tells the two apart by what is left after forgetting.
 * The rest covers the bag, single talents and the question whether one can be paid for.
 */
#include "ArmsTest.h"
#include "framework/core/values/ExtendLists.h"
#include "game/data/DataMgr.h"
#include "game/player/gifts/GiftCtrl.h"
#include "game/player/weapons/WeaponEntity.h"
#include "game/progression/BagManager.h"
#include "game/progression/MoneyInfo.h"

using namespace GameGift;

struct GiftTest : ArmsTest {
    static GiftCtrl& Talents() { return *BattleController::GetCtrl<GiftCtrl>(); }
    // OnRestart has to come before the action that loads the talents. Tests call this in the
    // middle, too, to see what outlasts a change of level.
    static void Begin() {
        Talents().OnRestart(EnterNodeType::Restart);
        Talents().initGift->BeginAction();
    }
    // Gives an empty Ref for an id that isn't among the talents, so callers must pass one that
    // exists.
    static Ref<Gift> Find(int id) {
        for (auto& one : Talents().gift)
            if (one->dbData.ID == id) return one;
        return {};
    }
    static size_t Rows() {
        return DataMgr::Instance().GetSqlService<Project::Data::GiftSaveData>().tableList().size();
    }
};

TEST_F(GiftTest, WhatIsLearnedChangesThePlayerUntilItIsForgotten) {
    float health = Me().maxHp;
    // Walks a copy, so that StudyGift may change the list meanwhile.
    for (auto& one : std::vector(Talents().gift)) Talents().StudyGift(one);
    EXPECT_EQ(Me().maxHp, health + 20);
    EXPECT_TRUE(Me().canCharge);
    EXPECT_EQ(Me().faqiCount, 1);
    EXPECT_FLOAT_EQ(Me().MSRang, 0.5f);
    EXPECT_FLOAT_EQ(Me().dodgeGodTimeAdd, 0.15f);
    for (int talisman : {23015, 23016, 23017})
        EXPECT_TRUE(
            ExtendUtil::Contains(Me().weaponManager->ownWeapon, Me().weaponManager->FindWeapon(talisman)));
    // With everything learned there is nothing left to buy, so the answer is no, whatever money
    // there is.
    EXPECT_FALSE(Talents().GetGiftCanLearnState());
    EXPECT_EQ(Rows(), Talents().gift.size());

    // In the next level all of it is there again.
    Begin();
    EXPECT_EQ(Find(15009)->station, GiftStation::Owned);
    EXPECT_EQ(Talents().attGift.size(), 7u);

    Talents().RestGift();
    EXPECT_EQ(Me().maxHp, health);
    EXPECT_FALSE(Me().canCharge);
    EXPECT_EQ(Me().faqiCount, 0);
    EXPECT_EQ(Me().RSRang, 0);
    EXPECT_EQ(Rows(), 0u);
    // After forgetting, the first talent alone can be learned again and the others wait behind it,
    // as before anything was bought.
    for (auto& one : Talents().gift)
        EXPECT_EQ(one->station, one == Talents().gift.front() ? GiftStation::Running : GiftStation::Locked);
}

// Whoever has a talisman from elsewhere needn't learn it, and keeps it when the talents are forgotten.
TEST_F(GiftTest, WhatIsFoundIsNotSold) {
    constexpr int talent = 15002, talisman = 23015, prop = 20025, thing = 40;
    auto item = PropEntity::GetEntity(prop).As<WeaponEntity>();
    auto isHeld = [] {
        auto& all = *Me().weaponManager;
        return ExtendUtil::Contains(all.ownWeapon, all.FindWeapon(talisman));
    };
    // The second argument tells where the item comes from: 40 stands for a thing that lay in a
    // level, 0 for one that was simply given.
    auto find = [&](int editorId) { item->GetReward(1, editorId, {}, RewardFlag::NoAudio); };
    auto learn = [] { Talents().StudyGift(Find(talent)); };
    // One way to come by the talisman. With isPaid the talent was learned and has a saved row;
    // with stays the talisman outlives the forgetting. Both are true if he had learned it and then
    // found one as well.
    struct Case {
        const char* what;
        std::function<void()> gets;
        bool isPaid, stays;
    };
    for (auto& [what, gets, isPaid, stays] : std::vector<Case>{
             {"taught", learn, true, false},
             {"lay in a level", [&] { find(thing); }, false, true},
             {"given", [&] { find(0); }, false, true},
             {"found, when he had learned it", [&] { learn(), find(thing); }, true, true},
             // Saves of before: the talent's one looks like any that was given.
             {"taught long ago", [&] { find(0), Find(talent)->station = GiftStation::Running, learn(); },
              true, false},
             {"sold long ago", [&] { find(thing), Find(talent)->station = GiftStation::Running, learn(); },
              true, true}}) {
        gets();
        EXPECT_EQ(Find(talent)->station, GiftStation::Owned) << what;
        EXPECT_EQ(Find(talent)->isLearned, isPaid) << what;
        // As a number, isPaid is the count of rows: one for a learned talent, none for a found
        // talisman, although the station is Owned in both cases.
        EXPECT_EQ(Rows(), size_t(isPaid)) << what;
        EXPECT_TRUE(isHeld()) << what;
        EXPECT_EQ(item->isSpare(), stays) << what << ": another one of it is of no use";

        Talents().RestGift();
        Begin();  // the next level
        // Clears the weapons in hand, so that ShowPlayer has to build them from what is owned.
        // Otherwise isHeld could be true just because nobody had taken the talisman away.
        Me().weaponManager->ownWeapon.clear();
        Me().ShowPlayer(EnterNodeType::FromSave);
        EXPECT_EQ(item->isGet(), stays) << what;
        EXPECT_EQ(isHeld(), stays) << what;
        EXPECT_EQ(Find(talent)->station == GiftStation::Owned, stays) << what;
        // The cases share one player, so a talisman that stayed is given up and the talents are
        // loaded again before the next case. One that is gone already needs neither.
        if (!item->isGet()) continue;
        item->Forget(), Begin();
    }
}

// The first level gives sword and talisman, and may be left before it was ever saved.
TEST_F(GiftTest, WhatIsOwnedLiesInTheBag) {
    auto sword = PropEntity::GetEntity(20004);
    ASSERT_TRUE(sword->isGet());
    // Takes away far more than the bag can hold of it, so that the sword is owned but missing
    // there. The first Load must put it back, and the second must not add another.
    BagManager::ConsumeItem(sword, 99);
    Me().weaponManager->Load(Me(), false);
    EXPECT_EQ(BagManager::GetBagItemNum(20004), 1);
    Me().weaponManager->Load(Me(), false);
    EXPECT_EQ(BagManager::GetBagItemNum(20004), 1);
}

TEST_F(GiftTest, QuietStepsMakeTheSwordAloneStronger) {
    Talents().StudyGift(Find(15015));
    auto growth = [](int weapon) {
        return Talents().GetGrowAtt(*Me().weaponManager->FindWeapon(weapon), {});
    };
    // The same talent is asked about two weapons: 0.05 for the sword, nothing for the talisman.
    EXPECT_FLOAT_EQ(growth(23001).meleeAtt, 0.05f);
    EXPECT_EQ(growth(23014).meleeAtt, 0);
}

TEST_F(GiftTest, OnlyAssassinationsGivePills) {
    Me().pillCount = 0;
    auto ends = [](TimeLineType type) {
        // The monster is an empty Ref, so whoever listens must decide by the type and do without
        // the monster.
        EventCenter::Dispatch(Events::MonsterEndTimeLine, Ref<IMonster>(), type);
    };
    ends(TimeLineType::Ass);
    EXPECT_EQ(Me().pillCount, 0) << "not learned yet";
    Talents().StudyGift(Find(15013));
    ends(TimeLineType::Exc);
    EXPECT_EQ(Me().pillCount, 0);
    // Nine in a row, to run against the upper bound: the count has to stop at exactly
    // MaxPillCount.
    for (int i = 0; i < 9; i++) ends(TimeLineType::Ass);
    EXPECT_EQ(Me().pillCount, Me().MaxPillCount());
}

TEST_F(GiftTest, TellsWhetherAnythingCanBePaidFor) {
    EXPECT_FALSE(Talents().GetGiftCanLearnState());
    MoneyInfo::OwnMoney(MoneyType::Chakras, 200);
    EXPECT_TRUE(Talents().GetGiftCanLearnState());
}
