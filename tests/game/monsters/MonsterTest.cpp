#include "MonsterTest.h"

#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "framework/core/events/EventKeys.h"
#include "framework/kit/AudioManager.h"
#include "game/data/SaveStore.h"
#include "game/monsters/skills/Hazards.h"
#include "game/monsters/skills/RemoteAttack.h"
#include "game/monsters/skills/StrikeSkills.h"
#include "game/player/PlayerDamage.h"
#include "game/props/finds/DropCtrl.h"

// What it knows of the player goes up and down by what it can see, and at the end it is back on its round.
TEST_F(MonsterTest, NoticesHuntsLosesSearchesAndGoesHome) {
    Stand({0, 0, -9});
    auto& monster = Call("ManBody -5.5 4.5 Parallel");
    monster.skillCtrl()->ClearSkill();  // with which it would run after him and find him again
    ASSERT_TRUE(Within(2, [&] { return monster.ContainStation(MonsterStation::Paraller); }));
    Vector3 from = monster.transform().position();
    Wait(2);
    EXPECT_GT((monster.transform().position() - from).Length(), 1);
    EXPECT_EQ(monster.fightState(), FightState::Normal);

    // A glimpse only makes it wonder.
    auto before = [&](float metres) {
        return monster.transform().position() + monster.transform().forward() * metres;
    };
    Stand(before(5));
    ASSERT_TRUE(Within(1, [&] { return monster.fightState() == FightState::Alert; }));
    Stand({0, 0, -9});
    ASSERT_TRUE(Within(1, [&] { return monster.fightState() == FightState::Normal; }));

    Stand(before(5));
    ASSERT_TRUE(Within(3, [&] { return monster.fightState() == FightState::Fight; }));
    ASSERT_TRUE(Within(4, [&] { return bool(monster.behavior<Chase>()); }));
    Stand({6, 0, -9});
    ASSERT_TRUE(
        Within(monster.data().lostplayerTime + 1, [&] { return monster.fightState() == FightState::Alert; }));
    EXPECT_TRUE(monster.behavior<CheckTarget>());
    Stand({-7, 0, 14});
    ASSERT_TRUE(Within(30, [&] { return monster.ContainStation(MonsterStation::CheckLook); }));
    ASSERT_TRUE(Within(8, [&] { return monster.ContainStation(MonsterStation::ResetToBorn); }));
    EXPECT_EQ(monster.fightState(), FightState::Normal);
    Stand({-7.5f, 0, -12});
    ASSERT_TRUE(Within(40, [&] { return monster.ContainStation(MonsterStation::Paraller); }));
    EXPECT_TRUE(monster.behavior<Parallel>());
    EXPECT_EQ(faults, std::vector<std::string>());
}

// Who shows himself for an instant to one that looks for him doesn't leave it standing there.
TEST_F(MonsterTest, AGlimpseWhileItSearchesDoesNotKeepIt) {
    for (std::string kind : {"ManBody", "WomanBody", "QingBody", "WaterMonkey", "FlyHead"}) {
        SCOPED_TRACE(kind);
        Stand({0, 0, 2});
        auto& monster = Call(kind + " 3 10 Parallel");
        monster.skillCtrl()->ClearSkill();
        monster.Chase(true);
        ASSERT_TRUE(Within(5, [&] { return bool(monster.behavior<Chase>()); }));
        Stand({7, 0, -11.5f});
        ASSERT_TRUE(Within(20, [&] { return monster.fightState() == FightState::Alert; }));
        Stand({-7, 0, 14});
        ASSERT_TRUE(Within(30, [&] { return monster.ContainStation(MonsterStation::CheckLook); }));
        Wait(1);
        Stand(monster.transform().position() + monster.transform().forward() * 6.5f);
        Wait(0.5f);
        Stand({-7, 0, 14});
        EXPECT_TRUE(Within(60, [&] { return bool(monster.behavior<Parallel>()); }));
        monster.editorData.creator->DestroyMonster();
    }
}

static void CloseTheGap() {
    auto& door = SceneObject::Create("Door");
    door.transform().position({0, 1, 0});
    door.AddComponent<NavObstacle>().size = {4, 3, 0.3f};
    door.AddComponent<BoxCollider>().size = {4, 4, 0.1f};
    MonsterTest::Wait(1);
}

// Whoever leans on a door that they can't open is near enough for their blows.
TEST_F(MonsterTest, NobodyStrikesThroughAClosedDoor) {
    CloseTheGap();
    for (std::string who : {"ManBody 0 8", "EliteWaterMonkey 4 8", "LiuSon 0 8"}) {
        Stand({0, 0, 3});
        auto& monster = Call(who);
        monster.Chase(false);
        Wait(0.5f);
        Stand({0, 0, -0.4f});
        Me().FillUp();
        float health = Me().hp;
        Wait(13);
        EXPECT_EQ(Me().hp, health) << who;
        monster.editorData.creator->DestroyMonster();
    }
}

