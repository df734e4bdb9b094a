#include "PlayerTest.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/ui/BlackMaskChange.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/player/body/PlayerHands.h"
#include "game/player/weapons/WeaponManager.h"

TEST_F(PlayerTest, StatesEndEachOtherByTheirRules) {
    auto rules = New<PlayerArgConfig>();
    rules->rejectStationConfig = {{Station::Running, {Station::Crouch}}, {Station::Hurt, {}}};
    rules->baseStationConfig = {{Station::MeleeAttack, {Station::WaitingAttack}},
                                {Station::WaitingAttack, {Station::Hurt}},
                                {Station::Hurt, {Station::MeleeAttack}}};  // leads back
    Me().argConfig = rules;
    EXPECT_TRUE(Me().ContainStation(Station(0)));
    EXPECT_FALSE(rules->GetRejectStation(Station::Hurt));

    std::vector<Station> ended;
    Me().onRemoveStation.Add([&](Station flag) { ended.push_back(flag); });
    EXPECT_TRUE(Me().AddStation(Station::Crouch));
    EXPECT_FALSE(Me().AddStation(Station::Crouch));
    EXPECT_TRUE(Me().AddStation(Station::Running));
    EXPECT_EQ(ended, std::vector{Station::Crouch});

    Me().AddStation(Station::WaitingAttack);
    Me().AddStation(Station::Hurt);
    EXPECT_FALSE(Me().RemoveStation(Station::MeleeAttack)) << "it was not there";
    EXPECT_EQ(ended, (std::vector{Station::Crouch, Station::Hurt, Station::WaitingAttack}))
        << "but what depends on it ends all the same";

    Me().AddStation(Station::Death);
    EXPECT_FALSE(Me().AddStation(Station::Story));
    EXPECT_TRUE(Me().AddStation(Station::GodState));
}

TEST_F(PlayerTest, StaminaIsSpentInFightsOnlyAndMustFillUpAgain) {
    int told = 0;
    Me().onStrengthChange.Add([&](float) { told++; });
    Me().ChangeStrength(-30);
    EXPECT_EQ(Me().strength, Me().maxStrength);
    EXPECT_EQ(told, 0);

    Fight(true);
    Me().ChangeStrength(-1000);
    EXPECT_EQ(Me().strength, 0);
    EXPECT_TRUE(Me().ContainStation(Station::Weak));
    TextTipType tip{};
    EventCenter::Register(Events::ShowTextTip, [&](TextTipType type) { tip = type; });
    Me().Dodge();
    EXPECT_FALSE(Me().ContainStation(Station::Dodge));
    EXPECT_EQ(tip, TextTipType::Strength);
    Me().StartRun();
    EXPECT_FALSE(Me().IsRun);

    Wait(2);
    EXPECT_GT(Me().strength, 0);
    EXPECT_TRUE(Me().ContainStation(Station::Weak)) << "a part of it is not enough";
    Fight(false);
    EXPECT_EQ(Me().strength, Me().maxStrength) << "the end of a fight gives all back";
    EXPECT_FALSE(Me().ContainStation(Station::Weak));
}

TEST_F(PlayerTest, ArtifactsChangeTheMost) {
    auto& worn = *Me().faqiCtrl;
    auto wear = [] { EventCenter::Dispatch(Events::OnChangeFaqi); };
    worn.faqiAddMaxHp = 0.5f;
    wear();
    EXPECT_EQ(Me().maxHp, 150);
    EXPECT_EQ(Me().hp, 150);
    worn.faqiMaxHp = 40;
    worn.faqiMaxMp = 5000;
    worn.faqiHealCount = 2;
    wear();
    EXPECT_EQ(Me().hp, 40);
    EXPECT_EQ(Me().energy, 10) << "never less than that";
    EXPECT_EQ(Me().pillCount, 3) << "the first one ever brings a pill";
    Me().faqiCtrl = New<FaqiCtrl>();
    wear();
    EXPECT_EQ(Me().maxHp, 100);
    EXPECT_EQ(Me().hp, 40);
    EXPECT_EQ(Me().pillCount, 2);
    Me().faqiCtrl->faqiHealCount = 2;
    wear();
    EXPECT_EQ(Me().pillCount, 3) << "put on again it holds what was in it";
}

