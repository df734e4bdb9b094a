#include "PlayerTest.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/player/weapons/GameWeaponManager.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"

using Project::Data::WeaponSaveData;

struct WeaponTest : PlayerTest {
    static GameWeaponManager& Hands() { return *Me().weaponManager; }
    static std::vector<WeaponSaveData> Rows(int id) {
        return DataMgr::Instance().GetSqlService<WeaponSaveData>().WhereList(
            [=](auto& row) { return row.weaponID == id; });
    }
    static std::vector<int> Slots() {
        std::vector<int> ids;
        for (auto& slot : WeaponManager::weaponEquipSlots) ids.push_back(slot.weaponID);
        return ids;
    }
};

TEST_F(WeaponTest, WhoBeginsHasASwordAndATalisman) {
    EXPECT_EQ(Slots(), (std::vector{23001, 0, 0, 0}));
    EXPECT_EQ(BagManager::GetBagItemNum(20004), 1);
    EXPECT_EQ(Me().currentWeapon->weaponID, 23001);
    EXPECT_EQ(Hands().ownWeapon.size(), 2u);
    Me().WeaponQuickChange();
    EXPECT_EQ(Me().currentWeapon->weaponID, 23014);
    EXPECT_TRUE(Me().ContainStation(Station::WeaponChanging));
    Wait(0.4f);
    EXPECT_FALSE(Me().ContainStation(Station::WeaponChanging));
    Me().WeaponQuickChange();
    EXPECT_EQ(Me().currentWeapon->weaponID, 23001);

    Hands().Load(Me(), false);
    EXPECT_EQ(BagManager::GetBagItemNum(20004), 1) << "only once";
    EXPECT_EQ(Slots(), (std::vector{23001, 0, 0, 0}));

    // A game was killed when it was put away.
    WeaponManager::Find(23001)->UnEquipWeapon();
    WeaponManager::Init({});
    EXPECT_EQ(Slots(), (std::vector{0, 0, 0, 0}));
    Hands().Load(Me(), false);
    EXPECT_EQ(Slots(), (std::vector{23001, 0, 0, 0}));
}

TEST_F(WeaponTest, SwordsAreCarriedInFourSlots) {
    for (int id : {23002, 23003, 23004}) EXPECT_TRUE(WeaponManager::EquipWeapon(id));
    EXPECT_FALSE(WeaponManager::EquipWeapon(23005)) << "all are taken";
    EXPECT_FALSE(WeaponManager::EquipWeapon(9)) << "no such weapon";
    for (auto [index, id] : {std::pair{4, 23005}, {-1, 23005}, {1, 9}})
        EXPECT_FALSE(WeaponManager::ChangeEquipWeapon(index, id));
    EXPECT_EQ(Slots(), (std::vector{23001, 23002, 23003, 23004}));

    int changes = 0;
    EventCenter::Register(Events::OnChangeEquipWeapon, [&] { changes++; });
    EXPECT_TRUE(WeaponManager::ChangeEquipWeapon(1, 23005));
    EXPECT_EQ(Slots(), (std::vector{23001, 23005, 23003, 23004}));
    EXPECT_EQ(changes, 1);
    auto former = WeaponManager::Find(23002);
    EXPECT_FALSE(former->isEquip);
    EXPECT_EQ(std::pair(former->equipIndex, former->lastEquipIndex), std::pair(-1, 1));
    ASSERT_EQ(Rows(23002).size(), 1u);
    EXPECT_EQ(Rows(23002)[0].equipIndex, -1);

    // After a restart; one row was written by a build with more slots.
    DataMgr::Instance().GetSqlService<WeaponSaveData>().Insert({0, 23006, 0, 3, 5});
    WeaponManager::Init({});
    EXPECT_EQ(Slots(), (std::vector{23001, 23005, 23003, 23004}));
    EXPECT_EQ(WeaponManager::Find(23006)->level, 3);
}