// Nor do those who fight there already, with all that they can do.
TEST_F(MonsterTest, WhoFightsBeyondAWallHurtsNobody) {
    CloseTheGap();
    for (std::string who : {"KillFishMan", "EliteQingBody", "LiuSon", "BlackNoCommon", "WhiteNoCommon",
                            "EliteWaterMonkey", "GhostLiu", "GhostLiu2", "PaperSelf", "FlyHead"}) {
        Stand({0, 0, 4}, 180);
        auto& monster = Call(who + " 0 1.2");
        monster.Chase(false);
        ASSERT_TRUE(Within(6, [&] { return monster.isFighting(); })) << who;
        for (Vector3 place :
             {Vector3{-3, 0, 0.8f}, {0, 0, 0.8f}, {0.7f, 0, 0.8f}, {5, 0, 4.5f}, {-5, 0, 6}}) {
            monster.FlashToPoint(place);
            Stand({place.x, 0, -0.5f});
            Me().FillUp();
            float health = Me().hp;
            Wait(5);
            EXPECT_EQ(Me().hp, health) << who << " from " << place.x << " " << place.z;
            EXPECT_NEAR(Me().transform().position().z, -0.5f, 0.1f) << who << " pushes him";
            EXPECT_GT(monster.transform().position().z, 0) << who;
        }
        // Badly hurt, some take another form, and push who is near.
        auto creator = monster.editorData.creator;
        monster.FlashToPoint({0, 0, 0.8f});
        Stand({0, 0, -0.5f});
        State::Do("HurtMonster", std::to_string(creator->id) + " " + std::to_string(monster.maxHp() * 0.6f));
        Wait(3);
        EXPECT_NEAR(Me().transform().position().z, -0.5f, 0.1f) << who << " changes";
        creator->DestroyMonster();
    }
}

// A door falls shut before it, and its hand may reach through. All that it sends, calls up or cries then
// stays on its side, also for who walks about behind the door.
TEST_F(MonsterTest, NothingIsSentThroughAClosedDoor) {
    std::set<std::string> tried;
    for (auto& kind : Kinds()) {
        Stand({0, 0, 4}, 180);
        auto& monster = Call(kind + " 0 1.2");
        for (auto& skill : std::vector(monster.skillCtrl()->allSkill())) {
            if (!skill.As<RemoteAttack>() || !tried.insert(skill->name()).second) continue;
            SCOPED_TRACE(skill->name());
            Stand({0, 0, -0.6f});
            State::Do("LetStrike", std::to_string(monster.creatorId()) + " " + skill->name() + " 1.4");
            ASSERT_TRUE(Within(2, [&] { return monster.skillCtrl()->isBusy(); }));
            auto& door = SceneObject::Create("Door");
            door.transform().position({0, 1, 0});
            door.AddComponent<BoxCollider>().size = {4, 4, 0.1f};
            Wait(4);
            EXPECT_NEAR(Me().transform().position().z, -0.6f, 0.1f);
            Me().StartMove(EInputType::UI);
            for (float way : {1.0f, -1.0f, -1.0f, 1.0f}) {
                Me().Movement({way, 0}, EInputType::UI);
                Wait(0.8f);
            }
            Me().StopMove();
            EXPECT_EQ(Me().hp, Me().maxHp);
            EXPECT_EQ(Me().energy, Me().maxEnergy);
            World::Destroy(door);
            Me().FillUp();
        }
        monster.editorData.creator->DestroyMonster();
    }
    EXPECT_GT(tried.size(), 15u);
}

// Over what he can look over she screams at him and winds her threads. Against a wall she tries nothing.
TEST_F(MonsterTest, OnlyWhatHidesHimKeepsOffWhatIsSentFromAfar) {
    Stand({-6, 0, 3}, 0);
    auto& monster = Call("GhostLiu2 -6 8 Idle");
    for (float height : {1.6f, 2.5f}) {
        auto& between = SceneObject::Create("Between");
        between.transform().position({-6, height / 2, 5});
        between.AddComponent<BoxCollider>().size = {3, height, 0.3f};
        Wait(0.1f);
        for (auto& skill : std::vector(monster.skillCtrl()->allSkill()))
            if (auto sent = skill.As<RemoteAttack>()) {
                EXPECT_EQ(sent->isWanted(), height < 2) << sent->name() << " over " << height;
            }
        State::Do("LetStrike", std::to_string(monster.creatorId()) + " GL2RoarHit 5");
        Wait(2);
        EXPECT_EQ(Me().energy == Me().maxEnergy, height > 2);
        World::Destroy(between);
        Stand({-6, 0, 3}, 0);
        Me().FillUp();
    }
}

// He may go around what lies between them for as long as he likes, also around what blows go over.
TEST_F(MonsterTest, WhatKeepsBlowsOffIsNoShelterFromFog) {
    Stand({-6, 0, 4}, 0);
    auto& warden = Call("EliteQingBody -6 6 Idle");
    auto sends = [&] {
        auto& skills = warden.skillCtrl()->allSkill();
        return std::any_of(skills.begin(), skills.end(), [](auto& skill) {
            auto sent = skill.template As<RemoteAttack>();
            return sent && sent->isWanted();
        });
    };
    Wait(0.1f);
    EXPECT_FALSE(sends()) << "he strikes";
    for (float height : {0.8f, 1.6f}) {  // a well, a horse
        auto& between = SceneObject::Create("Between");
        between.transform().position({-6, height / 2, 5});
        between.AddComponent<BoxCollider>().size = {3, height, 0.3f};
        between.AddComponent<NavObstacle>().size = {3, height, 0.3f};
        EXPECT_TRUE(Within(2, sends)) << height;
        World::Destroy(between);
    }
}

