#include "PlayerTest.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/player/scenes/TimelineCtrl.h"
#include "game/progression/MoneyInfo.h"

struct SceneTest : PlayerTest {
    Pin<TimelineCtrl> timelines;
    std::vector<TimeLineType> begun, ended;

    void SetUp() override {
        PlayerTest::SetUp();
        timelines = BattleController::GetCtrl<TimelineCtrl>();
        ASSERT_TRUE(timelines->timelineConfig);
        EventCenter::Register(Events::MonsterTimeLine,
                              [this](const Ref<IMonster>&, TimeLineType type) { begun.push_back(type); });
        EventCenter::Register(Events::MonsterEndTimeLine,
                              [this](const Ref<IMonster>&, TimeLineType type) { ended.push_back(type); });
    }
    StandInMonster& Puppet(float ahead = 2) {
        auto& monster = Monster(Me().transform().position() + Vector3{0, 0, ahead});
        monster.sceneObject().AddComponent<Animator>().enabled(false);  // it has no limbs to move
        return monster;
    }
    static void ExpectFree(const std::string& what) {
        EXPECT_FALSE(Me().inTimeline) << what;
        EXPECT_TRUE(Me().characterController->enabled()) << what;
        EXPECT_TRUE(Me().currentWeapon->sceneObject().activeSelf()) << what;
        EXPECT_EQ(Me().cameraFllowTrans, Me().currentWeapon->cameraPoint) << what;
        EXPECT_FALSE(Me().timelineModel->sceneObject().activeSelf()) << what;
        EXPECT_TRUE(UIController::canPhysiceback()) << what;
    }
};

TEST_F(SceneTest, ScenesTakeTheBodyAndGiveItBack) {
    struct Case {
        const char* name;
        void (PlayerScenes::*play)(const Ref<IMonster>&);
        Station flag;
        TimeLineType type;
        std::vector<std::string> told;
    };
    for (auto& [name, play, flag, type, told] : std::vector<Case>{
             {"silent blow", &PlayerScenes::AssMonster, Station::Ass, TimeLineType::Ass, {"Ass", "AssEnd"}},
             {"execution",
              &PlayerScenes::ExcuteMonster,
              Station::Excute,
              TimeLineType::Exc,
              {"Exc", "ExcEnd"}},
             {"grip", &PlayerScenes::GetoutMonster, Station::Excute, TimeLineType::GetOut, {}}}) {
        auto& monster = Puppet();
        Me().StandOrSquat();
        Wait(0.5f);
        begun.clear(), ended.clear();
        ((*Me().scenes).*play)(&monster);
        ((*Me().scenes).*play)(&monster);
        ASSERT_TRUE(Until([&] { return !begun.empty(); }, 3)) << name;
        EXPECT_EQ(begun, std::vector{type}) << name << ": one at a time";
        EXPECT_EQ(Me().station(), flag) << name;
        EXPECT_EQ(Me().cameraFllowTrans, Me().timelineModel->camerTrans) << name;
        Me().OnHurt(Blow(500));
        EXPECT_TRUE(Me().IsAlive()) << name << " protects";

        ASSERT_TRUE(Until([&] { return !Me().inTimeline; }, 6)) << name;
        EXPECT_EQ(ended, std::vector{type}) << name;
        EXPECT_EQ(monster.told, told) << name;
        ExpectFree(name);
        Wait(1);
        EXPECT_EQ(Me().station(), Station::Crouch) << name << ": who crouched does so again";
        Me().StandOrSquat();
        monster.life = InitStation::Dead;
    }
}

