#include <gtest/gtest.h>

#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"

using namespace Engine;

// A court with a wall across it and one gap, in which a door can stand.
struct NavigationTest : testing::Test {
    void SetUp() override {
        Box({0, -0.5f, 0}, {20, 1, 20});
        Box({-5.75f, 1, 0}, {8.5f, 2, 0.4f});
        Box({5.75f, 1, 0}, {8.5f, 2, 0.4f});
        SceneObject::Create("mesh").AddComponent<NavMesh>();
        World::RunFrameSteps();
    }
    void TearDown() override {
        World::Clear();
        Navigation::Clear();
        Physics::Clear();
        Time::Reset();
    }
    static void Box(Vector3 at, Vector3 size) {
        auto& object = SceneObject::Create("box", nullptr, false);
        object.transform().localPosition(at);
        object.AddComponent<BoxCollider>().size = size;
        object.SetActive(true);
    }
};

TEST_F(NavigationTest, PathsGoThroughTheGapUntilADoorCloses) {
    ASSERT_TRUE(Navigation::isReady());
    std::vector<Vector3> corners;
    EXPECT_EQ(Navigation::FindPath({-6, 0, -6}, {-6, 0, 6}, corners), PathStatus::Complete);
    EXPECT_GE(corners.size(), 3u);
    Vector3 end;
    EXPECT_FALSE(Navigation::IsFree({-6, 0, -6}, {-6, 0, 6}, end));
    EXPECT_NEAR(end.z, -0.6, 0.3);
    EXPECT_EQ(Navigation::FindPath({-6, 0, -6}, {-6, 9, 40}, corners), PathStatus::Partial);

    auto& door = SceneObject::Create("door");
    door.AddComponent<NavObstacle>().size = {3, 2, 0.4f};
    for (int i = 0; i < 20; i++) Navigation::Update(0.02f);
    EXPECT_EQ(Navigation::FindPath({-6, 0, -6}, {-6, 0, 6}, corners), PathStatus::Partial);
    EXPECT_LT(corners.back().z, 0) << "as near as it can";
    door.SetActive(false);
    for (int i = 0; i < 20; i++) Navigation::Update(0.02f);
    EXPECT_EQ(Navigation::FindPath({-6, 0, -6}, {-6, 0, 6}, corners), PathStatus::Complete);
}

TEST_F(NavigationTest, AnAgentWalksThereAndSaysHowFarItIs) {
    auto& agent = SceneObject::Create("agent").AddComponent<NavAgent>();
    ASSERT_TRUE(agent.Warp({-6, 0, -6}));
    agent.SetDestination({-6, 0, 6});
    EXPECT_TRUE(agent.pathPending());
    Navigation::Update(0.02f);
    EXPECT_FALSE(agent.pathPending());
    EXPECT_GT(agent.remainingDistance(), 14);
    for (int i = 0; i < 100; i++) Navigation::Update(0.05f);
    EXPECT_LT(agent.remainingDistance(), 8);
    agent.isStopped = true;
    Vector3 before = agent.transform().position();
    Navigation::Update(0.05f);
    EXPECT_EQ(agent.transform().position(), before);
    agent.isStopped = false;
    for (int i = 0; i < 150; i++) Navigation::Update(0.05f);
    EXPECT_FALSE(agent.hasPath());
    EXPECT_NEAR(Vector3::Distance(agent.transform().position(), {-6, 0, 6}), 0, 0.25);
}