TEST_F(PlayerTest, FeetGoAsFastAsTheyShould) {
    Stand({5, 0, -8});
    float walked = Walk({0, 0.2f}, 1).z;  // however far the stick is pushed
    EXPECT_NEAR(walked, 2.6f, 0.35f);
    EXPECT_NEAR(Walk({-1, 0}, 1).x, -2.6f, 0.35f);

    Me().StartMove(EInputType::UI);
    Me().Movement({0, -1}, EInputType::UI);
    Wait(0.2f);
    Me().StartRun();
    EXPECT_FALSE(Me().IsRun) << "nobody runs backwards";
    Me().StopMove();
    Stand({5, 0, -8});
    float ran = Walk({0, 1}, 1, true).z;
    EXPECT_GT(ran, walked * 1.4f);
    EXPECT_FALSE(Me().IsRun) << "the run ends with the walk";

    Stand({5, 0, -8});
    Me().StandOrSquat();
    EXPECT_LT(Walk({0, 1}, 1).z, walked * 0.6f);
}

TEST_F(PlayerTest, StepsSwayTheHeadAndAFallBendsTheKnees) {
    auto lowest = [](float seconds) {
        float low = 0;
        for (; seconds > 0; seconds -= 0.02f) {
            Wait(0.02f);
            low = std::min(low, Me().gait()->head->localPosition().y);
        }
        return low;
    };
    Stand({5, 0, -8});
    Me().StartMove(EInputType::UI);
    Me().Movement({0, 1}, EInputType::UI);
    float walking = lowest(1);
    EXPECT_LT(walking, -0.005f);
    EXPECT_GT(walking, -0.02f) << "nobody shall feel sick";
    Me().StopMove();
    Wait(0.5f);
    EXPECT_NEAR(Me().gait()->head->localPosition().Length(), 0, 0.001f);

    Stand({5, 1, -8});
    EXPECT_LT(lowest(1), -0.04f);
    Wait(0.5f);
    EXPECT_NEAR(Me().gait()->head->localPosition().y, 0, 0.001f);
}

TEST_F(PlayerTest, WhoIsBelowSomethingLowStaysDown) {
    Stand({0, 0, 1.8f});
    EXPECT_LT(Walk({0, 1}, 1).z, 1) << "standing it is no way through";
    Me().StandOrSquat();
    Wait(0.5f);
    EXPECT_GT(Walk({0, 1}, 1.5f).z, 1);
    EXPECT_FALSE(Me().canStand);
    Me().StandOrSquat();
    EXPECT_TRUE(Me().isSquat);
    Fight(true);
    Me().Dodge();
    EXPECT_FALSE(Me().ContainStation(Station::Dodge));
    EXPECT_EQ(Me().strength, Me().maxStrength);
    Walk({0, 1}, 3);
    EXPECT_TRUE(Me().canStand);
    Me().StandOrSquat();
    EXPECT_FALSE(Me().isSquat);
}

TEST_F(PlayerTest, MonstersSeeLessOfWhoCrouches) {
    float heights[2];
    for (float& highest : heights) {
        highest = 0;
        for (auto& point : Me().CheckPoins()) {
            EXPECT_TRUE(point->isSenserable());
            highest = std::max(highest, point->targetPoint().y);
        }
        Me().StandOrSquat();
    }
    EXPECT_GT(heights[1], 0.3f);
    EXPECT_GT(heights[0], heights[1] * 1.5f);
    EXPECT_FALSE(Me().crouchSensorPoints[0]->isSenserable()) << "it stands again";
}

TEST_F(PlayerTest, ADodgeLeavesItsPlaceToTheBlow) {
    Stand({0, 0, -7});
    Vector3 from = Me().transform().position();
    Me().faqiCtrl->faqiPerfectDodge = true;
    int perfect = 0;
    EventCenter::Register(Events::PerfectDodge, [&] { perfect++; });

    Me().Dodge();
    EXPECT_TRUE(Me().ContainStation(Station::Dodge));
    Me().Dodge();  // one at a time
    Wait(0.05f);
    ASSERT_EQ(Me().PlayerParts.size(), 2u);
    Me().PlayerParts[0]->OnHurt(Blow(20));
    EXPECT_EQ(Me().hp, 100) << "no blow counts in the first moments";
    Me().PlayerParts[1]->OnHurt(Blow(20));
    EXPECT_EQ(perfect, 1);
    EXPECT_EQ(Me().PlayerParts.size(), 1u);

    Wait(0.6f);
    EXPECT_FALSE(Me().ContainStation(Station::Dodge));
    EXPECT_NEAR((Me().transform().position() - from).z, -2.16f, 0.05f) << "without a stick it goes back";
    Me().PlayerParts[0]->OnHurt(Blow(20));
    EXPECT_EQ(Me().hp, 80);
}

