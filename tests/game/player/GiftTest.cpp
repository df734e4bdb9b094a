#include "ArmsTest.h"
#include "framework/core/values/ExtendLists.h"
#include "game/data/DataMgr.h"
#include "game/player/gifts/GiftCtrl.h"
#include "game/progression/MoneyInfo.h"

using namespace GameGift;

struct GiftTest : ArmsTest {
    static GiftCtrl& Talents() { return *BattleController::GetCtrl<GiftCtrl>(); }
    static void Begin() {
        Talents().OnRestart(EnterNodeType::Restart);
        Talents().initGift->BeginAction();
    }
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
    for (auto& one : std::vector(Talents().gift)) Talents().StudyGift(one);
    EXPECT_EQ(Me().maxHp, health + 20);
    EXPECT_TRUE(Me().canCharge);
    EXPECT_EQ(Me().faqiCount, 1);
    EXPECT_FLOAT_EQ(Me().MSRang, 0.5f);
    EXPECT_FLOAT_EQ(Me().dodgeGodTimeAdd, 0.15f);
    for (int talisman : {23015, 23016, 23017})
        EXPECT_TRUE(
            ExtendUtil::Contains(Me().weaponManager->ownWeapon, Me().weaponManager->FindWeapon(talisman)));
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
    for (auto& one : Talents().gift)
        EXPECT_EQ(one->station, one == Talents().gift.front() ? GiftStation::Running : GiftStation::Locked);
}

TEST_F(GiftTest, QuietStepsMakeTheSwordAloneStronger) {
    Talents().StudyGift(Find(15015));
    auto growth = [](int weapon) {
        return Talents().GetGrowAtt(*Me().weaponManager->FindWeapon(weapon), {});
    };
    EXPECT_FLOAT_EQ(growth(23001).meleeAtt, 0.05f);
    EXPECT_EQ(growth(23014).meleeAtt, 0);
}

TEST_F(GiftTest, OnlyAssassinationsGivePills) {
    Me().pillCount = 0;
    auto ends = [](TimeLineType type) {
        EventCenter::Dispatch(Events::MonsterEndTimeLine, Ref<IMonster>(), type);
    };
    ends(TimeLineType::Ass);
    EXPECT_EQ(Me().pillCount, 0) << "not learned yet";
    Talents().StudyGift(Find(15013));
    ends(TimeLineType::Exc);
    EXPECT_EQ(Me().pillCount, 0);
    for (int i = 0; i < 9; i++) ends(TimeLineType::Ass);
    EXPECT_EQ(Me().pillCount, Me().MaxPillCount());
}

TEST_F(GiftTest, TellsWhetherAnythingCanBePaidFor) {
    EXPECT_FALSE(Talents().GetGiftCanLearnState());
    MoneyInfo::OwnMoney(MoneyType::Chakras, 200);
    EXPECT_TRUE(Talents().GetGiftCanLearnState());
}