TEST_F(WeaponTest, ForgingAddsWhatItsLevelsGive) {
    auto sword = Hands().FindWeapon(23001);
    auto entity = WeaponManager::Find(23001);
    auto& parts = WeaponManager::weaponAllPartDataDic[23001];
    ASSERT_GE(parts.size(), 2u);
    for (size_t i = 1; i < parts.size(); i++) EXPECT_LT(parts[i - 1].data.level, parts[i].data.level);
    EventCenter::Register(Events::OnWeaponUpgrade,
                          [](int id, int levels) { Me().WeaponUpgrade(id, levels); });

    float plain = sword->weaponAttribute.meleeAtt;
    WeaponManager::UpgradeWeapon(23001, 2);
    EXPECT_EQ(entity->level, 2);
    EXPECT_EQ(Rows(23001)[0].level, 2);
    EXPECT_FLOAT_EQ(sword->weaponAttribute.meleeAtt,
                    plain + parts[0].attribute.meleeAtt + parts[1].attribute.meleeAtt);
    EXPECT_GT(float(sword->weaponAttribute.meleeAtt), plain);
    WeaponManager::UpgradeWeapon(23001, 100);  // of a damaged save
    EXPECT_FALSE(WeaponManager::GetWeaponEnoughUpGradeStatus());

    entity->ResetLevel();
    EXPECT_EQ(float(sword->weaponAttribute.meleeAtt), plain);
    EXPECT_FALSE(WeaponManager::GetWeaponEnoughUpGradeStatus()) << "that costs souls";
    EXPECT_EQ(WeaponManager::GetAttName(*sword, "meleeAtt"), Language::GetContent("230001"));
    EXPECT_EQ(WeaponManager::GetAttName(*sword, "gunAtt"), "");
}

TEST_F(WeaponTest, WhatIsFoundInALevelCanBeHeldThere) {
    std::vector<int> got;
    Hands().OnGetNewWeapon.Add([&](int id) { got.push_back(id); });
    WeaponManager::Find(23002)->GetReward(1, RewardFlag::None);
    Hands().OnGetWeapon(23002);
    Hands().OnGetWeapon(9);
    EXPECT_EQ(got, std::vector{23002}) << "once, and only what there is";
    EXPECT_TRUE(WeaponManager::Find(23002)->isGet());
    EXPECT_EQ(Me().currentWeapon->weaponID, 23001) << "the hands keep what they hold";

    WeaponManager::Find(23015)->GetReward(1, RewardFlag::None);
    Hands().Init(23001, 23015);
    EXPECT_EQ(Hands().cPaperWeapon->weaponID, 23015) << "found on another night";
    Me().RemvoveSlotWeapon(23015);

    Me().ChangeWeapon(Hands().FindWeapon(23014));
    Me().RemvoveSlotWeapon(23014);
    EXPECT_EQ(Me().currentWeapon, Hands().defualtWeapon) << "no other talisman is left";
    Hands().Init(23003, -1);
    EXPECT_EQ(Hands().cSwordWeapon->weaponID, 23001) << "one that isn't carried stays at home";
    EXPECT_EQ(Hands().cPaperWeapon->weaponID, 23014);
    Hands().Init(23001, 23016);
    EXPECT_EQ(Hands().cPaperWeapon->weaponID, 23014) << "nor does one that he doesn't own";
}

TEST_F(WeaponTest, ATalismanIsPaidForWhenItLeavesTheHand) {
    Stand({5, 0, -8});
    Me().WeaponQuickChange();
    Wait(0.5f);
    int tips = 0;
    EventCenter::Register(Events::ShowTextTip, [&](TextTipType tip) { tips += tip == TextTipType::Energy; });
    auto tap = [] {
        Me().AttackBtnDown();
        Me().AttackBtnUp();
    };
    Me().energy = 30;
    tap();
    EXPECT_EQ(Me().energy, 30);
    tap();
    EXPECT_EQ(tips, 1) << "what the first one will cost can't be spent again";
    Wait(0.35f);
    EXPECT_LT(Me().energy, 13);
    Wait(1);
    EXPECT_FALSE(Me().ContainStation(Station::WaitingAttack));
    tap();
    EXPECT_EQ(tips, 2);

    Me().energy = 100;
    tap();
    Wait(0.07f);
    Me().Dodge();
    Wait(0.6f);
    EXPECT_EQ(Me().energy, 100) << "a dodge keeps the paper";
}