TEST_F(PlayerTest, APillHealsOnceItIsDrunk) {
    Me().ChangeHp(-70);
    Me().UsePill();
    Wait(1);
    EXPECT_TRUE(Me().ContainStation(Station::UsePill));
    Me().Dodge();
    EXPECT_FALSE(Me().ContainStation(Station::UsePill));
    Wait(2);
    EXPECT_EQ(Me().hp, 30);
    EXPECT_EQ(Me().pillCount, 2);

    Me().faqiCtrl->faqiHealRate = 0.2f;
    Me().UsePill();
    Wait(1.7f);
    EXPECT_EQ(Me().hp, 70);
    EXPECT_EQ(Me().pillCount, 1);
    Wait(0.5f);
    EXPECT_FALSE(Me().ContainStation(Station::UsePill));
    EXPECT_EQ(Me().cameraFllowTrans, Me().currentWeapon->cameraPoint);
}

TEST_F(PlayerTest, DeathAndWhatHoldsItOff) {
    Me().faqiCtrl->faqiDeathCount = 1;
    Me().OnHurt(Blow(500));
    EXPECT_EQ(Me().hp, 1);
    Me().RefeshAttribute();
    int deaths = 0;
    EventCenter::Register(Events::OnPlayerDeath, [&] { deaths++; });
    Me().OnHurt(Blow(500));
    EXPECT_EQ(deaths, 1) << "it helps once";
    Me().OnHurt(1, 0);
    EXPECT_EQ(Me().hp, 0);
    EXPECT_EQ(deaths, 1);
    EXPECT_TRUE(Me().ContainStation(Station::Death));
    WakeUp();
    EXPECT_EQ(Me().hp, 100);
    EXPECT_GT(Walk({1, 0}, 0.5f).x, 0.3f);
}

TEST_F(PlayerTest, WhoDiesAtAWallSeesTheRoom) {
    // Where walls stand around him, in degrees from where he looks.
    for (std::vector<float> sides : {std::vector<float>{}, {0}, {45}, {90}, {0, -90}, {0, 90}}) {
        SCOPED_TRACE(testing::PrintToString(sides));
        Stand({5, 0, -6});
        auto& walls = SceneObject::Create("Walls");
        walls.transform().position(Me().transform().position());
        walls.transform().rotation(Me().transform().rotation());
        for (float side : sides) {
            auto& wall = SceneObject::Create("Wall", &walls);
            wall.transform().localRotation(Quaternion::Euler(0, side, 0));
            auto& board = wall.AddComponent<BoxCollider>();
            board.center = {0, 1.5f, 0.47f};
            board.size = {2, 3, 0.3f};
        }
        Wait(0.05f);
        Me().OnHurt(Blow(500));
        Wait(2.3f);
        auto& eye = Me().evCamera->transform();
        EXPECT_LT(eye.position().y, 0.6f) << "he lies";
        EXPECT_TRUE(Physics::OverlapSphere(eye.position(), 0.08f, MaskLayer::obstacal).empty());
        RaycastHit board;
        EXPECT_FALSE(Physics::Raycast({eye.position(), eye.forward()}, 0.9f, board, MaskLayer::obstacal));
        World::Destroy(walls);
        WakeUp();
    }
}

TEST_F(PlayerTest, NobodySurvivesSomePlaces) {
    auto& pit = SceneObject::Create("Pit");
    pit.transform().position({5, 0, -8});
    pit.AddComponent<BoxCollider>().isTrigger = true;
    pit.AddComponent<PlayerDeadTrigger>();
    Stand({5, 0, -6});
    EXPECT_TRUE(Me().IsAlive());
    SpecialBuffCtrl::buffDatas = {{1}, {2}, {3}, {4, 60, true}};  // one gets up where one fell
    Walk({0, -1}, 0.8f);
    EXPECT_FALSE(Me().IsAlive());
    ASSERT_TRUE(Until([] { return Me().station() == Station(); }, 15));
    EXPECT_GT(Me().transform().position().z, -7.3f) << "but not within";

    // A scene that has him there may yet bring him back.
    for (bool bringsBack : {true, false}) {
        Stand({5, 0, -6});
        Me().FillUp();
        Me().inTimeline = true;
        Stand({5, 0, -8});
        EXPECT_TRUE(Me().IsAlive());
        if (bringsBack) Stand({5, 0, -6});
        Me().inTimeline = false;
        Me().playerAtt.PlayerHurtK = FloatField(-0.25f);  // who feels blows less
        Wait(0.1f);
        EXPECT_EQ(Me().IsAlive(), bringsBack);
    }
}

