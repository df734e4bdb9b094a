#include "ArmsTest.h"

struct BladeTest : ArmsTest {};

// What one sees the blade pass is struck, whatever the machine.
TEST_F(BladeTest, ReachesAsFarAtAnyFrameRate) {
    struct Place {
        float right, ahead;
        bool isHit;
    };
    for (auto& [right, ahead, isHit] : {Place{0, 0.7f, true}, Place{0, 2.1f, true}, Place{0.5f, 1.3f, true},
                                        Place{-0.5f, 1.3f, true}, Place{0, 3.2f, false}, Place{0, -1, false}})
        for (float rate : {15, 60, 200}) {
            auto monster = Put(right, ahead);
            for (int swing = 0; swing < 3; swing++) {  // a whole chain
                Press(0.04f, 1 / rate);
                Frames(int(rate * 0.28f), 1 / rate);
            }
            Frames(int(rate), 1 / rate);
            EXPECT_EQ(Blows(monster), isHit ? 3u : 0u) << right << ", " << ahead << " at " << rate << " frames";
            World::Destroy(monster[0]->monster->sceneObject());
        }
}

TEST_F(BladeTest, AMonsterOfManyPartsIsHurtOnceASwing) {
    auto one = Put(-0.45f, 1.4f, 4), other = Put(0.45f, 1.4f, 4);
    std::vector<bool> alive;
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

TEST_F(BladeTest, ManyTapsAskForOneSwing) {
    Fight(true);
    Press(0.05f);
    Wait(0.2f);
    for (int i = 0; i < 4; i++) Press(0.01f);
    EXPECT_NEAR(Me().strength, Me().maxStrength - 40, 1);
}

TEST_F(BladeTest, TheArmDrawsBackInTheFrameOfThePress) {
    auto sword = Me().currentWeapon;
    Vector3 before = sword->firePoint->position();
    Me().AttackBtnDown();
    Stage::Frame(1 / 60.0f);
    Stage::Frame(1 / 60.0f);
    EXPECT_GT(Vector3::Distance(sword->firePoint->position(), before), 0.01f);
    auto monster = Put(0, 1.2f);
    Wait(1);
    EXPECT_EQ(Blows(monster), 0u) << "it waits for the button";
    Me().AttackBtnUp();
    Wait(0.12f);
    EXPECT_EQ(Blows(monster), 1u) << "the blow is half done already";
}
