#include "PlayerTest.h"
#include "engine/animation/Timeline.h"
#include "framework/ui/BlackMaskChange.h"
#include "game/player/DeathTimelines.h"
#include "game/player/StoryTimelines.h"
#include "game/player/TimelineCtrl.h"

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