TEST_F(PlayerTest, WhoIsHeldTwiceWalksWhenBothLetHimGo) {
    for (auto who : {Keeper::Scene, Keeper::Drag}) Me().hands->TakeBody(who);
    for (auto who : {Keeper::Scene, Keeper::Drag}) {
        EXPECT_FALSE(Me().characterController->enabled());
        Me().hands->GiveBody(who);
    }
    EXPECT_GT(Walk({1, 0}, 0.5f).x, 0.3f);
}

// What held the player when he died lets him go.
TEST_F(PlayerTest, WhoDiesDraggedCanWalkWhenHeRises) {
    auto& hook = SceneObject::Create("Hook");
    hook.transform().position({5, 1, 2});
    for (bool isHeldBefore : {true, false}) {
        Stand({5, 0, 0});
        SpecialBuffCtrl::buffDatas = {{1}, {2}, {3}, {4, 60, true}};
        if (isHeldBefore) Me().StartDragMove(hook.transform(), {5, 0, 4});
        Me().OnHurt(Blow(500));
        if (!isHeldBefore) Me().StartDragMove(hook.transform(), {5, 0, 4});
        Wait(0.3f);
        Me().EndDragMove();
        ASSERT_TRUE(Until([] { return Me().station() == Station(); }, 15));
        EXPECT_GT(Walk({1, 0}, 0.5f).x, 0.5f) << isHeldBefore;
    }
}

TEST_F(PlayerTest, WhatIsSavedComesBack) {
    Me().OnHurt(Blow(12.5f));
    Me().Save();
    EXPECT_EQ(SaveStore::Read("Player"), "87.5|100|100|1|12.5|0");
    Me().wounds->hurtCount = 0;
    Me().wounds->hurtDamage = 0;
    Me().ShowPlayer(EnterNodeType::FromSave);
    EXPECT_EQ(Me().hp, 100) << "one always comes whole";
    EXPECT_EQ(Me().wounds->hurtCount, 1);
    EXPECT_EQ(Me().wounds->hurtDamage, 12.5f);

    // What is left in a gourd that he has taken off, also for who has drunk from it since
    auto wear = [](int draughts) {
        Me().faqiCtrl->faqiHealCount = draughts;
        EventCenter::Dispatch(Events::OnChangeFaqi);
    };
    wear(2);
    Me().FillUp();
    wear(0);
    Me().Save();
    wear(2);
    Me().pillCount = 0;
    wear(0);
    Me().ShowPlayer(EnterNodeType::FromSave);
    EXPECT_EQ(Me().pillCount, 2);
    wear(2);
    EXPECT_EQ(Me().pillCount, 4);

    // Of the run
    for (auto& [text, fires, deaths, pills] : std::vector<std::tuple<const char*, int, int, int>>{
             {"0|3|1", 0, 3, 1}, {"7", 7, 0, 0}, {"", 0, 0, 0}, {"x|2", 0, 2, 0}}) {
        SaveFileStore::SetString(SaveStore::savePath, {}, text, {});
        auto level = New<PlayerCtrl>();
        level->StartBattle(EnterNodeType::FromSave);
        level->ExitBattle(OutGameStation::Break);
        EXPECT_EQ(std::tuple(level->fireCount, level->deathCount, level->makeAlchemyCount),
                  std::tuple(fires, deaths, pills))
            << text;
    }
}

TEST_F(PlayerTest, TheViewTurnsNoFurtherThanANeck) {
    Me().Turn({30, 500});
    EXPECT_NEAR(Me().cameraRoot->forward().y, std::sin(60 * toRadians), 0.01f);
    Me().Turn({0, -500});
    EXPECT_NEAR(Me().cameraRoot->forward().y, -std::sin(60 * toRadians), 0.01f);
    EXPECT_NEAR(Me().transform().localEulerAngles().y, 30, 0.01f);

    Setting::controllerSetting.gyro.isOpen = true;
    Device::gyroscopeEnabled(true);
    Device::SetGyroscopeRate({0, -1, 0});
    Wait(0.1f);
    EXPECT_NEAR(Me().transform().localEulerAngles().y, 36, 0.1f) << "a device that is turned turns the view";
    Device::SetGyroscopeRate({});
    Me().Turn({-6, 0});
}

