/*
 * Follows effects from the request to their return to the pool. EffectPlay::Play() gives back a
 * play at once, while the effect itself may appear some frames later, so most tests wait for it in
 * Shown(). From then on its time, a Stop() or the destruction of its object ends it, and
 * OnComplete tells so once. The last test uses a MoveEffect directly, without a play.
 */
#include "../core/CoreTest.h"
#include "framework/kit/EffectPlay.h"
#include "framework/kit/KitClasses.h"

namespace {

struct EffectTest : CoreTest {
    void SetUp() override {
        CoreTest::SetUp();
        AddKitClasses();
        // Spark lasts a second and Curse, with -1, has no end of its own. The particles of Smoke
        // live for 9 s, longer than the effect, so none dies while a test counts them.
        Write("Effect/Prefabs/Spark.prefab", R"({"TimeEffect": {"duration": 1}})");
        Write("Effect/Prefabs/Curse.prefab", R"({"TimeEffect": {"duration": -1}})");
        Write("Effect/Prefabs/Smoke.prefab", R"({"ParticleEffect": {"particle": ""},
            "ParticleSystem": {"duration": 2, "startDelay": 0.5, "rate": 10, "life": [9, 9]}})");
    }
    // Shown, with its end noted.
    Pin<EffectPlay> Shown(const Pin<EffectPlay>& play) {
        play->OnComplete([] { Note("over"); });
        // Frames of no length let the effect appear without using up any of its time, so that a
        // test counts from its first moment.
        for (int i = 0; i < 5 && !play->isActive(); i++) Frames(1, 0);
        EXPECT_TRUE(play->isActive());
        return play;
    }
};

}  // namespace

TEST_F(EffectTest, ItStandsWhereItIsWantedAndGoesBackAfterItsTime) {
    Ref<EffectBase> seen;
    auto spark = Shown(EffectPlay::Play("Spark", Vector3(1, 2, 3), Vector3(0, 90, 0), 2,
                                        [&](auto& effect) { seen = effect; }));
    EXPECT_EQ(seen->transform().position(), Vector3(1, 2, 3));
    EXPECT_EQ(seen->transform().forward(), Vector3::right);
    EXPECT_EQ(seen->transform().localScale(), Vector3(2, 2, 2));
    // A frame is a tenth of a second here: nine fall short of Spark's second, and two more pass
    // it.
    Frames(9);
    EXPECT_EQ(Told(), "");
    Frames(2);
    EXPECT_EQ(Told(), "over");
    EXPECT_TRUE(spark->isComplete());
    EXPECT_FALSE(seen->sceneObject().activeInHierarchy());
    // The scale of 2 must not stay on it, as the next play gets the same object from the pool.
    EXPECT_EQ(seen->transform().localScale(), Vector3::one);

    auto& lamp = SceneObject::Create("lamp").transform();
    lamp.position({4, 0, 0});
    auto again = Shown(EffectPlay::Play("Spark", lamp));
    EXPECT_EQ(again->effect, seen) << "the same one, from its pool";
    lamp.position({5, 0, 0});
    EXPECT_EQ(seen->transform().position(), Vector3(5, 0, 0));
    again->Stop(true);
    // The second call finds the play ended, and so "over" is noted once.
    again->Stop(true);
    EXPECT_EQ(Told(), "over");
    World::Destroy(lamp.sceneObject());
    Frames(1);
    EXPECT_TRUE(seen) << "it had gone back before its lamp ended";
}

TEST_F(EffectTest, ParticlesKeepToTheGamesTime) {
    auto smoke = Shown(EffectPlay::Play("Smoke", Vector3(), Vector3()));
    auto particles = smoke->effect.As<ParticleEffect>()->particle;
    Frames(10);
    int born = particles->count();
    EXPECT_GT(born, 0);
    TimeHelper::Pause();
    Frames(30);
    EXPECT_EQ(particles->count(), born);
    TimeHelper::Continue();
    smoke->effect->SetTimescale(0.5f);
    // One second had passed before the pause, and the pause adds nothing. At half speed 28 frames
    // add 1.4 s, which makes 2.4, and three more make 2.55.
    Frames(28);
    EXPECT_EQ(Told(), "");
    Frames(3);
    EXPECT_EQ(Told(), "over") << "2.5 seconds, the delay included";
}

TEST_F(EffectTest, OneThatIsStoppedOrHasNoParentIsNeverSeen) {
    auto& lamp = SceneObject::Create("lamp");
    lamp.SetActive(false);
    auto hidden = EffectPlay::Play("Curse", lamp.transform());
    lamp.SetActive(true);
    auto stopped = EffectPlay::Play("Curse", Vector3(), Vector3());
    stopped->Stop(true);
    auto orphan = EffectPlay::Play("Curse", lamp.transform());
    lamp.SetActive(false);
    // No frame has passed until now, so the stop and the closing of the lamp come before any
    // effect is there, and none may turn up afterwards.
    Frames(5);
    for (auto& play : {hidden, stopped, orphan}) EXPECT_FALSE(play->isActive());

    auto endless = Shown(EffectPlay::Play("Curse", Vector3(), Vector3()));
    Frames(100);
    EXPECT_TRUE(endless->isActive());
    // Even a play without an end is over when somebody destroys its object, and this must leave no
    // fault behind.
    World::Destroy(endless->effect->sceneObject());
    Frames(1);
    EXPECT_EQ(Told(), "over");
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(EffectTest, OneFliesToWhoMovesMeanwhile) {
    auto& object = SceneObject::Create("Light");
    auto& light = object.AddComponent<MoveEffect>();
    auto& goal = SceneObject::Create("Goal").transform();
    goal.position({0, 0, 10});
    light.StartPlay({}, goal);
    Frames(1);
    // The first frame covers a third of the 10 units. Then the goal steps aside, and the light has
    // to arrive at its new place and not where it was first sent.
    EXPECT_NEAR(light.transform().position().z, 10 / 3.0f, 0.01f);
    goal.position({6, 0, 10});
    Frames(3);
    EXPECT_EQ(light.transform().position(), goal.position());
}
