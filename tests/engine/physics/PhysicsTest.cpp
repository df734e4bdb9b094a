#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/Time.h"

using namespace Engine;

namespace {

struct Witness : Component {
    LAMPLIT_OBJECT(Witness, (Component))
    std::string log;
    void OnTriggerEnter(Collider& other) override { log += "+" + other.sceneObject().name; }
    void OnTriggerExit(Collider& other) override { log += "-" + other.sceneObject().name; }
    void OnContact(const Contact& contact) override { log += "!" + contact.other.sceneObject().name; }
};

struct PhysicsTest : testing::Test {
    void SetUp() override { AddPhysicsClasses(); }
    void TearDown() override {
        World::Clear();
        Physics::Clear();
        Time::Reset();
    }
    static SceneObject& Box(const char* name, Vector3 at, Vector3 size, float pitch = 0) {
        auto& object = SceneObject::Create(name, nullptr, false);
        object.transform().localPosition(at);
        object.transform().localEulerAngles({pitch, 0, 0});
        object.AddComponent<BoxCollider>().size = size;
        object.SetActive(true);
        return object;
    }
    static CharacterController& Walker(Vector3 at) {
        auto& object = SceneObject::Create("walker");
        object.transform().localPosition(at);
        return object.AddComponent<CharacterController>();
    }
    void Frames(int count, const std::function<void()>& step = nullptr) {
        while (count--) {
            Time::Advance(1 / 30.0f);
            Physics::Update(Time::deltaTime());
            if (step) step();
            World::EndFrame(Time::deltaTime());
        }
    }
};

}  // namespace

TEST_F(PhysicsTest, RaysMeetTheNearestOfTheirLayers) {
    Box("near", {0, 0, 5}, {1, 1, 1}).layer = 3;
    auto& far = Box("far", {0, 0, 9}, {1, 1, 1});
    Box("around", {0, 0, 0}, {1, 1, 1});
    RaycastHit hit;
    ASSERT_TRUE(Physics::Raycast({{0, 0, 0}, Vector3::forward}, 20, hit)) << "the one it begins in does not count";
    EXPECT_EQ(hit.collider->sceneObject().name, "near");
    EXPECT_NEAR(hit.distance, 4.5, 0.01);
    EXPECT_EQ(hit.normal, -Vector3::forward);
    ASSERT_TRUE(Physics::Raycast({{0, 0, 0}, Vector3::forward}, 20, hit, ~(1u << 3)));
    EXPECT_EQ(hit.collider->sceneObject().name, "far");
    far.transform().localPosition({3, 0, 9});
    EXPECT_FALSE(Physics::Raycast({{0, 0, 0}, Vector3::forward}, 20, hit, ~(1u << 3))) << "moved in this frame";
    RaycastHit hits[4];
    EXPECT_EQ(Physics::RaycastAll({{0, 0, 1}, Vector3::forward}, 20, hits, 4), 1);
    EXPECT_EQ(Physics::OverlapSphere({3, 0, 9}, 0.2f).size(), 1u);
}

TEST_F(PhysicsTest, BodiesFallRestAndTellWhomTheyMeet) {
    Box("ground", {0, -0.5f, 0}, {10, 1, 10});
    auto& jar = Box("jar", {0, 2, 0}, {0.4f, 0.4f, 0.4f});
    jar.AddComponent<RigidBody>();
    auto& witness = jar.AddComponent<Witness>();
    Frames(60);
    EXPECT_NEAR(jar.transform().position().y, 0.2, 0.05);
    EXPECT_EQ(witness.log, "!ground");
    Time::timeScale(0);
    jar.GetComponent<RigidBody>()->velocity({0, 5, 0});
    Frames(5);
    EXPECT_NEAR(jar.transform().position().y, 0.2, 0.05) << "nothing moves while time stands";
}

TEST_F(PhysicsTest, TriggersTellOfComingAndGoing) {
    auto& zone = Box("zone", {0, 1, 4}, {2, 2, 2});
    zone.GetComponent<BoxCollider>()->isTrigger = true;
    zone.GetComponent<BoxCollider>()->Rebuild();
    auto& witness = zone.AddComponent<Witness>();
    auto& walker = Walker({0, 0, 0});
    Frames(40, [&] { walker.Move({0, 0, 0.1f}); });
    EXPECT_EQ(witness.log, "+walker");
    Frames(40, [&] { walker.Move({0, 0, 0.1f}); });
    EXPECT_EQ(witness.log, "+walker-walker");
    walker.transform().position({0, 0, 4});
    Frames(1);
    World::Destroy(walker.sceneObject());
    Frames(2);
    EXPECT_EQ(witness.log, "+walker-walker+walker-walker") << "who is destroyed inside leaves, too";
}

TEST_F(PhysicsTest, AWalkerClimbsStepsSlidesAlongWallsAndKeepsToTheGround) {
    Box("ground", {0, -0.5f, 0}, {40, 1, 40});
    for (int i = 0; i < 4; i++) Box("step", {0, 0.1f + 0.2f * float(i), 3 + 0.5f * float(i)}, {4, 0.2f, 0.5f});
    Box("terrace", {0, 0.4f, 7.25f}, {4, 0.8f, 5});
    Box("wall", {0, 1, -3}, {10, 2, 0.2f});
    auto& walker = Walker({0, 0.05f, 0});
    Frames(90, [&] { walker.SimpleMove({0, 0, 2.5f}); });
    EXPECT_NEAR(walker.transform().position().y, 0.8, 0.05);
    EXPECT_TRUE(walker.isGrounded());
    int airborne = 0;
    Frames(72, [&] { walker.SimpleMove({0, 0, -2.5f}); airborne += !walker.isGrounded(); });
    EXPECT_NEAR(walker.transform().position().y, 0, 0.05);
    EXPECT_LT(airborne, 3) << "the feet keep to the stairs";
    Frames(90, [&] { walker.SimpleMove({1, 0, -2.5f}); });
    EXPECT_GT(walker.transform().position().z, -2.65) << "not through the wall";
    EXPECT_GT(walker.transform().position().x, 2) << "but along it";
    walker.transform().position({0, 0, 0});
    walker.Move({0, 0, -30});
    EXPECT_GT(walker.transform().position().z, -2.65) << "nor in one great leap";
}

TEST_F(PhysicsTest, SlopesAreWalkedUpToTheirLimit) {
    Box("ground", {0, -0.5f, 0}, {40, 1, 40});
    Box("slope", {-5, 0, 5}, {4, 0.2f, 8}, -30);
    Box("cliff", {5, 0, 5}, {4, 0.2f, 8}, -60);
    auto &up = Walker({-5, 0, 0}), &against = Walker({5, 0, 0});
    Frames(112, [&] { up.SimpleMove({0, 0, 2}); against.SimpleMove({0, 0, 2}); });
    EXPECT_GT(up.transform().position().y, 1.2);
    EXPECT_LT(against.transform().position().y, 0.5);
}

TEST_F(PhysicsTest, RoomOverheadDecidesWhetherOneCanStand) {
    Box("ground", {0, -0.5f, 0}, {10, 1, 10});
    Box("beam", {0, 1.4f, 0}, {2, 0.2f, 2});
    auto& walker = Walker({0, 0.02f, 0});
    walker.height = 1;
    walker.center = {0, 0.5f, 0};
    walker.Rebuild();
    EXPECT_FALSE(walker.HasRoom(1.7f));
    walker.transform().position({3, 0.02f, 0});
    EXPECT_TRUE(walker.HasRoom(1.7f));
}