TEST_F(PlayerTest, MonstersPushAndDrag) {
    Stand({5, 0, 0});
    Me().AddImpact({0, -1, 0}, 3);
    Wait(0.1f);
    EXPECT_GT(Me().transform().position().y, 0.1f) << "a push down lifts";
    Wait(2);
    Stand({5, 0, 0});
    Me().AddImpact({0, 0, 1}, 4);
    Wait(0.02f);
    Walk({1, 0}, 0.2f);
    EXPECT_LT(Me().transform().position().x, 5.1f) << "meanwhile nobody walks";
    Wait(1);
    EXPECT_NEAR(Me().transform().position().z, 0.8f, 0.25f);

    auto& claw = SceneObject::Create("Claw");
    claw.transform().position({5, 1, 2});
    Me().StartDragMove(claw.transform(), {5, 0, 4});
    Vector3 before = Me().transform().position();
    claw.transform().position({4, 2, 2});
    Wait(0.1f);
    EXPECT_EQ(Me().transform().position(), before + Vector3(-1, 1, 0));
    Me().EndDragMove();
    Wait(1);
    EXPECT_NEAR(Me().transform().position().y, 0, 0.03f);

    Me().StartDragMove(claw.transform(), {5, 0, 4});
    World::Destroy(claw);
    EXPECT_LT(Walk({0, -1}, 0.5f).z, -0.5f) << "nobody hangs on something that is gone";
}

TEST_F(PlayerTest, SlowMotionIsForTheOthers) {
    Vector3 gone[2];
    for (bool slow : {false, true}) {
        TimeHelper::timeScale(slow ? 0.2f : 1);
        Stand({5, 0, -8});
        Stand({5, 3, -8});
        gone[slow] = Walk({0, 1}, 0.3f);
    }
    EXPECT_LT(gone[0].y, -0.5f);
    EXPECT_NEAR((gone[1] - gone[0]).Length(), 0, 0.02f);
    TimeHelper::timeScale(1);
}

TEST_F(PlayerTest, WhatComesIntoTheSlotComesIntoTheHand) {
    int first = Me().currentWeapon->weaponID;
    auto other =
        ExtendUtil::Find(Me().weaponManager->weaponList, [&](auto& one) { return one->weaponID != first; });
    ASSERT_TRUE(other);
    Me().UsePill();
    EXPECT_TRUE(WeaponManager::ChangeEquipWeapon(0, other->weaponID));
    EXPECT_EQ(Me().currentWeapon, other);
    EXPECT_FALSE(Me().ContainStation(Station::UsePill)) << "a hand holds one thing";
    EXPECT_TRUE(other->sceneObject().activeInHierarchy());
    EXPECT_TRUE(WeaponManager::ChangeEquipWeapon(1, first));
    EXPECT_EQ(Me().currentWeapon, other) << "another slot is none of its business";

    Me().WeaponQuickChange();
    EXPECT_TRUE(WeaponManager::ChangeEquipWeapon(0, 23003));
    EXPECT_EQ(Me().currentWeapon->weaponID, 23014) << "the talisman stays";
    Me().WeaponQuickChange();
    EXPECT_EQ(Me().currentWeapon->weaponID, 23003) << "the sword that he left isn't carried any more";
}

TEST_F(PlayerTest, AWonLevelGoesDarkBeforeItsResult) {
    auto level = New<PlayerCtrl>();
    auto end = [&](bool result) {
        level->player = Ref<Player>(Me());
        BattleController::ctrlProcedure()->isResult = true;
        level->OnTaskResult(result);
        Pin<RunTimeAction>(level->endAction)->BeginAction();
    };
    auto isDark = [] { return BlackMaskChange::Instance->sceneObject().activeSelf(); };
    auto top = [] { return UIController::currentUI()->m_winName; };

    end(true);
    Me().OnHurt(Blow(500));
    EXPECT_EQ(Me().hp, 100) << "it can't be lost any more";
    Wait(2.5f);
    EXPECT_TRUE(isDark());
    level->ExitBattle(OutGameStation::Break);
    Wait(1);
    EXPECT_EQ(top(), "GameUI") << "who leaves meanwhile is told nothing";

    end(true);
    Wait(4);
    EXPECT_EQ(top(), "SuccessUI");
    EXPECT_FALSE(isDark());
    EXPECT_FALSE(level->player->sceneObject().activeSelf());

    end(false);
    Wait(0.5f);
    EXPECT_EQ(top(), "FailUI") << "at once";
}