// They stand around him, through the wall at his back, too.
TEST_F(MonsterTest, HerThreadsHurtNobodyBeyondTheWall) {
    Stand({-6, 0, 0.6f});
    auto& monster = Call("GhostLiu2 -6 6");
    State::Do("LetStrike", std::to_string(monster.creatorId()) + " GL2RedLinePrison 4");
    ASSERT_TRUE(Within(4, [] { return bool(World::FindComponent<CL2PrisonCenter>()); }));
    auto touch = [](const char* thread) {
        auto* wall = World::FindComponent<CL2PrisonCenter>()->transform().Find(thread);
        Stand(wall->TransformPoint({0, 0, 1.5f}) * Vector3{1, 0, 1});
        Wait(0.2f);
        return Me().hp < Me().maxHp;
    };
    EXPECT_FALSE(touch("Wall4"));
    EXPECT_TRUE(touch("Wall1"));
}

TEST_F(MonsterTest, OnlyWhatReachesToTheChestKeepsBlowsOff) {
    struct Thing {
        std::string name;
        Vector3 size;
        float aside;
        bool isCover;
    };
    const std::vector<Thing> things{{"wall", {3, 3, 0.2f}, 0, true},
                                    {"cupboard", {1, 1.35f, 0.4f}, 0, true},
                                    {"table", {2, 0.85f, 0.5f}, 0, false},
                                    {"post", {0.2f, 3, 0.2f}, 0, false},
                                    {"end of a wall", {2, 3, 0.2f}, 1.05f, false}};
    auto& monster = Call("ManBody 5 4");
    PlayerDamage blow;
    blow.monster = Ref<IMonster>(&monster);
    blow.damage = 1;
    Bounds before{{0, 0, 0.7f}, {1.5f, 3, 2}};
    for (auto& thing : things)
        for (bool crouches : {false, true}) {
            Stand({5, 0, 5.3f}, 180);
            if (Me().isSquat != crouches) Me().StandOrSquat();
            monster.FlashToPoint({5, 0, 4});
            monster.transform().eulerAngles({});
            auto& between = SceneObject::Create(thing.name);
            between.transform().position({5 + thing.aside, thing.size.y / 2, 4.65f});
            between.AddComponent<BoxCollider>().size = thing.size;
            Stage::Frame(0.001f);
            int expected = thing.isCover ? Hit::Nothing : Hit::OnPlayer;
            EXPECT_EQ(monster.HurtPlayer(blow, before, *monster.centerPoint, false, {}), expected)
                << thing.name << crouches;
            EXPECT_EQ(monster.HurtPlayer(blow, 2, monster.targetPoint(), {}), expected)
                << thing.name << crouches;
            World::Destroy(between);
        }
}

// His sword goes over a paper horse, their blows don't: they come around it, from wherever they began.
TEST_F(MonsterTest, WhoStandsBehindSomethingIsNotSafe) {
    auto& horse = Assets::Get<Template>("Kit/PaperHorse.prefab")->Instantiate();
    horse.transform().position({5, 0, 4.5f});
    horse.AddComponent<NavObstacle>().center = {0, 1, 0};
    horse.GetComponent<NavObstacle>()->size = {0.6f, 2, 1.9f};
    Wait(1);
    for (std::string who : {"ManBody", "EliteQingBody", "EliteWaterMonkey", "GhostLiu", "KillFishMan"})
        for (std::string from : {" 5.9 4.5", " 8 4.5"}) {
            Stand({4.35f, 0, 4.5f}, 90);
            auto& monster = Call(who + from + " Chase");
            Me().FillUp();
            EXPECT_TRUE(Within(15, [&] { return Me().hp < Me().maxHp; })) << who << from;
            monster.editorData.creator->DestroyMonster();
        }
}

// On steps nobody strikes over his head for ever: whoever begins a blow also reaches him.
TEST_F(MonsterTest, NobodyBeginsABlowFromTooHighOrTooLow) {
    for (std::string who : {"ManBody", "LiuSon", "WhiteNoCommon", "EliteWaterMonkey", "GhostLiu"}) {
        Stand({5, 0, 6}, 180);
        auto& monster = Call(who + " 5 4");
        monster.FlashToPoint({5, 0, 4});
        monster.transform().eulerAngles({});
        PlayerDamage blow;
        blow.monster = Ref<IMonster>(&monster);
        for (float rise : {-1.2f, -0.85f, -0.6f, 0.0f, 0.6f, 1.0f}) {
            Me().characterController->transform().position({5, rise, 5.5f});
            monster.MeasurePlayer();
            for (auto& skill : monster.skillCtrl()->allSkill()) {
                auto strike = skill.As<MeleeAttack>();
                if (!strike) continue;
                bool begins = strike->isOnAttackRange();
                EXPECT_TRUE(begins || rise != 0) << who << ' ' << skill->name();
                if (!begins) continue;
                EXPECT_EQ(monster.HurtPlayer(blow, strike->damageBounds,
                                             monster.GetPoint(strike->damagePoint), false, {}),
                          Hit::OnPlayer)
                    << who << ' ' << skill->name() << ' ' << rise;
            }
        }
        monster.editorData.creator->DestroyMonster();
    }
}

