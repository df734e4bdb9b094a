#include "PlayerTest.h"
#include "engine/animation/Timeline.h"
#include "framework/ui/BlackMaskChange.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/scenes/DeathTimelines.h"
#include "game/player/scenes/StoryTimelines.h"
#include "game/player/scenes/TimelineCtrl.h"

struct StoryTest : PlayerTest {
    using Make = TimelineController& (*)(SceneObject&);
    template <class Kind>
    static TimelineController& Add(SceneObject& object) {
        return object.AddComponent<Kind>();
    }

    // Two seconds long, with an eye of its own, from a point beside the player to another one.
    static Ref<TimelineController> Stage(Make make, const char* key = "tale") {
        auto timeline = New<Timeline>();
        timeline->length = 2;
        timeline->markers = {{1.8f, "OnComplete", Json::array()}};
        auto& object = SceneObject::Create("Tale");
        object.SetActive(false);
        auto point = [&](Vector3 place) {
            auto& mark = SceneObject::Create("Point", &object);
            mark.transform().position(place);
            return Ref<Transform>(mark.transform());
        };
        SceneObject::Create("Eye", &object).AddComponent<Camera>();
        object.AddComponent<Director>().timeline = timeline;
        auto& scene = make(object);
        scene.key = key;
        scene.playerPoint = point({1, 0, -6});
        if (auto* story = dynamic_cast<StoryTimeline*>(&scene)) story->endPoint = point({-1, 0, -6});
        object.SetActive(true);
        Wait(0.05f);
        return Ref<TimelineController>(&scene);
    }
    static void ExpectFree(const std::string& what) {
        EXPECT_FALSE(Me().inTimeline) << what;
        EXPECT_EQ(Me().station(), Station()) << what;
        EXPECT_TRUE(Me().sceneObject().activeSelf()) << what;
        EXPECT_TRUE(Me().characterController->enabled()) << what;
        EXPECT_TRUE(Me().evCamera->enabled()) << what;
        EXPECT_TRUE(Me().currentWeapon->sceneObject().activeSelf()) << what;
        EXPECT_EQ(Me().cameraFllowTrans, Me().currentWeapon->cameraPoint) << what;
        EXPECT_FALSE(Me().timelineModel->sceneObject().activeSelf()) << what;
        EXPECT_TRUE(UIController::canPhysiceback()) << what;
        EXPECT_FALSE(BlackMaskChange::Instance->sceneObject().activeSelf()) << what;
        EXPECT_EQ(Top(), "GameUI") << what;
        EXPECT_TRUE(UIController::Get("GameUI")->isVisiable()) << what;
        float from = Me().transform().position().z;
        EXPECT_GT(Walk({0, 1}, 0.5f).z, 0.3f) << what << " from " << from;
    }
};

// While a boss comes on, those who were after the player stand around him.
TEST_F(StoryTest, NobodyStrikesWhileAMonsterIsIntroduced) {
    auto scene = Stage(Add<EnterBattleTimeline>);
    scene->Play({}, {}, nullptr);
    Wait(1.5f);
    float health = Me().hp;
    Me().OnHurt(0.5f, 0);
    EXPECT_EQ(Me().hp, health);
    ASSERT_TRUE(Until([&] { return !scene->isPlaying(); }, 10));
    Wait(0.6f);
    ExpectFree("entry");
    World::Destroy(scene->sceneObject());
}

// Whatever happens in a scene, the player stands where it leaves him, with eyes, weapon and legs, and whoever
// asked for it hears of its end once.
TEST_F(StoryTest, ScenesGiveThePlayerBackWhateverHappens) {
    struct Case {
        const char* name;
        Make make;
        float endsAt;  // x
    };
    const std::vector<Case> kinds{{"story", Add<StoryTimeline>, -1},
                                  {"first waking", Add<TeachStandUp>, -1},
                                  {"boat", Add<RowingTimeline>, -1},
                                  {"door", Add<OpenDoorTimeline>, -1},
                                  {"first monster", Add<FirstMonsterTimeline>, -1},
                                  {"entry", Add<EnterBattleTimeline>, 1},
                                  {"waking", Add<WakeUpTimeline>, 1},
                                  {"blood", Add<KanXueTimeline>, 1},
                                  {"revival", Add<ReviveTimleine>, 1},
                                  {"a monster's death", Add<MonsterDeathTimeline>, 1},
                                  {"her death", Add<LiuShiDieTimeline>, 1},
                                  {"a boss's death", Add<YuRenDeathTimeline>, 1},
                                  {"the son's death", Add<LiuSonDeathTimeline>, 1}};
    using Disturb = void (*)(TimelineController&);
    const std::vector<std::pair<const char*, Disturb>> disturbances{
        {"as planned", [](auto&) {}},
        {"paused",
         [](auto&) {
             Wait(0.2f);
             BattleController::Pause("test");
             Wait(3);
             BattleController::Continue("test");
         }},
        {"lost its window",
         [](auto&) {
             Wait(1);
             World::Notify([](Component& one) { one.OnApplicationFocus(false); });
             Wait(1);
             World::Notify([](Component& one) { one.OnApplicationFocus(true); });
         }},
        {"hidden in the dark before it", [](auto& scene) { scene.sceneObject().SetActive(false); }},
        {"destroyed while it plays",
         [](auto& scene) {
             Wait(1.5f);
             World::Destroy(scene.sceneObject());
         }},
        {"destroyed while it ends",
         [](auto& scene) {
             Wait(1);
             scene.OnComplete();
             Wait(0.1f);
             World::Destroy(scene.sceneObject());
         }},
        {"without a last marker", [](auto& scene) { scene.playable->timeline->markers.clear(); }},
        {"ended twice", [](auto& scene) {
             Wait(1);
             scene.OnComplete();
             scene.OnComplete();
         }}};
    for (auto& [name, make, endsAt] : kinds)
        for (auto& [how, disturb] : disturbances) {
            std::string what = std::string(name) + ", " + how;
            LocalFileMgr::SetInt("tale", 0);
            Stand({0, 0, -7});
            auto scene = Stage(make);
            auto timelines = BattleController::GetCtrl<TimelineCtrl>();
            if (!timelines->GetStoryTimeline("tale")) timelines->AddStoryTimeline("tale", scene);
            int heard = 0;
            ASSERT_TRUE(Me().PlayStoryTimeline("tale", [&] { heard++; })) << what;
            EXPECT_FALSE(Me().PlayStoryTimeline("tale")) << what << ": one at a time";
            disturb(*scene);
            ASSERT_TRUE(Until([&] { return heard > 0; }, 10)) << what;
            Wait(0.6f);
            EXPECT_EQ(heard, 1) << what;
            EXPECT_NEAR(Me().transform().position().x, endsAt, 0.05f) << what;
            ExpectFree(what);
            if (scene) World::Destroy(scene->sceneObject());
            Wait(0.05f);
            EXPECT_FALSE(timelines->GetStoryTimeline("tale")) << what;
        }
}

