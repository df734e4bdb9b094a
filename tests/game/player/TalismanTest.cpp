#include "ArmsTest.h"
#include "game/player/weapons/WeaponFuAttackNor.h"
#include "game/player/weapons/WeaponPaper.h"

struct TalismanTest : ArmsTest {
    void SetUp() override {
        ArmsTest::SetUp();
        Take(23014);
    }
    static WeaponPaper& Paper() { return static_cast<WeaponPaper&>(*Me().currentWeapon); }
};

TEST_F(TalismanTest, AChargeCostsTwiceAndOnlyWhenItIsFull) {
    struct Case {
        bool learned;
        float energy, held;
        int charged;
        float cost;
    };
    int charged = 0;
    EventCenter::Register(Events::PaperCharge, [&](const Ref<Weapon>&) { charged++; });
    for (auto& [learned, energy, held, expected, cost] :
         {Case{true, 60, 0.2f, 0, 20}, Case{true, 60, 1.2f, 0, 20}, Case{true, 60, 2, 1, 40},
          Case{true, 22, 2, 0, 20}, Case{false, 60, 2, 0, 20}}) {
        charged = 0;
        Me().canCharge = learned;
        Me().energy = energy;
        Press(held);
        float atRelease = Me().energy;
        Wait(0.3f);
        EXPECT_EQ(charged, expected) << held << " s with " << energy;
        EXPECT_NEAR(atRelease - Me().energy, cost, 1.5f) << held << " s with " << energy;
        Wait(1);
        EXPECT_EQ(Paper().ReservedEnergy(), 0);
    }
    Me().canCharge = true;
    Me().energy = 60;
    Me().AttackBtnDown();
    Wait(2);
    EXPECT_EQ(Paper().ReservedEnergy(), 40);
    Me().Dodge();
    EXPECT_EQ(Paper().ReservedEnergy(), 0);
    Me().AttackBtnUp();
    Wait(1);
    EXPECT_GT(Me().energy, 59) << "a dodge keeps the paper";
}

TEST_F(TalismanTest, APressThatCameToNothingThrowsNoneLater) {
    Me().energy = 10;
    Me().AttackBtnDown();  // too little for one
    Me().energy = 60;
    Wait(1);
    Me().AttackBtnUp();
    Wait(0.5f);
    EXPECT_GE(Me().energy, 60);
    Me().WeaponQuickChange();
    Wait(0.6f);
    Me().AttackBtnDown();  // for the sword
    Wait(0.7f);
    Me().WeaponQuickChange();
    Wait(0.7f);
    Me().AttackBtnUp();
    Wait(0.5f);
    EXPECT_GE(Me().energy, 60);
}

// Each charged talisman reaches other places, and nobody twice.
TEST_F(TalismanTest, EachStrikesInItsOwnWay) {
    struct Case {
        int weapon;
        std::vector<Vector2> hit, spared;
        float Damage::*affliction;
    };
    std::vector<Case> cases{
        {23014, {{0, 1.5f}, {1, 3}, {0, 4.4f}}, {{2.5f, 2}, {0, 6}, {0, -1.5f}}, nullptr},
        {23015, {{0, 6}, {1.5f, 7}}, {{0, 1.5f - 4}, {5, 6}}, &Damage::fireValue},
        {23016, {{0, 2}, {1.5f, 3}, {-1.5f, 5}}, {{0, -2}, {4, 1}, {0, 8.5f}}, &Damage::iceValue},
        {23017, {{0, 3}, {-2.8f, 0.6f}, {0, -2.6f}}, {{6.5f, 3}, {0, 10}}, &Damage::electicValue}};
    Me().canCharge = true;
    for (auto& one : cases) {
        Stand({-5, 0, -9});
        Take(one.weapon);
        Me().energy = 100;
        std::vector<std::vector<Ref<StandInPart>>> hit, spared;
        for (auto& place : one.hit) hit.push_back(Put(place.x, place.y, 2));
        for (auto& place : one.spared) spared.push_back(Put(place.x, place.y, 2));
        Press(1.8f);
        Wait(2.5f);
        for (size_t i = 0; i < hit.size(); i++) {
            ASSERT_EQ(Blows(hit[i]), 1u) << one.weapon << ": " << i;
            auto& blow = hit[i][0]->taken.empty() ? hit[i][1]->taken[0] : hit[i][0]->taken[0];
            EXPECT_GE(blow.damage, 30) << "twice as much as thrown";
            EXPECT_GT(blow.dir.x * one.hit[i].x + blow.dir.z * one.hit[i].y, 0) << "away from the player";
            if (one.affliction) {
                EXPECT_GT(blow.*one.affliction, 0);
            }
        }
        for (size_t i = 0; i < spared.size(); i++) EXPECT_EQ(Blows(spared[i]), 0u) << one.weapon << ": " << i;
        for (auto& monster : monsters->all) World::Destroy(monster->sceneObject());
        monsters->all.clear();
        Wait(0.5f);
    }
}

TEST_F(TalismanTest, WithTheBellItFindsItsWayToTheNearestInSight) {
    auto beside = Put(1.4f, 6), asleep = Put(0, 0);
    for (bool tracks : {false, true}) {
        Me().faqiCtrl->faqiFuTrack = tracks;
        Me().energy = 100;
        Press(0.05f);
        Wait(1);
        EXPECT_EQ(Blows(beside), tracks ? 1u : 0u);
    }
}

// Whoever hears it burst comes; ice is no louder than a step.
TEST_F(TalismanTest, SomeAreHeardWhereTheyBurst) {
    for (auto [weapon, isHeard] : {std::pair{23014, true}, {23016, false}, {23017, true}}) {
        Take(weapon);
        Me().energy = 100;
        Put(0, 6);
        monsters->heard = 0;
        Press(0.05f);
        float loudest = 0;  // steps are heard, too
        for (int frame = 0; frame < 60; frame++) {
            Wait(1 / 60.0f);
            loudest = std::max(loudest, monsters->heard);
        }
        EXPECT_EQ(loudest > Me().argConfig->stepRange, isHeard) << weapon;
        for (auto& monster : monsters->all) World::Destroy(monster->sceneObject());
        monsters->all.clear();
    }
}

TEST_F(TalismanTest, ASheetCutsThroughMonstersUntilItMeetsAWall) {
    auto first = Put(0, 2, 3), second = Put(0, 4, 3);
    AssetLoad::LoadSceneObject<WeaponFuAttack>(
        "Agent/Player/Weapons/PiercingTalisman.prefab", {}, [](const Ref<WeaponFuAttack>& sheet) {
            sheet->transform().position(Me().transform().position() + Vector3{0, 1.2f, 0.5f});
            sheet->Fire(Me().transform().position() + Vector3{0, 1.2f, 9}, Me().currentWeapon);
        });
    Wait(2);
    EXPECT_EQ(Blows(first), 1u);
    EXPECT_EQ(Blows(second), 1u);
}