// Whoever else knelt at his feet is still there, or else the one who fell.
TEST_F(SceneTest, HeLooksAgainWhereHeDid) {
    struct Case {
        const char* name;
        void (PlayerScenes::*play)(const Ref<IMonster>&);
        bool dies;
        float heading, pitch;  // after he has looked at 20, 35
        float ahead = 2, other = 0;
    };
    auto eyes = [] { return Me().evCamera->transform().forward(); };
    auto& second = Monster({0, 0, 30});
    for (auto& [name, play, dies, heading, pitch, ahead, other] : std::vector<Case>{
             {"silent blow, with another one near", &PlayerScenes::AssMonster, true, 20, 35, 2, 4},
             {"execution, with another one near", &PlayerScenes::ExcuteMonster, true, 20, 35, 2, 4},
             {"execution, with another one far away", &PlayerScenes::ExcuteMonster, true, 0, 35, 2, 6},
             {"silent blow, and it lives", &PlayerScenes::AssMonster, false, 0, 35},
             {"execution, and it lives", &PlayerScenes::ExcuteMonster, false, 0, 0},
             {"grip", &PlayerScenes::GetoutMonster, false, 0, 35},
             {"grip from behind", &PlayerScenes::GetoutMonster, false, 180, 0, -2},
         })
        for (bool isBrokenOff : {false, true}) {
            SCOPED_TRACE(std::string(name) + (isBrokenOff ? ", broken off" : ""));
            Stand({5, 0, 0});
            Me().Turn({20, -35});
            auto& monster = Puppet(ahead);
            monster.dies = dies;
            second.distance = other;
            begun.clear();
            ((*Me().scenes).*play)(&monster);
            ASSERT_TRUE(Until([&] { return !begun.empty(); }, 3));
            Wait(0.1f);
            if (isBrokenOff) World::Destroy(World::FindComponent<TimelineController>()->sceneObject());
            Vector3 last;
            for (; Me().inTimeline; Wait(1 / 60.0f)) last = eyes();
            Wait(1 / 60.0f);
            EXPECT_LT(Vector3::Angle(last, eyes()), 15) << "it doesn't jump";
            Me().Turn({10, 5});  // his own hand counts meanwhile
            Wait(0.5f);
            Vector3 wanted = Quaternion::Euler(pitch - 5, heading + 10, 0) * Vector3{0, 0, 1};
            EXPECT_LT(Vector3::Angle(eyes(), wanted), 1);
            monster.life = InitStation::Dead;
        }
}

// Whoever drinks, or reaches for another weapon, has no hand in the middle of the scene.
TEST_F(SceneTest, AScenesHandsAreItsOwn) {
    auto& monster = Puppet();
    Me().ChangeHp(-50);
    Me().UsePill();
    Wait(0.5f);
    Me().scenes->GetoutMonster(&monster);
    ASSERT_TRUE(Until([&] { return !begun.empty(); }, 3));
    Me().WeaponQuickChange();
    for (; Me().inTimeline; Wait(0.05f)) {
        EXPECT_FALSE(Me().currentWeapon->sceneObject().activeSelf());
        EXPECT_EQ(Me().cameraFllowTrans, Me().timelineModel->camerTrans);
    }
    Wait(2);
    EXPECT_EQ(Me().hp, 50);
    EXPECT_EQ(Me().pillCount, 2);
    EXPECT_EQ(Me().currentWeapon->weaponID, 23014);
    ExpectFree("with the other weapon");
}

// The blade of a scene is the one that he carries.
TEST_F(SceneTest, TheSwordInScenesIsTheSwordInTheHand) {
    auto blade = [](Transform& hand) {
        return hand.Find("Arm/Sword/Blade")->sceneObject().GetComponent<MeshRenderer>();
    };
    for (int id : {23001, 23005}) {
        Me().GetWeapon(id);
        Me().ChangeWeapon(Me().weaponManager->FindWeapon(id));
        Me().ExcuteMonster(&Puppet());
        ASSERT_TRUE(Until([&] { return Me().timelineModel->weaponModel->activeInHierarchy(); }, 3));
        auto own = blade(Me().currentWeapon->transform());
        ASSERT_TRUE(own->material);
        EXPECT_EQ(blade(Me().timelineModel->weaponModel->transform())->material, own->material) << id;
        ASSERT_TRUE(Until([&] { return !Me().inTimeline; }, 6));
    }
}

TEST_F(SceneTest, NothingKeepsTheBodyInAScene) {
    auto& monster = Puppet();
    Me().ExcuteMonster(&monster);
    ASSERT_TRUE(Until([&] { return !begun.empty(); }, 3));
    World::Destroy(World::FindComponent<TimelineController>()->sceneObject());
    Wait(0.1f);
    EXPECT_EQ(monster.told.back(), "ExcEnd");
    ExpectFree("its timeline was destroyed");

    Me().ExcuteMonster(&monster);  // made anew
    ASSERT_TRUE(Until([&] { return begun.size() == 2; }, 3));
    World::Destroy(monster.sceneObject());
    ASSERT_TRUE(Until([&] { return !Me().inTimeline; }, 6));
    ExpectFree("the monster is gone");

    timelines->timelineConfig = nullptr;
    auto& other = Puppet();
    Me().AssMonster(&other);
    EXPECT_EQ(other.told, (std::vector<std::string>{"Ass", "AssEnd"}))
        << "without a scene it happens at once";
    ExpectFree("there is no scene");

    int over = 0;
    EXPECT_TRUE(Me().PlayStoryTimeline("nowhere", [&] { over++; }));
    EXPECT_EQ(over, 1);
    ExpectFree("there is no story");
}

