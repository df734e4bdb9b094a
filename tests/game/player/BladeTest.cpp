#include "ArmsTest.h"

struct BladeTest : ArmsTest {};

// What one sees the blade pass is struck, whatever the machine.
TEST_F(BladeTest, ReachesAsFarAtAnyFrameRate) {
    struct Place {
        float right, ahead;
        bool isHit;
    };
    // The reach thus ends between 2.1 and 3.2 m ahead, and a body one metre behind stays
    // untouched.
    for (auto& [right, ahead, isHit] : {Place{0, 0.7f, true}, Place{0, 2.1f, true}, Place{0.5f, 1.3f, true},
                                        Place{-0.5f, 1.3f, true}, Place{0, 3.2f, false}, Place{0, -1, false}})
        for (float rate : {15, 60, 200}) {
            auto monster = Put(right, ahead);
            for (int swing = 0; swing < 3; swing++) {  // a whole chain
                Press(0.04f, 1 / rate);
                // With the press, a swing takes 5 frames at 15 a second, 18 at 60 and 64 at 200:
                // about 0.3 s each time.
                Frames(int(rate * 0.28f), 1 / rate);
            }
            Frames(int(rate), 1 / rate);
            EXPECT_EQ(Blows(monster), isHit ? 3u : 0u)
                << right << ", " << ahead << " at " << rate << " frames";
            World::Destroy(monster[0]->monster->sceneObject());
        }
}

TEST_F(BladeTest, AMonsterOfManyPartsIsHurtOnceASwing) {
    auto one = Put(-0.45f, 1.4f, 4), other = Put(0.45f, 1.4f, 4);
    std::vector<bool> alive;
    // Two calls are expected for the one swing, one for each monster and not for each of the eight
    // parts.
    EventCenter::Register(Events::HitMonster, [&](bool isAlive, const Ref<IMonsterPart>& part) {
        EXPECT_TRUE(part);
        alive.push_back(isAlive);
    });
    Press(0.05f);
    Wait(1);
    EXPECT_EQ(Blows(one), 1u);
    EXPECT_EQ(Blows(other), 1u);
    EXPECT_EQ(alive, std::vector(2, true));
}

TEST_F(BladeTest, AWallSavesWhoeverStandsBehindItAndNobodyBesideIt) {
    for (float side : {-1, 1})
        for (auto [beyondTheMiddle, isHit] : {std::pair{0.0f, true}, {0.3f, false}}) {
            auto monster = Put(0, 1.8f, 3);
            auto& wall = SceneObject::Create("Wall");
            // The wall is 1.2 m wide. Its middle 0.6 m aside puts its edge right before the middle
            // of the body, half of which stays open to the blade. At 0.3 m it overlaps by 0.3,
            // more than the body's half width of 0.2, and covers it.
            wall.transform().position(Me().transform().position() +
                                      Vector3{side * (0.6f - beyondTheMiddle), 1.5f, 0.8f});
            wall.AddComponent<BoxCollider>().size = {1.2f, 3, 0.4f};
            Press(0.05f);
            Wait(1);
            EXPECT_EQ(Blows(monster), isHit ? 1u : 0u) << side << ", " << beyondTheMiddle;
            World::Destroy(monster[0]->monster->sceneObject());
            World::Destroy(wall);
        }
}

// A closed leaf has room to move in its frame, and no blade fits there.
TEST_F(BladeTest, NoBladeFitsBesideAClosedDoor) {
    Vector3 before = Me().transform().position();
    auto& door = SceneObject::Create("Door");
    door.transform().position(before + Vector3{0, 1.2f, 0.6f});
    door.AddComponent<BoxCollider>().size = {1.18f, 2.4f, 0.08f};
    for (float side : {-1, 1}) {
        auto& post = SceneObject::Create("Post", &door);
        // The post's inner edge lies at 1.1 - 0.5 = 0.6 m and the leaf ends at 0.59, which leaves
        // a gap of one centimetre on either side.
        post.transform().localPosition({side * 1.1f, 0, 0});
        post.AddComponent<BoxCollider>().size = {1, 2.4f, 0.24f};
    }
    // Thirteen places from -0.6 to 0.6; the limit of 0.65 keeps rounding from dropping the last.
    for (float aside = -0.6f; aside < 0.65f; aside += 0.1f) {
        Stand(before + Vector3{aside, 0, 0});
        // Put counts from where the player stands, so it has to follow Stand. The body is then
        // straight ahead, beyond the door.
        auto monster = Put(0, 1.3f);
        for (int swing = 0; swing < 3; swing++) {
            Press(0.05f);
            Wait(0.3f);
        }
        Wait(1);
        EXPECT_EQ(Blows(monster), 0u) << aside;
        World::Destroy(monster[0]->monster->sceneObject());
    }
}