// The boat rides on as long as the next area takes, and only then ends.
TEST_F(StoryTest, NobodyIsPutIntoAnAreaThatStillLoads) {
    auto scenes = New<SceneCtrl>();
    BattleController::ctrlProcedure()->AppendCtrl(scenes);
    auto boat = Stage(Add<RowingTimeline>);
    boat->loopStartTime = 0.5f;
    int heard = 0;
    Me().PlayStoryTimeline("tale", [&] { heard++; });
    scenes->isLoad = true;
    for (int round = 0; round < 4; round++) {
        Wait(1.5f);
        EXPECT_TRUE(boat->playable->isPlaying()) << "it goes on";
        EXPECT_TRUE(Me().inTimeline);
    }
    scenes->isLoad = false;
    ASSERT_TRUE(Until([&] { return heard == 1; }, 1));
    Wait(0.5f);
    ExpectFree("after a long load");
}

// Only who has seen it: what its markers do on the way is done, and what it asks is asked.
TEST_F(StoryTest, ASceneThatWasSeenCanBeSkipped) {
    LocalFileMgr::SetInt("Tale", 0);
    auto scene = Stage(Add<StoryTimeline>);
    auto timeline = New<Timeline>();
    timeline->length = 40;
    timeline->markers = {{20, "Pause", Json::array()}, {39, "OnComplete", Json::array()}};
    int heard = 0;
    auto play = [&] {
        scene->playable->timeline = timeline;
        Me().PlayStoryTimeline("tale", [&] { heard++; });
        Wait(1);
        return scene->sceneObject().GetComponentInChildren<UIBtnBase>();
    };
    EXPECT_FALSE(play());
    scene->OnComplete();
    ASSERT_TRUE(Until([&] { return heard == 1; }, 3));
    Wait(0.5f);

    auto button = play();
    ASSERT_TRUE(button);
    button->Click();
    Wait(0.2f);
    EXPECT_EQ(scene->playable->time(), 20) << "it asks";
    EXPECT_FALSE(button->sceneObject().activeInHierarchy());
    scene->Continue();
    Wait(0.2f);
    EXPECT_LT(scene->playable->time(), 21) << "what the answer does is seen";
    button->Click();
    ASSERT_TRUE(Until([&] { return heard == 2; }, 2));
    Wait(0.6f);
    ExpectFree("skipped");
    World::Destroy(scene->sceneObject());
}

TEST_F(StoryTest, TheFirstAnswerCounts) {
    auto scene = Stage(Add<LiuShiDieTimeline>);
    auto& question = static_cast<LiuShiDieTimeline&>(*scene);
    scene->playable->timeline->markers = {{1, "Pause", Json::array()},
                                          {1.4f, "CheckComplete", Json::array()},
                                          {1.9f, "OnComplete", Json::array()}};
    question.gotoTime = 1.5f;
    auto level = New<PlayerCtrl>();
    BattleController::ctrlProcedure()->AppendCtrl(level);
    bool& kills = level->killLiuShi;
    for (bool answer : {true, false}) {
        bool over = false;
        scene->Play(Me().player, {}, [&] { over = true; });
        Wait(0.8f);
        question.YesBtn();
        EXPECT_FALSE(kills) << "nobody has asked yet";
        Wait(20);
        EXPECT_FALSE(over) << "it waits";
        answer ? question.YesBtn() : question.NoBtn();
        Wait(0.05f);
        answer ? question.NoBtn() : question.YesBtn();
        EXPECT_EQ(kills, answer);
        ASSERT_TRUE(Until([&] { return over; }, 2));
        kills = false;
    }
}

TEST_F(StoryTest, TheNearestRevivalIsPlayed) {
    auto timelines = BattleController::GetCtrl<TimelineCtrl>();
    EXPECT_FALSE(timelines->GetReviveAnimtion({}));
    auto far = Stage(Add<ReviveTimleine>), near = Stage(Add<ReviveTimleine>),
         same = Stage(Add<ReviveTimleine>);
    far->transform().position({0, 0, 9});
    near->transform().position({0, 0, 3});
    same->transform().position({0, 0, -3});
    EXPECT_EQ(timelines->GetReviveAnimtion({}), near) << "of two at one distance, the earlier";
    EXPECT_FALSE(timelines->GetReviveAnimtion({0, 0, -1003}));
    World::Destroy(near->sceneObject());
    Wait(0.05f);
    EXPECT_EQ(timelines->GetReviveAnimtion({}), same);
}