// Their blows don't reach him up there. They leave, and he can't kill them from safety.
TEST_F(MonsterTest, NobodyStrikesTheAirBelowATerrace) {
    auto& terrace = SceneObject::Create("Terrace");
    terrace.transform().position({4, 0.5f, 6});
    terrace.AddComponent<NavObstacle>().size = {2.2f, 5, 2.2f};
    terrace.AddComponent<BoxCollider>().size = {2, 1.2f, 2};
    Wait(1);
    Stand({4, 0, 1});
    auto& monster = Call("ManBody 0 10");
    monster.Chase(false);
    Wait(0.5f);
    Stand({4, 1.1f, 5.4f});
    EXPECT_FALSE(Within(13, [&] { return monster.ContainStation(MonsterStation::Attack); }));
}

// One hears who waits in the dark, that one was seen, and what became of it; a silent kill is silent.
TEST_F(MonsterTest, LetsHearWhatItIsAbout) {
    auto isHeard = [](const char* name) {
        return [=] {
            for (auto& voice : AudioManager::Sources())
                if (voice->status() == AudioSourceStatus::Playing && voice->GetCurPlayName() == name)
                    return true;
            return false;
        };
    };
    Stand({0, 0, -9});
    auto& convict = Call("ManBody 5 8");
    EXPECT_TRUE(Within(12, isHeard("Convict_idle")));
    convict.Chase(true);
    EXPECT_TRUE(Within(1, isHeard("Convict_notice")));
    State::Do("HurtMonster", std::to_string(convict.creatorId()) + " 9999");
    EXPECT_TRUE(Within(1, isHeard("Convict_death")));

    auto& bride = Call("WomanBody 5 8");
    Wait(0.5f);
    EventCenter::Dispatch(Events::MonsterTimeLine, Ref<IMonster>(bride), TimeLineType::Ass);
    Wait(0.5f);
    EventCenter::Dispatch(Events::MonsterEndTimeLine, Ref<IMonster>(bride), TimeLineType::Ass);
    Damage blow;
    blow.damage = 9999;
    bride.AssEnd(blow, 0);
    EXPECT_FALSE(bride.isAlive());
    EXPECT_FALSE(Within(1, isHeard("Bride_death")));
}

TEST_F(MonsterTest, WhoCreepsIsNotHeardAndWhoRunsIs) {
    Stand({0, 0, 8});
    auto& monster = Call("ManBody 0 11.5");  // it looks away
    Me().StandOrSquat();
    Wait(1);
    ASSERT_TRUE(Me().isSquat);
    Wait(2);
    EXPECT_EQ(monster.fightState(), FightState::Normal);
    Me().StandOrSquat();
    EXPECT_TRUE(Within(3, [&] { return monster.fightState() == FightState::Fight; }));
}

TEST_F(MonsterTest, FlagsChangeOnlyAsAWhole) {
    auto& monster = Call("ManBody 0 8");
    int told = 0;
    monster.onSwitchStation.Add([&] { told++; });
    using Flag = MonsterStation;
    EXPECT_TRUE(monster.AddStation(Flag::Attack));
    EXPECT_FALSE(monster.AddStation(Flag::Attack));
    EXPECT_FALSE(monster.RemoveStation(Flag::Attack | Flag::Wait));
    EXPECT_TRUE(monster.ContainStation(Flag::Attack));
    EXPECT_TRUE(monster.ContainStation({}));
    EXPECT_TRUE(monster.RemoveStation(Flag::Attack));
    EXPECT_EQ(told, 2);
}

TEST_F(MonsterTest, WalksItsPointsInOrder) {
    auto& monster = Call("ManBody 0 8");
    auto& creator = *monster.editorData.creator;
    auto round = [&](PatrolType type, int points, int steps) {
        creator.patrolPoint.clear();
        for (int i = 0; i < points; i++) {
            auto& point = SceneObject::Create("Point");
            point.transform().position({float(i), 0, 0});
            creator.patrolPoint.push_back(point.transform());
        }
        creator.patrolType = type;
        std::string order;
        for (int index = 0; steps--;) order += std::to_string(int(monster.GetPatrolPoint(index).x));
        return order;
    };
    EXPECT_EQ(round(PatrolType::Loop, 3, 7), "0120120");
    EXPECT_EQ(round(PatrolType::Pingpong, 3, 7), "0121012");
    EXPECT_EQ(round(PatrolType::Pingpong, 1, 3), "000");
    EXPECT_EQ(round(PatrolType::Random, 1, 3), "000");
    std::string chance = round(PatrolType::Random, 3, 20);
    for (size_t i = 1; i < chance.size(); i++) EXPECT_NE(chance[i], chance[i - 1]);
}