// Whoever mashes the button pays for each blow that lands, and for no other.
TEST_F(BladeTest, WhatIsPaidForLands) {
    Fight(true);
    auto monster = Put(0, 1.2f);
    int paid = 0;
    Me().onStrengthChange.Add([&](float change) {
        // Only a loss of exactly 14 counts as a paid blow. Every loss is made good at once, so
        // that strength can't run out during the 40 taps.
        paid += change == -14;
        if (change < 0) Me().strength = Me().maxStrength;
    });
    for (float rate : {15, 60, 200})
        for (float tapsASecond : {5, 6, 8, 10}) {
            // The same body serves all rounds, so both counts start again together.
            monster[0]->taken.clear(), paid = 0;
            for (int tap = 0; tap < 40; tap++) {
                // The button is down for 0.4 of each tap and up for 0.6: at 5 taps a second, 0.08
                // s and 0.12 s.
                Press(0.4f / tapsASecond, 1 / rate);
                Frames(int(std::lround(0.6f * rate / tapsASecond)), 1 / rate);
            }
            Frames(int(rate), 1 / rate);
            EXPECT_EQ(int(Blows(monster)), paid) << tapsASecond << " taps a second at " << rate << " frames";
            // 40 taps at 5 a second last 8 s and must bring more than 16 blows, that is more than
            // one every half second.
            EXPECT_GT(paid, int(40 / tapsASecond / 0.5f)) << "and they follow each other";
        }
}

TEST_F(BladeTest, TwoQuickTapsAreTwoBlows) {
    for (float rate : {15, 60, 200})
        for (int weapon : {23001, 23014}) {
            Take(weapon);
            Me().energy = Me().maxEnergy;
            auto monster = Put(0, 1.2f);
            // No frame passes between the first release and the second press, and at 15 frames a
            // second a whole tap is a single frame.
            for (int tap = 0; tap < 2; tap++) Press(0.07f, 1 / rate);
            Frames(int(rate * 1.2f), 1 / rate);
            EXPECT_EQ(Blows(monster), 2u) << weapon << " at " << rate << " frames";
            World::Destroy(monster[0]->monster->sceneObject());
        }
}

// What is pressed during a dodge comes after it.
TEST_F(BladeTest, ADodgeOnlyDodgesAndKeepsNoTap) {
    auto monster = Put(0, 1.2f);
    Me().AttackBtnDown();
    Me().Dodge();
    Me().AttackBtnUp();
    Wait(1);
    EXPECT_EQ(Blows(monster), 0u) << "it ends the blow that was drawn";
    Stand({-5, 0, -9});
    Me().Dodge();
    Wait(0.1f);
    // Both wishes fall within the dodge. The squat must not show at once, but 0.15 s later both it
    // and the attack must be there.
    Press(0.05f), Me().StandOrSquat();
    EXPECT_FALSE(Me().isSquat);
    Wait(0.15f);
    EXPECT_TRUE(Me().isSquat);
    EXPECT_TRUE(Me().ContainStation(Station::MeleeAttack));
}

TEST_F(BladeTest, TheArmDrawsBackInTheFrameOfThePress) {
    auto sword = Me().currentWeapon;
    Vector3 before = sword->firePoint->position();
    Me().AttackBtnDown();
    Stage::Frame(1 / 60.0f);
    Stage::Frame(1 / 60.0f);
    EXPECT_GT(Vector3::Distance(sword->firePoint->position(), before), 0.01f);
    // The body is put up only now, with the arm already drawn, so a blow can come only from
    // holding on or from the release.
    auto monster = Put(0, 1.2f);
    Wait(1);
    EXPECT_EQ(Blows(monster), 0u) << "it waits for the button";
    Me().AttackBtnUp();
    Wait(0.12f);
    EXPECT_EQ(Blows(monster), 1u) << "the blow is half done already";
}
