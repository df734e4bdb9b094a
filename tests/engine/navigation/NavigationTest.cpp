/*
 * Builds a small court of box colliders, has a NavMesh made from it, and checks paths, rays,
 * edges, obstacles, areas and walking agents on it. Colliders have to stand before the mesh is
 * built; after that Navigation::Update() moves agents and takes in doors that come, go or move, so
 * most checks let some frames pass first. World, Navigation, Physics and Time are shared between
 * tests and are put back after each.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"

using namespace Engine;

namespace {

// A court with a wall across it and one gap, in which a door can stand; a house, a terrace with two low
// steps, and a platform too high to climb.
struct NavigationTest : testing::Test {
    void SetUp() override {
        // The top lies at y 0 and the court reaches from -10 to 10 both ways.
        Box({0, -0.5f, 0}, {20, 1, 20});
        // From x -10 to -1.5, and its twin from 1.5 to 10, which leaves a gap 3 wide around x 0.
        Box({-5.75f, 1, 0}, {8.5f, 2, 0.4f});
        Box({5.75f, 1, 0}, {8.5f, 2, 0.4f});
        Box({7, 2, 7}, {4, 4, 4});
        // The top is at 0.15 + 0.15 = 0.3, that of the next box at 0.6, so it is two steps of 0.3.
        // The platform after them rises 0.8 at once.
        Box({-7, 0.15f, -7}, {4, 0.3f, 4});
        Box({-8, 0.3f, -8}, {2, 0.6f, 2});
        Box({7, 0.4f, -7}, {3, 0.8f, 3});
        SceneObject::Create("mesh").AddComponent<NavMesh>();
        World::RunFrameSteps();
    }
    void TearDown() override {
        World::Clear();
        Navigation::Clear();
        Physics::Clear();
        Time::Reset();
    }
    // Created switched off and turned on last, so the collider comes to life with its place and
    // size already set.
    static SceneObject& Box(Vector3 at, Vector3 size) {
        auto& object = SceneObject::Create("box", nullptr, false);
        object.transform().localPosition(at);
        object.AddComponent<BoxCollider>().size = size;
        object.SetActive(true);
        return object;
    }
    static NavAgent& Agent(Vector3 at) {
        auto& agent = SceneObject::Create("agent").AddComponent<NavAgent>();
        EXPECT_TRUE(agent.Warp(at));
        return agent;
    }
    // Thirty frames make one second.
    static void Frames(int count) {
        while (count--) Navigation::Update(1 / 30.0f);
    }
    static float Apart(const NavAgent& agent, Vector3 from) {
        return Vector3::Distance(agent.transform().position(), from);
    }
};

}  // namespace

TEST_F(NavigationTest, SaysTruthfullyWhatCanBeReached) {
    // "end" is where the last corner should lie, give or take 0.6. A body keeps about 0.4 from
    // edges: the house begins at x 5, so the way ends at 4.6, and the court's border at 10 gives
    // 9.6.
    const struct {
        const char* what;
        Vector3 goal;
        PathStatus status;
        Vector3 end;
    } cases[] = {
        {"through the gap", {-6, 0, 6}, PathStatus::Complete, {-6, 0, 6}},
        {"a point at somebody's chest", {-6, 1.3f, 6}, PathStatus::Complete, {-6, 0, 6}},
        {"up two steps", {-8, 0.6f, -8}, PathStatus::Complete, {-8, 0.6f, -8}},
        {"onto the high platform", {6, 0.8f, -7}, PathStatus::Partial, {5, 0, -7}},
        {"into the solid house", {5.5f, 0, 7}, PathStatus::Partial, {4.6f, 0, 7}},
        {"far outside", {0, 0, 60}, PathStatus::Partial, {0, 0, 9.6f}},
    };
    NavPath path;
    for (auto& one : cases) {
        EXPECT_TRUE(Navigation::FindPath({0, 0, -6}, one.goal, path)) << one.what;
        EXPECT_EQ(path.status, one.status) << one.what;
        EXPECT_LT(Vector3::Distance(path.corners.back(), one.end), 0.6f) << one.what;
    }
    // A goal off the ground still gives a partial path, but a start off the ground gives none.
    EXPECT_FALSE(Navigation::FindPath({0, 0, -60}, {0, 0, 0}, path)) << "from nowhere";
    EXPECT_EQ(path.status, PathStatus::Invalid);
}

TEST_F(NavigationTest, TheGroundStaysWhileAnySceneThatMakesItIsThere) {
    NavPath path;
    auto& second = SceneObject::Create("another scene's mesh");
    second.AddComponent<NavMesh>();
    World::RunFrameSteps();
    // Only the second mesh goes; the first still makes this ground, so it must not be taken away
    // with the other.
    World::DestroyNow(second);
    Frames(1);
    EXPECT_TRUE(Navigation::FindPath({-6, 0, -6}, {-6, 0, 6}, path));
}

TEST_F(NavigationTest, TheGroundIsWalkedOnWhileThatOfAnotherStretchGrows) {
    // Reaches from z 10 to 110 and so joins the court's edge.
    Box({0, -0.5f, 60}, {20, 1, 100});
    SceneObject::Create("another stretch").AddComponent<NavMesh>();
    World::RunFrameSteps();
    NavPath path;
    int frames = 0;
    // The limit of 20 ends the loop even if the growing doesn't. Meanwhile the old ground must go
    // on answering, with a partial path.
    for (; Navigation::isGrowing() && frames < 20; frames++) {
        EXPECT_TRUE(Navigation::FindPath({-6, 0, -6}, {0, 0, 100}, path));
        EXPECT_EQ(path.status, PathStatus::Partial);
        Frames(1);
    }
    EXPECT_GT(frames, 1) << "not all in one frame";
    Navigation::FindPath({-6, 0, -6}, {0, 0, 100}, path);
    EXPECT_EQ(path.status, PathStatus::Complete);
}

TEST_F(NavigationTest, WhatStandsFarOffIsToldAndLeftOut) {
    std::vector<std::string> faults;
    auto listener = LogListener::ErrorsInto(faults);
    Box({5, 0, 100000}, {1, 1, 1}).name = "lost";
    World::FindComponent<NavMesh>()->Build();
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_EQ(faults[0].find("lost is too far off"), 0u) << faults[0];
    Vector3 found;
    EXPECT_TRUE(Navigation::FindNearest({0, 0, -5}, 1, found));
}

TEST_F(NavigationTest, EdgesStopARayAndAreFound) {
    Vector3 end;
    EXPECT_TRUE(Navigation::IsFree({-6, 0, -4}, {6, 0, -4}, end));
    EXPECT_FALSE(Navigation::IsFree({-6, 0, -4}, {-6, 0, 6}, end));
    // The wall's face is at z -0.2, and 0.4 for the body makes -0.6.
    EXPECT_NEAR(end.z, -0.6, 0.25) << "the wall and half a body";
    ASSERT_TRUE(Navigation::FindEdge({-6, 0, -2}, 3, end));
    EXPECT_NEAR(end.z, -0.6, 0.25);
    // The edge is 3.4 away, beyond the reach of 1.
    EXPECT_FALSE(Navigation::FindEdge({-6, 0, -4}, 1, end));
    // Walkable ground ends near z 9.6, about 0.76 from here with the height counted: within 1 but
    // not within 0.5.
    EXPECT_TRUE(Navigation::FindNearest({0, 0.3f, 10.3f}, 1, end));
    EXPECT_FALSE(Navigation::FindNearest({0, 0.3f, 10.3f}, 0.5f, end)) << "the reach is kept";
}

TEST_F(NavigationTest, ADoorCutsTheWayWhileItStandsThere) {
    auto& door = SceneObject::Create("door");
    door.AddComponent<BoxCollider>().size = {3, 2, 0.4f};
    door.AddComponent<NavObstacle>().size = {3, 2, 0.4f};
    door.transform().position({0, 1, 0});
    // Built while the door stands in the gap. The way must still open once the door goes, so its
    // collider may not become a lasting part of the mesh.
    World::FindComponent<NavMesh>()->Build();
    NavPath path;
    // Gives the change 20 frames to be taken in, then asks for the same way through the gap and
    // leaves it in path for further checks.
    auto after = [&](const char* what, PathStatus status) {
        Frames(20);
        Navigation::FindPath({-6, 0, -6}, {-6, 0, 6}, path);
        EXPECT_EQ(path.status, status) << what;
    };
    after("closed when the scene began", PathStatus::Partial);
    EXPECT_LT(path.corners.back().z, 0) << "as near as it can";
    door.SetActive(false);
    after("gone", PathStatus::Complete);
    door.SetActive(true);
    after("back", PathStatus::Partial);
    door.transform().position({0, 1, 5});
    after("moved aside", PathStatus::Complete);
}

TEST_F(NavigationTest, WhatStopsNobodysFeetIsWalkedThrough) {
    constexpr int cloth = 23;
    // A layer that meets no other stops nobody, so the cloth, 4 wide across a gap of 3, must not
    // close the way. The layers are set back by hand at the end.
    for (int layer = 0; layer < 32; layer++) Physics::LayersMeet(cloth, layer, false);
    Box({0, 1, 0}, {4, 2, 0.1f}).layer = cloth;
    World::FindComponent<NavMesh>()->Build();
    NavPath path;
    Navigation::FindPath({-6, 0, -6}, {-6, 0, 6}, path);
    EXPECT_EQ(path.status, PathStatus::Complete);
    for (int layer = 0; layer < 32; layer++) Physics::LayersMeet(cloth, layer, true);
}

TEST_F(NavigationTest, GroundOfAnAreaIsOnlyForThoseWhoWalkOnIt) {
    auto& marsh = SceneObject::Create("marsh", nullptr, false);
    marsh.AddComponent<BoxCollider>().size = {3, 0.1f, 3};
    marsh.AddComponent<NavArea>().area = 4;
    marsh.SetActive(true);
    auto mesh = World::FindComponent<NavMesh>();
    mesh->Build();
    NavPath path;
    // The marsh fills the gap from -1.5 to 1.5. This mask has every bit but that of area 4, so the
    // walker can't cross.
    Navigation::FindPath({0, 0, -6}, {0, 0, 6}, path, ~(1u << 4));
    EXPECT_EQ(path.status, PathStatus::Partial);
    Navigation::FindPath({0, 0, -6}, {0, 0, 6}, path);
    EXPECT_EQ(path.status, PathStatus::Complete);
    marsh.GetComponent<NavArea>()->area = 0;
    // The new area is followed by a new build before the way is asked for.
    mesh->Build();
    Navigation::FindPath({0, 0, -6}, {0, 0, 6}, path);
    EXPECT_EQ(path.status, PathStatus::Partial) << "area 0 is for nobody";
}

TEST_F(NavigationTest, AnAgentWalksThereAndSaysHowFarItIs) {
    NavAgent& agent = Agent({-6, 0, -3});
    ASSERT_TRUE(agent.SetDestination({-6, 0, 6}));
    // This only takes the order; the path is found in the next Update, and until then it is
    // pending.
    EXPECT_TRUE(agent.pathPending());
    Frames(1);
    EXPECT_FALSE(agent.pathPending());
    // Roughly 5.5 to the gap, 1.2 through it and 7.3 to the goal.
    EXPECT_NEAR(agent.remainingDistance(), 13.5, 1);
    EXPECT_GT(agent.steeringTarget().x, -2) << "towards the gap first";
    Frames(29);
    EXPECT_NEAR(Apart(agent, {-6, 0, -3}), 2, 0.1) << "two metres a second";
    agent.speed = 4;
    Frames(1);
    EXPECT_NEAR(agent.velocity().Length(), 4, 0.1) << "at once";
    agent.isStopped = true;
    Frames(10);
    EXPECT_EQ(agent.velocity(), Vector3::zero);
    agent.isStopped = false;
    agent.stoppingDistance = 3;
    Frames(200);
    EXPECT_NEAR(agent.remainingDistance(), 3, 0.1);
    // Within the stopping distance the path is dropped but the goal is kept: lowering the distance
    // to 0 sends the agent on without a new order.
    EXPECT_FALSE(agent.hasPath());
    agent.stoppingDistance = 0;
    Frames(100);
    EXPECT_EQ(agent.remainingDistance(), 0);
    EXPECT_LT(Apart(agent, {-6, 0, 6}), 0.05f);

    agent.SetDestination({-8, 0.6f, -8});
    Frames(300);
    EXPECT_NEAR(agent.transform().position().y, 0.6, 0.01) << "its feet are on the steps";
}

TEST_F(NavigationTest, EveryWalkEnds) {
    auto& agent = Agent({0, 0, -6});
    for (int i = 0; i < 40; i++) {
        // The goals lie on an oval around (0, -5), all on the near side of the wall and at most
        // 8.2 apart. At two metres a second, 250 frames cover over 16 metres.
        agent.SetDestination({4.1f * std::sin(float(i)), 0, -5 + 2.9f * std::cos(float(i))});
        Frames(250);
        EXPECT_FALSE(agent.hasPath()) << i;
    }
}

TEST_F(NavigationTest, WhoIsPutElsewhereIsToldAgainWhereToGo) {
    NavAgent& agent = Agent({0, 0, -6});
    agent.SetDestination({0, 0, -3});
    Frames(100);
    EXPECT_TRUE(agent.Warp({0, 0, -6}));
    // The old goal is dropped: the destination is now where the agent stands.
    EXPECT_LT((agent.destination() - agent.transform().position()).Length(), 0.1f);
}

TEST_F(NavigationTest, AnAgentOffTheMeshRefuses) {
    NavAgent& agent = Agent({0, 0, -6});
    EXPECT_FALSE(agent.Warp({0, 0, 40}));
    EXPECT_LT(Apart(agent, {0, 0, -6}), 0.1f) << "and stays";
    agent.enabled(false);
    EXPECT_FALSE(agent.isOnMesh());
    EXPECT_FALSE(agent.SetDestination({0, 0, 6}));
    agent.enabled(true);
    // Five metres above the ground is off the mesh, even with ground right below.
    agent.transform().position({0, 5, 0});
    EXPECT_FALSE(agent.isOnMesh());
    EXPECT_FALSE(agent.SetDestination({0, 0, 6}));
}

TEST_F(NavigationTest, AnAgentFindsAnotherWayWhenADoorClosesOrSomebodyPushesIt) {
    NavAgent& agent = Agent({0, 0, -6});
    agent.SetDestination({0, 0, 6});
    // After one second the agent is still short of the gap when the door appears in it.
    Frames(30);
    auto& door = SceneObject::Create("door");
    door.AddComponent<NavObstacle>().size = {3, 2, 0.4f};
    Frames(200);
    EXPECT_EQ(agent.path().status, PathStatus::Partial);
    EXPECT_LT(agent.transform().position().z, 0) << "not through the door";
    // The agent kept its goal, so it sets out again with no new order, and does so from wherever
    // it is pushed to.
    World::DestroyNow(door);
    Frames(10);
    agent.transform().position({-6, 0, -3});
    Frames(300);
    EXPECT_LT(Apart(agent, {0, 0, 6}), 0.2f) << "around the wall from where it was pushed to";
}

TEST_F(NavigationTest, ThoseWhoAvoidKeepApartAndTheLowerNumberGoesFirst) {
    NavAgent &boss = Agent({-3, 0, -4}), &servant = Agent({0, 0, -4}), &ghost = Agent({-1, 0, -4});
    boss.avoids = servant.avoids = true;
    boss.priority = 5;
    boss.SetDestination({3, 0, -4});
    // Starts above any distance to be met, so the first frame replaces it.
    float nearest = 9, strayed = 0;
    // Four seconds, enough for eight metres, while the boss has six to go, straight through where
    // the servant stands.
    for (int i = 0; i < 120; i++) {
        Frames(1);
        nearest = std::min(nearest, Apart(boss, servant.transform().position()));
        strayed = std::max(strayed, std::abs(boss.transform().position().z + 4));
    }
    EXPECT_GT(nearest, 0.5f);
    EXPECT_LT(strayed, 0.05f) << "the boss goes straight on";
    EXPECT_LT(Apart(ghost, {-1, 0, -4}), 0.05f) << "who does not avoid stays where it is";
}