TEST_F(SceneTest, ADeathCostsHalfTheSouls) {
    MoneyInfo::OwnMoney(MoneyType::Soul, 7);
    auto souls = MoneyInfo::GetMoneyEntity(MoneyType::Soul);
    auto blow = Blow(500);
    blow.monster = &Puppet();
    blow.excuteAnim = true;
    Me().OnHurt(blow);
    EXPECT_EQ(souls->count(), 4) << "also for who closes the game now";
    ASSERT_TRUE(Until([&] { return !begun.empty(); }, 3));
    EXPECT_EQ(begun, std::vector{TimeLineType::KillPlayer});
    WakeUp();
    EXPECT_EQ(souls->count(), 4);
    EXPECT_EQ(UIController::Get("DeadPopUI")->viewBase().As<DeadPopUI>()->countText->text, "3");
    EXPECT_EQ(Me().hp, Me().maxHp);
    ExpectFree("after a death");
    EXPECT_GT(Walk({1, 0}, 0.5f).x, 0.3f);

    // Blessed, one stands up where one fell, half alive, and keeps them.
    SpecialBuffCtrl::buffDatas = {{1}, {2}, {3}, {4, 60, true}};
    Me().OnHurt(1, 0);
    EXPECT_FALSE(begun.size() > 1) << "nobody did it";
    ASSERT_TRUE(Until([] { return Me().IsAlive(); }, 10));
    EXPECT_EQ(Me().hp, 50);
    ASSERT_TRUE(Until([] { return !Me().ContainStation(Station::Death); }, 3));
    Wait(2);
    EXPECT_TRUE(Me().ContainStation(Station::GodState)) << "he has time to step out from among them";
    ASSERT_TRUE(Until([] { return Me().station() == Station(); }, 6));
    EXPECT_EQ(souls->count(), 4);
    ExpectFree("after a blessing");
}

// One knows from the page what to do otherwise, also where no monster did it.
TEST_F(SceneTest, ThePageOfADeathNamesItsCause) {
    auto cause = [](const PlayerDamage& blow) {
        blow.monster ? Me().OnHurt(blow) : Me().OnHurt(1, 0, blow.cause);
        WakeUp();
        return UIController::Get("DeadPopUI")->viewBase().As<DeadPopUI>()->causeText->text;
    };
    auto blow = Blow(500);
    blow.monster = &Puppet();
    auto text = [&](const char* key) {
        return ExtendUtil::Format(Language::GetContent(key), {Language::GetContent(blow.monster->nameKey())});
    };
    for (auto [aside, key] : {std::pair{0.0f, "3187"}, {80.0f, "3187"}, {100.0f, "3183"}}) {
        Vector3 way = Quaternion::Euler(0, aside, 0) * Me().transform().forward();
        blow.monster->transform().position(Me().transform().position() + way * 2);
        EXPECT_EQ(cause(blow), text(key)) << aside;
    }
    PlayerDamage paper;
    paper.cause = "3189";
    EXPECT_EQ(cause(paper), Language::GetContent("3189"));
}

TEST_F(SceneTest, SourcesAddToThePlayerAndToItsBlows) {
    struct Source : BattleSystem, IAttributeSource {
        AttributeHelper::Split GetAttribute() const override {
            AttributeHelper::Split split;
            split.base.hp = FloatField(50);
            split.growth.hp = FloatField(1);
            return split;
        }
        GameAttribute GetGrowAtt(const Weapon&, const Ref<IMonsterPart>&) const override {
            return GameAttribute(0.5f);
        }
    };
    auto& sword = *Me().currentWeapon;
    float plain = Me().CreateDamage(sword, {}, true).damage;
    auto source = New<Source>();
    BattleController::ctrlProcedure()->AppendCtrl(source);
    Me().RefeshAttribute();
    EXPECT_EQ(Me().maxHp, 300);
    EXPECT_FLOAT_EQ(Me().CreateDamage(sword, {}, true).damage, plain * 1.5f);
    std::erase(BattleController::ctrlProcedure()->battleCtrl, Pin<BattleSystem>(source));
    Me().RefeshAttribute();
    EXPECT_EQ(Me().maxHp, 100);
}