TEST_F(MonsterTest, MakesWayByRank) {
    auto& ctrl = Ctrl();
    for (int i = 51; i < 98; i++) EXPECT_EQ(ctrl.GetMonsterProperty(MonsterType::Normal), i);
    EXPECT_EQ(ctrl.GetMonsterProperty(MonsterType::Normal), 51);
    EXPECT_EQ(ctrl.GetMonsterProperty(MonsterType::Elite), 11);
    EXPECT_EQ(ctrl.GetMonsterProperty(MonsterType::Boss), 0);
}

TEST_F(MonsterTest, DiesOnceIsCountedAndComesBackWithThePlayer) {
    auto& monster = Call("ManBodyRed 0 11");
    Ref<MonsterCreator> creator = monster.editorData.creator;
    int deaths = 0, kills = AttackMonster::GetMonsterDeadCount({"ManBody"});
    Callback<const Ref<Monster>&, const Ref<MonsterPart>&, DeadType, const Damage&> count =
        [&](auto&, auto& part, DeadType type, auto&) { deaths += part && type == DeadType::Shot; };
    Monster::OnMonsterDead.Add(count);
    Damage blow;
    blow.damage = monster.maxHp() - 1;
    auto part = monster.FindPart(MonsterPartType::Head);
    ASSERT_TRUE(part);
    EXPECT_TRUE(part->OnHurt(Player::player, blow).isHead);
    EXPECT_FLOAT_EQ(monster.hp(), 1);
    EXPECT_EQ(monster.fightState(), FightState::Fight);
    blow.damage = 1;
    part->OnHurt(Player::player, blow);
    part->OnHurt(Player::player, blow);
    Monster::OnMonsterDead.Remove(count);
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(monster.hp(), 0);
    EXPECT_EQ(AttackMonster::GetMonsterDeadCount({"ManBody"}), kills + 1);
    EXPECT_EQ(AttackMonster::GetMonsterDeadCount({"ManBody2Red"}), kills + 1) << "a variant of it, too";
    EXPECT_EQ(creator->GetWriteDate(), "3");
    ASSERT_TRUE(Within(5, [&] { return creator->initStation == InitStation::Dead; }));

    Ctrl().OnPlayerDead();
    ASSERT_TRUE(Within(5, [&] { return creator->monster && creator->monster->isAlive(); }));
    EXPECT_EQ(creator->monster->hp(), creator->monster->maxHp());

    // One that is told to get up by the level is whole again, too, and nothing of its death goes on.
    auto& second = dynamic_cast<AttackMonster&>(*creator->monster);
    second.rongjieWaitSecond = 2;
    blow.damage = 100000;
    second.FindPart(MonsterPartType::Body)->OnHurt(Player::player, blow);
    Wait(1);
    creator->RunLogical({RunLogicalName::Reset});
    EXPECT_EQ(second.hp(), second.maxHp());
    Wait(4);
    EXPECT_TRUE(creator->monster == Ref<Monster>(&second) && second.isAlive());
}

// What waits for a death hears of it also when somebody ended it by a silent blow or an execution.
TEST_F(MonsterTest, AnEndByHandIsToldApart) {
    MonsterCreator &creator = *Call("ManBody 0 11").editorData.creator,
                   &other = *Call("ManBody 2 11").editorData.creator;
    creator.id = 5, other.id = 7;
    auto tells = [&](std::vector<std::string> how, std::vector<std::string> wanted) {
        return creator.TryPredicate(SendEventCondition::Dead, how, wanted);
    };
    EXPECT_FALSE(tells({}, {}));
    creator.RunLogical({RunLogicalName::Dead});
    EXPECT_TRUE(tells({}, {}) && tells({}, {"5"}) && tells({"1"}, {"1"}) && tells({"1"}, {"1", "5"}));
    EXPECT_FALSE(tells({"1"}, {}) || tells({"1"}, {"5"}) || tells({}, {"1"}) || tells({}, {"5", "7"}));
    other.RunLogical({RunLogicalName::Dead});
    EXPECT_TRUE(tells({}, {"5", "7"}));
    EXPECT_FALSE(tells({"1"}, {"5", "7"}));

    int waited = 0;
    EachSpawner([&](const Json& spawner, int) {
        Json plain, byHand;
        for (auto& sender : spawner.value("eventSenders", Json::array())) {
            auto& condition = sender["eventConditionEditor"];
            if (condition["sendEventCondition"] != "Dead") continue;
            (condition.contains("args") ? byHand : plain).push_back(sender["sendEventID"]);
            waited++;
        }
        EXPECT_EQ(plain, byHand) << spawner["id"];
    });
    EXPECT_GT(waited, 10);
}

