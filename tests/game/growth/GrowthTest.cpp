#include "../player/PlayerTest.h"
#include "framework/ui/CommonPopup.h"
#include "game/data/DataMgr.h"
#include "game/growth/GrowthClasses.h"
#include "game/growth/alchemy/AlchemyCtrl.h"
#include "game/growth/artifacts/Refinery.h"
#include "game/growth/forge/Forge.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"
#include "game/progression/MoneyInfo.h"

// What makes the player stronger, in the sample yard.
struct GrowthTest : PlayerTest {
    void SetUp() override {
        GameTest::SetUp();
        Run("PlayerSample", {AddKitClasses, AddScreenClasses, AddProgressionClasses, AddPlayerClasses,
                             AddGrowthClasses, Samples::AddPlayerSample});
        ASSERT_TRUE(Until([] { return Player::player && Player::player->hp > 0; }, 10));
        Begin();
        Wait(1);
    }
    static AlchemyCtrl& Furnace() { return *BattleController::GetCtrl<AlchemyCtrl>(); }
    static void Begin() {
        Furnace().OnRestart(EnterNodeType::FromSave);
        Furnace().initAlchemy->BeginAction();
    }
    static Ref<AlchemyEntity> Pill(int id) { return PropEntity::GetEntity(id).As<AlchemyEntity>(); }
    static void Take(int id) {
        auto item = BagManager::FindItem(id);
        item->entity->OnButtonInBag(item);
    }
    static void Grant(int id, int count) {
        PropEntity::GetEntity(id)->GetReward(float(count), RewardFlag::None);
    }
    static int Souls() { return MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count(); }
    static float Blow(const Weapon& weapon) {
        auto damage = Me().CreateDamage(weapon, {}, false);
        return damage.damage / (damage.isCrit ? float(Me().playerAtt.violentAttK) : 1);
    }
};

TEST_F(GrowthTest, APillWorksForItsTimeAndOnlyABetterOneTakesItsPlace) {
    Grant(20075, 2);
    Grant(20076, 1);
    Take(20076);
    EXPECT_EQ(Me().maxHp, 140);
    Take(20075);  // the weaker one stays in the bag
    EXPECT_TRUE(CommonPopup::isPopup);
    CommonPopup::Close();
    EXPECT_EQ(BagManager::GetBagItemNum(20075), 2);

    // It is in the save, and a record that says nothing sensible leaves its slot empty.
    Furnace().Save();
    auto saved = SaveStore::Read("DanYaoConfigs").value();
    for (auto& [text, health] : std::map<std::string, float>{{saved, 140.0f},
                                                             {"True", 100.0f},
                                                             {"|||True_50_4_9", 100.0f},
                                                             {"True_50_4_20076", 100.0f},
                                                             {"|||True_x_4_20076", 100.0f}}) {
        Furnace().ResterAlchemyBuff();
        SaveStore::Write("DanYaoConfigs", text, "");
        Begin();
        EXPECT_EQ(Me().maxHp, health) << text;
    }

    Furnace().ResterAlchemyBuff();
    Take(20075);
    Furnace().DanYaoBuffConfigs[AlchemyCtrl::QX - 1].time = 0.5f;
    EXPECT_EQ(Me().maxHp, 120);
    for (int i = 0; i < 60; i++) Wait(1 / 60.0f), Furnace().OnUpdate();
    EXPECT_EQ(Me().maxHp, 100);
}

TEST_F(GrowthTest, TheFurnaceTakesWhatItNeedsAndNoMorePillsComeThanCanBeCarried) {
    auto pill = Pill(20071);
    EXPECT_TRUE(pill->isKnown());
    EXPECT_FALSE(Pill(20075)->isKnown());
    EXPECT_EQ(Furnace().Make(pill, AlchemyCreatType::Single), 0);
    Grant(20102, 8);
    Grant(20106, 4);
    EXPECT_TRUE(Furnace().GetMakeAlchemyState());
    EXPECT_EQ(Furnace().Make(pill, AlchemyCreatType::Single), 1);
    Furnace().offered = pill;
    Furnace().OwnGroup(1);
    Furnace().OwnGroup(1);  // nothing is offered any more
    EXPECT_EQ(pill->bagCount(), 3);
    EXPECT_EQ(BagManager::GetBagItemNum(20102), 4);
    Grant(20071, 20);
    EXPECT_EQ(pill->bagCount(), pill->maxCount());
}

TEST_F(GrowthTest, TheForgeTellsWhatTheNextBlowDoesAndGivesBackWhatWasPaid) {
    auto sword = Me().weaponManager->cSwordWeapon;
    Grant(20073, 1);
    Take(20073);  // stronger by a tenth: that counts, too
    EXPECT_FALSE(Forge::Upgrade(sword->entity)) << "without souls";
    CommonPopup::Close();
    MoneyInfo::OwnMoney(MoneyType::Soul, 5000);
    float first = Blow(*sword);
    while (auto* next = Forge::Next(*sword->entity)) {
        float told = PlayerFigures::InFight(*sword, sword->weaponAttribute + next->attribute).meleeAtt;
        ASSERT_TRUE(Forge::Upgrade(sword->entity));
        Me().WeaponUpgrade(sword->weaponID, 1);  // as the level does
        EXPECT_FLOAT_EQ(Blow(*sword), told);
    }
    EXPECT_GT(Blow(*sword), first);
    EXPECT_EQ(Souls() + Forge::Refund(*sword->entity), 5000);
    sword->entity->ResetLevel();
    EXPECT_FLOAT_EQ(Blow(*sword), first);
    for (auto& [id, parts] : WeaponManager::weaponAllPartDataDic)
        for (auto& part : parts)
            EXPECT_EQ(part.data.costType, 2) << "souls come back, other currencies would not";
}

TEST_F(GrowthTest, WhatWasRefinedWaitsForTheChoice) {
    auto& artifacts = *FaqiCtrl::Get();
    artifacts.GetNewFaqi(PropEntity::GetEntity(20301).As<FaqiEntity>());
    auto bell = artifacts.GetAllFaqiIsGetted().front();
    auto text = [](FaqiItem& item) { return item.GetWriteDate(); };
    std::string before = text(*bell);
    EXPECT_FALSE(Refinery::PayWithSouls(*bell));
    CommonPopup::Close();
    EXPECT_FALSE(Refinery::Drawn());

    MoneyInfo::OwnMoney(MoneyType::Soul, 1000);
    int price = Refinery::Price(*bell);
    ASSERT_TRUE(Refinery::PayWithSouls(*bell));
    EXPECT_EQ(Souls(), 1000 - price);
    EXPECT_EQ(text(*bell), before);
    ASSERT_TRUE(Refinery::Drawn());
    Refinery::KeepOld();
    EXPECT_FALSE(Refinery::Drawn());
    EXPECT_EQ(text(*bell), before);

    ASSERT_TRUE(Refinery::PayWithSouls(*bell));
    std::string drawn = text(*Refinery::Drawn());
    Refinery::Keep(*Refinery::Drawn());
    EXPECT_EQ(text(*bell), drawn);
    EXPECT_FALSE(Refinery::Drawn());
}
