#include "PlayerTest.h"
#include "framework/core/loading/Loading.h"

TEST_F(PlayerTest, WhoFallsWhileGettingUpStaysDown) {
    Me().PlayWeakUp(nullptr);
    Wait(1);
    Me().OnHurt(Blow(500));
    Wait(1.5f);
    EXPECT_FALSE(Me().currentWeapon->sceneObject().activeSelf());
    EXPECT_TRUE(Me().ContainStation(Station::Death));
    WakeUp();
    EXPECT_TRUE(Me().currentWeapon->sceneObject().activeSelf());
    EXPECT_EQ(Me().station(), Station());
}

TEST_F(PlayerTest, NothingStaysBeforeTheEyesOfWhoIsGone) {
    Me().RunLogical(RunLogicalName::Flash, {"0"});
    Wait(0.1f);
    EXPECT_TRUE(Loading::isOpen("PlayerFlash"));
    World::Destroy(Me().sceneObject());
    Wait(0.1f);
    EXPECT_FALSE(Loading::isOpen("PlayerFlash"));
}
