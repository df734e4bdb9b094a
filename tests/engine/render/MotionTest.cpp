// What flies and what is noticed, without a window.

#include <gtest/gtest.h>

#include "engine/object/Layers.h"
#include "engine/object/World.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Trail.h"
#include "engine/time/Time.h"

using namespace Engine;

namespace {

struct MotionTest : testing::Test {
    void TearDown() override {
        World::Clear();
        Time::Reset();
    }
    static void Frames(int count, float seconds = 0.05f) {
        for (int i = 0; i < count; i++) {
            Time::Advance(seconds);
            World::RunFrameSteps();
            World::RunAfterFrameSteps();
        }
    }
    static ParticleSystem& Sparks(SceneObject* parent = nullptr) {
        auto& sparks = SceneObject::Create("Sparks", parent, false).AddComponent<ParticleSystem>();
        sparks.rate = 20;
        sparks.duration = 1;
        sparks.loop = false;
        sparks.life = {0.5f, 0.5f};
        return sparks;
    }
};

}  // namespace

TEST_F(MotionTest, AParticleSystemLivesAsLongAsItSays) {
    auto& sparks = Sparks();
    sparks.startDelay = 0.5f;
    sparks.burst = 7;
    sparks.sceneObject().SetActive(true);
    struct {
        int frames, count;
        bool alive;
    } expected[] = {{9, 0, true}, {2, 8, true}, {8, 16, true}, {10, 10, true}, {10, 1, true}, {10, 0, false}};
    for (auto& [frames, count, alive] : expected) {
        Frames(frames);
        EXPECT_NEAR(sparks.count(), count, 1);
        EXPECT_EQ(sparks.isAlive(), alive);
    }
    sparks.Play();
    Frames(11);
    EXPECT_NEAR(sparks.count(), 8, 1) << "once more from the beginning";
    sparks.emitting = false;
    Frames(12);
    EXPECT_EQ(sparks.count(), 0);
    EXPECT_TRUE(sparks.isPlaying()) << "switched off, not ended";
}

TEST_F(MotionTest, EffectsAdvanceByHandWithAllBelow) {
    auto& above = Sparks();
    auto& below = Sparks(&above.sceneObject());
    below.sceneObject().SetActive(true);
    above.sceneObject().SetActive(true);
    above.Simulate(0, true, true);
    Frames(5);
    EXPECT_EQ(above.count() + below.count(), 0) << "only the hand moves it now";
    above.Simulate(0.25f);
    EXPECT_NEAR(above.count(), 5, 1);
    EXPECT_EQ(below.count(), above.count());
    int before = below.count();
    above.Simulate(0.25f, false);
    EXPECT_NEAR(above.count(), 10, 1);
    EXPECT_EQ(below.count(), before);
    above.Simulate(1e9f);
    EXPECT_FALSE(above.isAlive());
    above.Simulate(0, true, true);
    above.Play();
    Frames(5);
    EXPECT_GT(above.count(), 0) << "Play gives it back to the clock";
    above.sceneObject().SetActive(false);
    EXPECT_EQ(above.count(), 0) << "nothing waits in the pool";
}

TEST_F(MotionTest, ParticlesStayInTheWorldOrGoAlong) {
    for (bool local : {false, true}) {
        auto& sparks = Sparks();
        sparks.localSpace = local;
        sparks.speed = {0, 0};
        sparks.size = {0.004f, 0.004f};
        sparks.sceneObject().SetActive(true);
        sparks.Simulate(0.1f);
        sparks.transform().position({10, 0, 0});
        std::vector<MeshVertex> corners;
        sparks.Lay(corners, {{0, 0, -5}, Vector3::right, Vector3::up, Vector3::forward});
        ASSERT_EQ(corners.size(), size_t(sparks.count()) * 4);
        EXPECT_NEAR((corners[0].position.x + corners[2].position.x) / 2, local ? 10 : 0, 0.01f);
        EXPECT_NEAR(corners[0].normal.Length(), 1, 0.01f)
            << "the smallest spark has a side, or its light is none";
    }
}

TEST_F(MotionTest, ATrailForgetsAndNothingLeadsToItsNewPlace) {
    auto& trail = SceneObject::Create("Arrow").AddComponent<Trail>();
    trail.life = 0.5f;
    for (int i = 0; i < 30; i++) {
        trail.transform().position({float(i) * 0.2f, 0, 0});
        Frames(1);
    }
    EXPECT_NEAR(double(trail.length()), 10, 1);
    trail.transform().position({100, 0, 0});
    trail.Clear();
    Frames(1);
    trail.transform().position({100.2f, 0, 0});
    Frames(1);
    std::vector<MeshVertex> corners;
    trail.Lay(corners, {{100, 0, -5}, Vector3::right, Vector3::up, Vector3::forward});
    ASSERT_FALSE(corners.empty());
    for (auto& corner : corners) EXPECT_GT(corner.position.x, 99);
}

TEST_F(MotionTest, CamerasNoticeWhatComesBeforeThem) {
    Screen::SetSize(1600, 900);
    Layers::Name(0, "Default");
    auto& camera = SceneObject::Create("Eyes").AddComponent<Camera>();
    auto& point = SceneObject::Create("Point").AddComponent<MeshRenderer>();
    std::vector<bool> notices;
    point.onVisible.Add([&](bool seen) { notices.push_back(seen); });
    auto noticed = [&] {
        MeshRenderer::NoticeVisible();
        return std::exchange(notices, {});
    };
    using List = std::vector<bool>;
    EXPECT_EQ(noticed(), List{});  // in the eye itself
    point.transform().position({0, 0, 5});
    EXPECT_EQ(noticed(), List{true});
    EXPECT_EQ(noticed(), List{});
    point.transform().position({3, 0, 5});
    EXPECT_EQ(noticed(), List{}) << "still within the wide picture";
    point.transform().position({0, 3, 5});
    EXPECT_EQ(noticed(), List{false});
    camera.transform().eulerAngles({-30, 0, 0});
    EXPECT_EQ(noticed(), List{true});
    camera.layers = {"Hands"};
    EXPECT_EQ(noticed(), List{false});
    camera.layers = {};
    EXPECT_EQ(noticed(), List{true});
    point.enabled(false);
    EXPECT_EQ(std::exchange(notices, {}), List{false});
}