TEST_F(MonsterTest, DissolvesAndIsGone) {
    auto& monster = Call("ManBody 0 11");
    monster.rongjieWaitSecond = 0.5f;
    Ref<MonsterCreator> creator = monster.editorData.creator;
    creator->RunLogical({RunLogicalName::Dead});
    ASSERT_TRUE(Within(8, [&] { return !creator->monster; }));
    EXPECT_EQ(creator->initStation, InitStation::DeadDestroy);
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(MonsterTest, WhoSleptSleepsAgainAfterAReset) {
    auto& sleeper = Call("ManBody 0 11 Idle 1");
    Wait(1);
    ASSERT_EQ(sleeper.idleStatus(), MonsterIdleStatus::Sleep);
    sleeper.editorData.creator->RunLogical({RunLogicalName::Reset});
    Wait(1);
    EXPECT_EQ(sleeper.idleStatus(), MonsterIdleStatus::Sleep);
}

TEST_F(MonsterTest, WhomAnEventTookAwayNeverComesBack) {
    Ref<MonsterCreator> creator = Call("ManBody 0 11").editorData.creator;
    creator->RunLogical({RunLogicalName::Destroy});
    BattleController::GetCtrl<MonsterCtrl>()->ResetMonster();  // the player died
    Wait(1);
    EXPECT_FALSE(creator->monster);
    creator->Save();
    creator->initStation = InitStation::Unload;
    creator->OnEnterBattle(EnterNodeType::FromSave);
    BattleController::GetCtrl<MonsterCtrl>()->ResetMonster();
    Wait(1);
    EXPECT_FALSE(creator->monster);
}

// The level takes it away while it still falls, or it is struck down from afar.
TEST_F(MonsterTest, LeavesWhatItHadHoweverItGoes) {
    for (bool isFar : {false, true}) {
        SCOPED_TRACE(isFar);
        auto& monster = Call("ManBody 0 11");
        Ref<MonsterCreator> creator = monster.editorData.creator;
        monster.editorData.dropId = 9;  // a herb for sure
        if (isFar) {
            monster.navmesh().enabled(false);
            creator->transform().position({0, 0, 60});
            Wait(0.1f);
        }
        Damage blow;
        blow.damage = 10000;
        monster.FindPart(MonsterPartType::Head)->OnHurt(Player::player, blow);
        if (!isFar) creator->RunLogical({RunLogicalName::Destroy});
        Ref<DropBag> bag;
        EXPECT_TRUE(Within(4, [&] { return bool(bag = World::FindComponent<DropBag>()); }));
        if (bag) World::DestroyNow(bag->sceneObject());
    }
}

TEST_F(MonsterTest, WhatItHadIsSavedOnceAlsoWhileItFalls) {
    auto kept = New<DropCtrl>();
    BattleController::ctrlProcedure()->AppendCtrl(kept);
    auto saved = [&] {
        kept->Save();
        return SaveStore::Read(DropCtrl::saveKey).value_or("");
    };
    constexpr int herb = 9, souls = 12;
    for (auto [drop, lies] : {std::pair{herb, true}, {souls, false}}) {
        auto& monster = Call("ManBody 0 11");
        monster.editorData.dropId = drop;
        monster.editorData.matchInfo = {"key"};
        Damage blow;
        blow.damage = 10000;
        monster.FindPart(MonsterPartType::Head)->OnHurt(Player::player, blow);
        auto falls = saved();
        EXPECT_TRUE(falls.starts_with(std::to_string(drop) + "|") && falls.ends_with("|key")) << falls;
        EXPECT_EQ(monster.initStation(), InitStation::PreDead);
        ASSERT_TRUE(Within(4, [&] { return monster.initStation() == InitStation::Dead; }));
        Wait(0.5f);
        EXPECT_EQ(saved().empty(), !lies) << saved();
        EXPECT_EQ(saved().find('_'), std::string::npos) << "there twice";
        for (auto& bag : std::vector(kept->drops)) World::DestroyNow(bag->sceneObject());
    }
}

TEST_F(MonsterTest, WhoIsSetBackAnswersAnew) {
    State::Do("Monster", "ManBody 0 11");
    Ref<MonsterCreator> creator = MonsterCreator::creatList.back();
    constexpr int leaves = 77;
    creator->eventRecivers = {
        {.eventID = leaves, .count = 0, .responseModels = {{false, RunLogicalName::Hide, {}}}}};
    ASSERT_TRUE(Within(5, [&] { return creator->monster && creator->monster->isAlive(); }));
    auto answers = [&] {
        creator->monster->sceneObject().SetActive(true);
        EventTools::SendEvent(leaves, "", {});
        return !creator->monster->sceneObject().activeSelf();
    };
    EXPECT_TRUE(answers());
    EXPECT_FALSE(answers());
    creator->RunLogical({RunLogicalName::Reset});
    EXPECT_TRUE(answers());
}

TEST_F(MonsterTest, WhoIsStruckDownFallsRestsAndStandsAgainWhole) {
    Stand({7, 0, -11});
    Assets::Get<Template>("Kit/Steps.prefab")->Instantiate().transform().position({-5, 0, -8});
    const Vector3 open{0, 0, 8}, atTheWall{-5, 0, 0.6f}, onTheStair{-5, 0.5f, -9};
    for (std::string kind : {"ManBody", "WomanBody", "QingBody", "WaterMonkey", "FlyHead", "EliteQingBody",
                             "EliteWaterMonkey", "BlackNoCommon", "WhiteNoCommon"})
        for (auto& place : {open, atTheWall, onTheStair}) {
            SCOPED_TRACE(kind + " at " + std::to_string(place.z));
            auto& monster = Call(kind + " 0 11");
            monster.FlashToPoint(place);
            monster.transform().position(place);
            auto& head = *monster.transform().Find("Puppet/Body/Head");
            float height = head.position().y - place.y;
            Damage blow;
            blow.damage = 100000;
            blow.force = 5000;
            blow.dir = {0, 0, -1};
            auto& part = *monster.FindPart(MonsterPartType::Body);
            blow.hitPoint = part.transform().position();
            part.OnHurt(Player::player, blow);
            auto limbs = monster.ragdoll->sceneObject().GetComponentsInChildren<RigidBody>();
            auto where = [&](const Ref<RigidBody>& limb) {
                Vector3 middle = limb->sceneObject().GetComponent<Collider>()->center;
                return limb->transform().TransformPoint(middle) - place;
            };
            ASSERT_TRUE(Within(3, [&] {
                for (auto& limb : limbs) EXPECT_LT(where(limb).y, height + 0.6f) << limb->sceneObject().name;
                return head.position().y - place.y < height / 2;
            }));
            Wait(3);
            std::vector<Vector3> lie;
            for (auto& limb : limbs) {
                lie.push_back(where(limb));
                EXPECT_LT(std::hypot(lie.back().x, lie.back().z), 2.2f) << limb->sceneObject().name;
                EXPECT_GT(lie.back().y, place.y ? -0.5f : 0) << limb->sceneObject().name << " sank";
                RaycastHit ground;
                EXPECT_TRUE(Physics::FindGround(place + lie.back(), 0.7f, ground))
                    << limb->sceneObject().name << " floats";
            }
            Wait(0.5f);
            for (size_t i = 0; i < lie.size(); i++) EXPECT_EQ(where(limbs[i]), lie[i]);

            auto& creator = *monster.editorData.creator;
            creator.RunLogical({RunLogicalName::Reset});
            Wait(0.5f);
            EXPECT_NEAR(head.position().y - monster.transform().position().y, height, 0.25f);
            creator.DestroyMonster();
        }
}

TEST_F(MonsterTest, ShownWhileItIsOnItsWayItStandsThere) {
    auto& creator = SceneObject::Create("Hidden").AddComponent<MonsterCreator>();
    creator.transform().position({0, 0, 9});
    creator.loadHide = true;
    creator.initStation = InitStation::Creat;
    creator.LoadModel();
    creator.RunLogical({RunLogicalName::Show});
    ASSERT_TRUE(Within(5, [&] { return creator.monster && creator.monster->isAlive(); }));
    EXPECT_TRUE(creator.monster->sceneObject().activeInHierarchy());
}

TEST_F(MonsterTest, WhoWasOnItsWayWhenTheGameEndedIsThereAfterwards) {
    for (bool waits : {false, true}) {  // for an event
        auto& creator = SceneObject::Create("Late").AddComponent<MonsterCreator>();
        creator.transform().position({0, 0, 9});
        creator.id = 990 + waits;
        creator.loadHide = waits;
        creator.initStation = InitStation::Creat;
        creator.Save();
        creator.initStation = InitStation::Unload;
        creator.OnEnterBattle(EnterNodeType::FromSave);
        creator.OnNodeEnter(*New<TaskNode>());
        ASSERT_TRUE(Within(5, [&] { return bool(creator.monster); }));
        EXPECT_EQ(creator.monster->isAlive(), !waits);
        EXPECT_EQ(creator.monster->sceneObject().activeInHierarchy(), !waits);
        World::Destroy(creator.sceneObject());
    }
}

TEST_F(MonsterTest, DecoysTakeBlowsBeforeTheBody) {
    auto& monster = Call("ManBody 0 8");
    Stand({0, 0, 6});
    PlayerDamage blow;
    blow.monster = Ref<IMonster>(&monster);
    blow.damage = 10;
    Vector3 at = Me().CenterPostion();
    float health = Me().hp;
    EXPECT_EQ(monster.HurtPlayer(blow, 0.5f, at, {}), 0);
    EXPECT_LT(Me().hp, health);
    EXPECT_EQ(monster.HurtPlayer(blow, 0.5f, at + Vector3{3, 0, 0}, {}), 2);

    // A box before its chest turns with it.
    Bounds before{{0, 0, 1}, {0.6f, 2, 1}};
    for (float heading : {0.0f, 90.0f, 200.0f}) {
        monster.transform().eulerAngles({0, heading, 0});
        monster.transform().position(Me().transform().position() - monster.transform().forward());
        EXPECT_EQ(monster.HurtPlayer(blow, before, *monster.centerPoint, false, {}), 0) << heading;
        monster.transform().eulerAngles({0, heading + 180, 0});
        EXPECT_EQ(monster.HurtPlayer(blow, before, *monster.centerPoint, false, {}), 2) << heading;
    }
}

// He may look at one of them, but not at all: those behind him take turns, and he hears each coming.
static std::vector<AttackMonster*> CallThree() {
    std::vector<AttackMonster*> all;
    for (auto* place : {"ManBody -1.5 9 Chase", "ManBody 1.5 9 Chase", "WomanBody 0 10 Chase"})
        all.push_back(&MonsterTest::Call(place));
    return all;
}

TEST_F(MonsterTest, BlowsFromBeforeComeOneAfterTheOther) {
    Stand({0, 0, 3});
    auto all = CallThree();
    std::vector<bool> strikesNow(all.size());
    int last = -100, strikes = 0;
    for (int frame = 0; frame < 1800; frame++) {
        Me().FillUp();
        Wait(1 / 30.0f);
        for (size_t i = 0; i < all.size(); i++) {
            bool now = all[i]->ContainStation(MonsterStation::Attack);
            if (now && !strikesNow[i]) {
                ASSERT_GE(frame - last, 20) << "the player can answer each";
                last = frame;
                strikes++;
            }
            strikesNow[i] = now;
        }
    }
    EXPECT_GT(strikes, 10);
}

// Those who circle get past each other, and don't step to and fro in each frame.
TEST_F(MonsterTest, NobodyTremblesInACrowd) {
    int trembles = 0;
    for (Vector2 stick : {Vector2{0, 0}, {1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}}) {
        Stand({0, 0, 3});
        struct Walker {
            Ref<AttackMonster> monster;
            Vector3 place, step;
            int turns = 0;  // each frame another one
        };
        std::vector<Walker> all;
        for (auto* place : {"ManBody -1 8 Chase", "ManBody 1 8 Chase", "ManBody 0 9 Chase"})
            all.push_back({&Call(place, 18072), {}, {}});
        Me().StartMove(EInputType::UI);
        for (int frame = 0; frame < 60 * 30; frame++) {
            Me().FillUp();
            Vector3 way = all[0].monster->transform().position() - Me().chasePoint();
            Me().transform().rotation(Quaternion::LookRotation(Flat(way)));
            Me().Movement(stick, EInputType::UI);
            Wait(1 / 30.0f);
            for (auto& [monster, place, last, turns] : all) {
                Vector3 now = monster->transform().position(), step = now - std::exchange(place, now);
                constexpr float seen = 0.02f;
                bool isBack = Vector3::Dot(step, std::exchange(last, step)) < -seen * seen;
                turns = isBack ? turns + 1 : 0;
                trembles += turns > 2;
            }
        }
        Me().StopMove();
        for (auto& walker : all) walker.monster->editorData.creator->DestroyMonster();
    }
    EXPECT_LT(trembles, 30) << "in six minutes";
}

TEST_F(MonsterTest, BlowsFromBehindComeOneAtATime) {
    Stand({0, 0, 3});
    auto all = CallThree();
    std::vector<int> strikes(all.size());
    std::vector<bool> strikesNow(all.size());
    for (int frame = 0; frame < 1800; frame++) {
        Me().FillUp();
        Wait(1 / 30.0f);
        Vector3 middle;
        for (auto* monster : all)
            middle = middle + monster->transform().position() * (1.0f / float(all.size()));
        Vector3 away = Me().transform().position() - middle;
        Me().transform().rotation(Quaternion::LookRotation(Flat(away)));
        int together = 0;
        for (size_t i = 0; i < all.size(); i++) {
            Vector3 way = all[i]->transform().position() - Me().transform().position();
            bool behind = Vector3::Angle(Me().transform().forward(), Flat(way)) > 90;
            bool now = all[i]->ContainStation(MonsterStation::Attack);
            strikes[i] += now && !strikesNow[i];
            together += (strikesNow[i] = now) && behind;
        }
        ASSERT_LE(together, 1) << frame;
    }
    for (int count : strikes) EXPECT_GT(count, 1) << "everybody has a turn";
}

// There is a fire in the straight way from the altar to the gap.
TEST_F(MonsterTest, ComesAroundAFire) {
    Stand({0, 0, 1.4f});
    auto& monster = Call("ManBody 0 9.5 Chase");
    float nearest = 100;
    ASSERT_TRUE(Within(12, [&] {
        Me().FillUp();
        Vector3 way = monster.transform().position() - Vector3{0, 0, 4.6f};
        nearest = std::min(nearest, std::hypot(way.x, way.z));
        return monster.toPlayerDistance() < 2;
    }));
    EXPECT_GT(nearest, 0.45f);
}

// The ground was made before any of it came.
TEST_F(MonsterTest, NobodyWalksThroughWhatTheLevelPlaces) {
    const Vector3 place{0, 0, 10}, aside{2, 0, 0};
    Vector3 end;
    ASSERT_TRUE(Navigation::IsFree(place - aside, place + aside, end));
    for (auto* model :
         {"YuYaoDiaoXiang", "Gong", "EarthGod", "Rest", "BeiZi", "CunBuGao", "FuHuoDengLongPoPo", "ZhuanPan",
          "YinYangJiGuan", "YinYangJiGuan2", "TeaTable", "EyeInk", "DoorJinJi"}) {
        auto& thing = Assets::Get<Template>("Props/Scene/" + std::string(model) + ".prefab")->Instantiate();
        thing.transform().position(place);
        Wait(0.5f);
        EXPECT_FALSE(Navigation::IsFree(place - aside, place + aside, end)) << model;
        World::DestroyNow(thing);
        Wait(0.5f);
    }
    EXPECT_TRUE(Navigation::IsFree(place - aside, place + aside, end)) << "they are gone";
}
