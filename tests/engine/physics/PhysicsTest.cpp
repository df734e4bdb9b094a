/*
 * Checks rays, overlaps, falling bodies, triggers, walkers and ragdolls against small scenes built
 * from boxes. A test places its objects, lets Frames drive clock, physics and world in turn, and
 * then looks at positions or at the log a Witness has kept. Lengths are in metres and a frame
 * lasts a thirtieth of a second, so speeds and frame counts give the distances expected. Ground
 * boxes are one high with their middle at -0.5, which puts the floor at y = 0.
 */
#include <gtest/gtest.h>

#include "engine/math/Random.h"
#include "engine/object/Layers.h"
#include "engine/object/World.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Ragdoll.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/Time.h"

using namespace Engine;

namespace {

// Keeps one text of what it was told: + for entering, - for leaving, ! for a contact, each
// followed by the other's name. Order and repeats both show, so "+walker-walker" means one visit
// and no more.
struct Witness : Component {
    LAMPLIT_OBJECT(Witness, (Component))
    std::string log;
    void OnTriggerEnter(Collider& other) override { log += "+" + other.sceneObject().name; }
    void OnTriggerExit(Collider& other) override { log += "-" + other.sceneObject().name; }
    void OnContact(const Contact& contact) override { log += "!" + contact.other.sceneObject().name; }
};

struct PhysicsTest : testing::Test {
    void SetUp() override { AddPhysicsClasses(); }
    // The time scale is shared by the tests, and one of them sets it to 0; without the reset the
    // next would stand still.
    void TearDown() override {
        World::Clear();
        Physics::Clear();
        Time::Reset();
    }
    // Creates the object inactive and switches it on last, so the collider first becomes active
    // with its final place, turn and size. A negative pitch raises the end that lies towards
    // positive z.
    static SceneObject& Box(const char* name, Vector3 at, Vector3 size, float pitch = 0) {
        auto& object = SceneObject::Create(name, nullptr, false);
        object.transform().localPosition(at);
        object.transform().localEulerAngles({pitch, 0, 0});
        object.AddComponent<BoxCollider>().size = size;
        object.SetActive(true);
        return object;
    }
    // The position given is that of the feet: on the floor a walker stays near y = 0.
    static CharacterController& Walker(Vector3 at) {
        auto& object = SceneObject::Create("walker");
        object.transform().localPosition(at);
        return object.AddComponent<CharacterController>();
    }
    // Runs the physics before the step, so what a step moves is met by the Update of the next
    // turn. The frame steps of components are not run here; a test that needs them calls World
    // itself.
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
    // Surrounds the start of the ray, which must look past it.
    Box("around", {0, 0, 0}, {1, 1, 1});
    RaycastHit hit;
    ASSERT_TRUE(Physics::Raycast({{0, 0, 0}, Vector3::forward}, 20, hit))
        << "the one it begins in does not count";
    EXPECT_EQ(hit.collider->sceneObject().name, "near");
    // The middle at 5 less half the size of 1.
    EXPECT_NEAR(hit.distance, 4.5, 0.01);
    EXPECT_EQ(hit.normal, -Vector3::forward);
    ASSERT_TRUE(Physics::Raycast({{0, 0, 0}, Vector3::forward}, 20, hit, ~(1u << 3)));
    EXPECT_EQ(hit.collider->sceneObject().name, "far");
    // No frame runs between this move and the next ray, so the query itself has to take the new
    // place into account.
    far.transform().localPosition({3, 0, 9});
    EXPECT_FALSE(Physics::Raycast({{0, 0, 0}, Vector3::forward}, 20, hit, ~(1u << 3)))
        << "moved in this frame";
    RaycastHit hits[4];
    // Starts beyond the box around the origin, whose far side is at 0.5, and the far box has been
    // moved aside; near is the one left.
    EXPECT_EQ(Physics::RaycastAll({{0, 0, 1}, Vector3::forward}, 20, hits, 4), 1);
    EXPECT_EQ(Physics::OverlapSphere({3, 0, 9}, 0.2f).size(), 1u);
}

TEST_F(PhysicsTest, BodiesFallRestAndTellWhomTheyMeet) {
    Box("ground", {0, -0.5f, 0}, {10, 1, 10});
    auto& jar = Box("jar", {0, 2, 0}, {0.4f, 0.4f, 0.4f});
    jar.AddComponent<RigidBody>();
    auto& witness = jar.AddComponent<Witness>();
    Frames(60);
    // Half the jar's height of 0.4 above the floor.
    EXPECT_NEAR(jar.transform().position().y, 0.2, 0.05);
    // Lying there for many frames adds no second contact.
    EXPECT_EQ(witness.log, "!ground");
    Time::timeScale(0);
    // With time running, 5 frames at this speed would lift the jar by more than half a metre.
    jar.GetComponent<RigidBody>()->velocity({0, 5, 0});
    Frames(5);
    EXPECT_NEAR(jar.transform().position().y, 0.2, 0.05) << "nothing moves while time stands";
}

TEST_F(PhysicsTest, TriggersTellOfComingAndGoing) {
    auto& zone = Box("zone", {0, 1, 4}, {2, 2, 2});
    zone.GetComponent<BoxCollider>()->isTrigger = true;
    // The box is active already, so the written field is applied here. Other tests leave this out
    // and let the frames that follow pick the change up.
    zone.GetComponent<BoxCollider>()->Rebuild();
    auto& witness = zone.AddComponent<Witness>();
    auto& walker = Walker({0, 0, 0});
    // 40 moves of 0.1 end at z = 4, the middle of a zone that reaches from 3 to 5. The next 40 end
    // at 8, well outside.
    Frames(40, [&] { walker.Move({0, 0, 0.1f}); });
    EXPECT_EQ(witness.log, "+walker");
    Frames(40, [&] { walker.Move({0, 0, 0.1f}); });
    EXPECT_EQ(witness.log, "+walker-walker");
    // Set inside without walking there, which must count as entering just the same.
    walker.transform().position({0, 0, 4});
    Frames(1);
    World::Destroy(walker.sceneObject());
    Frames(2);
    EXPECT_EQ(witness.log, "+walker-walker+walker-walker") << "who is destroyed inside leaves, too";
}

TEST_F(PhysicsTest, AWalkerClimbsStepsSlidesAlongWallsAndKeepsToTheGround) {
    Box("ground", {0, -0.5f, 0}, {40, 1, 40});
    // The tops lie at 0.2, 0.4, 0.6 and 0.8, and the terrace goes on at 0.8 from z = 4.75.
    for (int i = 0; i < 4; i++)
        Box("step", {0, 0.1f + 0.2f * float(i), 3 + 0.5f * float(i)}, {4, 0.2f, 0.5f});
    Box("terrace", {0, 0.4f, 7.25f}, {4, 0.8f, 5});
    Box("wall", {0, 1, -3}, {10, 2, 0.2f});
    auto& walker = Walker({0, 0.05f, 0});
    // 3 seconds at 2.5 make 7.5 metres, which ends on the terrace.
    Frames(90, [&] { walker.SimpleMove({0, 0, 2.5f}); });
    EXPECT_NEAR(walker.transform().position().y, 0.8, 0.05);
    EXPECT_TRUE(walker.isGrounded());
    int airborne = 0;
    // 2.4 seconds back are 6 metres, past the lowest step, which begins at z = 2.75. Without being
    // held to the ground a walker would leave each edge in the air, and airborne would grow beyond
    // the few frames allowed.
    Frames(72, [&] {
        walker.SimpleMove({0, 0, -2.5f});
        airborne += !walker.isGrounded();
    });
    EXPECT_NEAR(walker.transform().position().y, 0, 0.05);
    EXPECT_LT(airborne, 3) << "the feet keep to the stairs";
    // The wall's face is at z = -2.9. The push into it must be lost, while the 1 metre per second
    // along x goes on for 3 seconds.
    Frames(90, [&] { walker.SimpleMove({1, 0, -2.5f}); });
    EXPECT_GT(walker.transform().position().z, -2.65) << "not through the wall";
    EXPECT_GT(walker.transform().position().x, 2) << "but along it";
    walker.transform().position({0, 0, 0});
    // Far longer than the wall is thick: a test of the end point alone would find free space
    // behind it.
    walker.Move({0, 0, -30});
    EXPECT_GT(walker.transform().position().z, -2.65) << "nor in one great leap";
}

TEST_F(PhysicsTest, SlopesAreWalkedUpToTheirLimit) {
    Box("ground", {0, -0.5f, 0}, {40, 1, 40});
    // The middle lies on the floor, so the near half is buried and the surface comes out of the
    // ground a little before z = 5.
    Box("slope", {-5, 0, 5}, {4, 0.2f, 8}, -30);
    Box("cliff", {5, 0, 5}, {4, 0.2f, 8}, -60);
    auto &up = Walker({-5, 0, 0}), &against = Walker({5, 0, 0});
    // About 7.5 metres of way. At 30 degrees the last 2.5 of them climb some 1.4 metres, while at
    // 60 degrees the walker has to stay near the foot.
    Frames(112, [&] {
        up.SimpleMove({0, 0, 2});
        against.SimpleMove({0, 0, 2});
    });
    EXPECT_GT(up.transform().position().y, 1.2);
    EXPECT_LT(against.transform().position().y, 0.5);
}

TEST_F(PhysicsTest, RoomOverheadDecidesWhetherOneCanStand) {
    Box("ground", {0, -0.5f, 0}, {10, 1, 10});
    Box("beam", {0, 1.4f, 0}, {2, 0.2f, 2});
    auto& walker = Walker({0, 0.02f, 0});
    walker.height = 1;
    // Half the height, so the feet stay at the object's own position when the walker shrinks.
    walker.center = {0, 0.5f, 0};
    walker.Rebuild();
    // The beam's underside is at 1.3: enough for the present height of 1, too low for 1.7. At x =
    // 3 the beam, which ends at 1, is no longer overhead.
    EXPECT_FALSE(walker.HasRoom(1.7f));
    walker.transform().position({3, 0.02f, 0});
    EXPECT_TRUE(walker.HasRoom(1.7f));
}

namespace {

// Destroys itself and its visitor from inside the call, the hardest moment for whoever is handing
// out trigger calls. An entry counts 1 and a leaving 100, so a result of 1 proves a single entry
// and no leaving.
struct Mine : Component {
    LAMPLIT_OBJECT(Mine, (Component))
    int steps = 0;
    void OnTriggerEnter(Collider& other) override {
        steps++;
        // Destroy leaves the object in place until later, but it is already absent to others.
        // DestroyNow takes the visitor away on the spot.
        World::Destroy(sceneObject());
        World::DestroyNow(other.sceneObject());
    }
    void OnTriggerExit(Collider&) override { steps += 100; }
};

// Builds the mesh from the triangles of a default box collider. Corners are not shared: each gets
// a vertex of its own.
Pin<Mesh> Cube() {  // of one metre
    auto mesh = New<Mesh>();
    MeshSection& section = mesh->sections.emplace_back();
    for (auto& corner : New<BoxCollider>()->Triangles()) {
        // Read before the vertex is added, so the size is the index that vertex will get.
        section.indices.push_back(uint32_t(section.vertices.size()));
        section.vertices.emplace_back().position = corner;
    }
    return mesh;
}

}  // namespace

TEST_F(PhysicsTest, EveryFormIsMetFromOutsideAndNotFromInside) {
    const struct {
        const char* what;
        std::function<Collider&(SceneObject&)> add;
    } forms[] = {
        {"box", [](SceneObject& o) -> Collider& { return o.AddComponent<BoxCollider>(); }},
        {"sphere", [](SceneObject& o) -> Collider& { return o.AddComponent<SphereCollider>(); }},
        {"capsule",
         [](SceneObject& o) -> Collider& {
             auto& capsule = o.AddComponent<CapsuleCollider>();
             // Makes the capsule's front reach as far as that of the other forms, half a metre
             // from its middle.
             capsule.radius = 0.5f;
             return capsule;
         }},
        {"mesh",
         [](SceneObject& o) -> Collider& {
             auto& mesh = o.AddComponent<MeshCollider>();
             mesh.mesh = Cube();
             return mesh;
         }},
        {"mirrored mesh",
         [](SceneObject& o) -> Collider& {
             // A negative scale turns the winding of the triangles around, yet the outside must
             // stay the outside.
             o.transform().localScale({-1, 1, 1});
             auto& mesh = o.AddComponent<MeshCollider>();
             mesh.mesh = Cube();
             return mesh;
         }},
        {"convex mesh",
         [](SceneObject& o) -> Collider& {
             auto& mesh = o.AddComponent<MeshCollider>();
             mesh.mesh = Cube();
             mesh.convex = true;
             return mesh;
         }},
    };
    // Each form is tried alone, as scenery, and then with a body, since both have to answer
    // queries alike.
    for (bool falls : {false, true}) {
        for (auto& form : forms) {
            auto& object = SceneObject::Create("thing", nullptr, false);
            object.transform().localPosition({10, 0, 0});
            // Written while the object is inactive. The middle at z = 2 puts the front at 1.5,
            // which is 6.5 from a ray that starts at -5.
            form.add(object).center = {0, 0, 2};
            if (falls) object.AddComponent<RigidBody>();
            object.SetActive(true);
            RaycastHit hit;
            ASSERT_TRUE(Physics::Raycast({{10, 0, -5}, Vector3::forward}, 20, hit)) << form.what;
            EXPECT_NEAR(hit.distance, 6.5, 0.05) << form.what;
            EXPECT_LT(hit.normal.z, -0.99) << form.what;
            // Starts at 2.1, inside the form, and must not report the far side at 2.5 either.
            EXPECT_FALSE(Physics::Raycast({{10, 0, 2.1f}, Vector3::forward}, 20, hit))
                << "inside the " << form.what;
            // The sphere reaches to 1.55, just past the front at 1.5; the smaller one below ends
            // at 1.45, just short of it.
            EXPECT_EQ(Physics::OverlapSphere({10, 0, 1.3f}, 0.25f).size(), 1u) << form.what;
            EXPECT_EQ(Physics::OverlapSphere({10, 0, 1.3f}, 0.15f).size(), 0u) << form.what;
            EXPECT_EQ(Physics::OverlapBox({10, 0, 1.2f}, {0.2f, 0.2f, 1}, Quaternion::Euler(0, 0, 45)).size(),
                      1u)
                << form.what;
            World::Destroy(object);
            EXPECT_FALSE(Physics::Raycast({{10, 0, -5}, Vector3::forward}, 20, hit)) << "absent at once";
            // Lets the destruction finish before the next form is put in the same place.
            Frames(1);
        }
    }
}

TEST_F(PhysicsTest, TriggersAreHitUnlessTheyLieOnTheIgnoredLayer) {
    auto& zone = Box("zone", {0, 0, 5}, {1, 1, 1});
    zone.GetComponent<BoxCollider>()->isTrigger = true;
    Frames(1);
    RaycastHit hit;
    Ray ray{{0, 0, 0}, Vector3::forward};
    EXPECT_TRUE(Physics::Raycast(ray, 20, hit));
    // Pass lets the ray go through triggers even though the mask holds their layer.
    EXPECT_FALSE(Physics::Raycast(ray, 20, hit, Physics::everything, Triggers::Pass));
    zone.layer = Layers::Find("Ignore Raycast");
    // The mask used when none is given leaves this layer out; naming everything brings it back.
    EXPECT_FALSE(Physics::Raycast(ray, 20, hit));
    EXPECT_TRUE(Physics::Raycast(ray, 20, hit, Physics::everything));
}

TEST_F(PhysicsTest, HitZonesFollowTheirBonesAndNameThemselves) {
    auto& monster = SceneObject::Create("monster", nullptr, false);
    // The one body of the whole tree: the colliders below it have none of their own and must find
    // this one.
    monster.AddComponent<RigidBody>().kinematic = true;
    auto& arm = SceneObject::Create("arm", &monster);
    arm.layer = 11;
    arm.AddComponent<SphereCollider>().radius = 0.2f;
    SceneObject::Create("body", &monster).AddComponent<CapsuleCollider>();
    auto& senses = SceneObject::Create("senses", &monster).AddComponent<SphereCollider>();
    senses.isTrigger = true;
    // Wide enough to hold the monster's own arm and body, which must not be told as visitors.
    senses.radius = 3;
    monster.SetActive(true);
    // Moved after it was switched on, as an animation would do, so the hit zone has to follow a
    // bone under a body.
    arm.transform().localPosition({0, 2, 0});
    RaycastHit hit;
    ASSERT_TRUE(Physics::Raycast({{0, 2, -9}, Vector3::forward}, 20, hit, 1u << 11));
    EXPECT_EQ(hit.collider->sceneObject().name, "arm");
    EXPECT_EQ(hit.collider->body().Get(), monster.GetComponent<RigidBody>().Get());

    auto& heard = senses.sceneObject().AddComponent<Witness>();
    auto& felt = monster.AddComponent<Witness>();
    auto& walker = Walker({0, 0, 8});
    Frames(2);
    EXPECT_EQ(heard.log, "") << "the own body is no visitor";
    // 2 is within the radius of 3; the 8 it came from is not.
    walker.transform().position({0, 0, 2});
    Frames(2);
    EXPECT_EQ(heard.log, "+walker");
    EXPECT_EQ(felt.log, "+walker") << "the body above is told, too";
    senses.sceneObject().SetActive(false);
    Frames(2);
    EXPECT_EQ(felt.log, "+walker-walker") << "a trigger that is switched off lets everyone go";
}

TEST_F(PhysicsTest, WhatAListenerDestroysIsToldNothingFurther) {
    auto& zone = Box("zone", {0, 1, 0}, {4, 2, 4});
    zone.GetComponent<BoxCollider>()->isTrigger = true;
    auto& mine = zone.AddComponent<Mine>();
    // Keeps the memory of the component, so steps can be read after the zone is destroyed.
    Pin<Component> stays(&mine);
    // Both stand in the zone from the start, so two entries are due in the same update.
    Ref<SceneObject> first(Walker({0, 0, 0}).sceneObject()), second(Walker({1, 0, 0}).sceneObject());
    Frames(3);
    EXPECT_EQ(mine.steps, 1);
    // The first entry removes its walker and the zone. The second is then no longer told, so
    // exactly one walker is left, whichever came first.
    EXPECT_NE(bool(first), bool(second)) << "one of them was too late";
}

TEST_F(PhysicsTest, LayersThatDoNotMeetPassEachOther) {
    auto& ground = Box("ground", {0, -0.5f, 0}, {10, 1, 10});
    ground.layer = 12;
    auto& shard = Box("shard", {0, 0.5f, 0}, {0.4f, 0.4f, 0.4f});
    shard.AddComponent<RigidBody>();
    Frames(40);
    EXPECT_NEAR(shard.transform().position().y, 0.2, 0.05);
    shard.layer = 16;
    // Forbids the pair after the shard has come to rest, so a contact that exists already has to
    // be given up.
    Physics::LayersMeet(12, 16, false);
    // Far too slow to carry the shard anywhere: the drop below -1 can come only from the ground no
    // longer holding it.
    shard.GetComponent<RigidBody>()->velocity({0, 0.01f, 0});
    Frames(30);
    // The rule belongs to the pair of layers and not to these objects, so it is put back.
    Physics::LayersMeet(12, 16, true);
    EXPECT_LT(shard.transform().position().y, -1) << "also when it lay there already";
}

TEST_F(PhysicsTest, AJarBreaksIntoShardsThatFlyAndComeToRest) {
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    auto& jar = SceneObject::Create("jar");
    jar.transform().localPosition({0, 0.5f, 0});
    std::vector<SceneObject*> shards;
    for (float side : {-0.3f, 0.3f}) {
        auto& shard = SceneObject::Create("shard", &jar, false);
        shard.transform().localScale({0.3f, 0.3f, 0.3f});
        auto& form = shard.AddComponent<MeshCollider>();
        form.mesh = Cube();
        // Local units under a scale of 0.3: -0.3 / 0.3 = -1, which is again 0.3 metres in the
        // world.
        form.center = {side / 0.3f, 0, 0};  // all shards share the jar's middle as their own point
        // Holds the shard in place until the jar breaks, as the check after ten frames shows.
        shard.AddComponent<RigidBody>().kinematic = true;
        shard.SetActive(true);
        shards.push_back(&shard);
    }
    Frames(10);
    EXPECT_EQ(shards[0]->transform().position(), Vector3(0, 0.5f, 0));
    for (SceneObject* shard : shards) {
        auto body = shard->GetComponent<RigidBody>();
        // Has to come before the push, since a kinematic body is not moved by forces.
        body->kinematic = false;
        body->AddExplosionForce(300, jar.transform().position(), 1.3f);
    }
    Frames(150);
    // The shard's own position is the jar's middle and not the middle of the piece, so the
    // collider's centre is carried into the world instead.
    auto middle = [](SceneObject* shard) {
        return shard->transform().TransformPoint(shard->GetComponent<Collider>()->center);
    };
    // Began at -0.3, so it has at least doubled its distance from the jar.
    EXPECT_LT(middle(shards[0]).x, -0.6);
    EXPECT_GT(middle(shards[1]).x, 0.6);
    EXPECT_NEAR(middle(shards[0]).y, 0.15, 0.08);
    // Destroys the body component and not the object; the collider has to live on without it.
    for (SceneObject* shard : shards) World::Destroy(*shard->GetComponent<RigidBody>());
    Frames(1);
    Vector3 rest = middle(shards[0]);
    RaycastHit hit;
    ASSERT_TRUE(Physics::Raycast({rest + Vector3{0, 2, 0}, -Vector3::up}, 5, hit));
    EXPECT_EQ(hit.collider->sceneObject().name, "shard") << "the pieces stay, as scenery";
}

TEST_F(PhysicsTest, WhatLayOnSomethingFallsWhenThatGoes) {
    Box("ground", {0, -0.5f, 0}, {10, 1, 10});
    auto& table = Box("table", {0, 0.5f, 0}, {2, 1, 2});
    auto& cup = Box("cup", {0, 1.2f, 0}, {0.2f, 0.2f, 0.2f});
    cup.AddComponent<RigidBody>();
    // Over six seconds, long enough for the cup to lie still on the table's top at 1. It has to
    // notice that its support is gone though nothing touches it.
    Frames(200);
    EXPECT_NEAR(cup.transform().position().y, 1.1, 0.05);
    table.SetActive(false);
    Frames(60);
    EXPECT_NEAR(cup.transform().position().y, 0.1, 0.05);
}

TEST_F(PhysicsTest, AWalkerIsPlacedWhereverOneWrites) {
    Box("ground", {0, -0.5f, 0}, {60, 1, 60});
    auto& walker = Walker({0, 0.02f, 0});
    Frames(3, [&] { walker.SimpleMove({}); });
    walker.enabled(false);
    walker.Move({5, 0, 0});
    EXPECT_EQ(walker.transform().position().x, 0) << "off, it does not move";
    walker.transform().position({20, 0.02f, 0});
    walker.enabled(true);
    // A move of no length is enough to find the ground at the new place.
    walker.Move({});
    EXPECT_TRUE(walker.isGrounded());
    EXPECT_NEAR(walker.transform().position().x, 20, 0.01);
    // Written from outside while the controller is on: its next move must start here and not where
    // it last stood.
    walker.transform().position({-20, 0.02f, 0});
    Frames(3, [&] { walker.SimpleMove({0, 0, 1}); });
    EXPECT_NEAR(walker.transform().position().x, -20, 0.01) << "also while it is on";

    // Crouching is written, not announced.
    Box("beam", {-20, 1.3f, 3}, {4, 0.2f, 1});
    // 6 metres of way, but the beam's underside is at 1.2 and its near face at z = 2.5.
    Frames(90, [&] { walker.SimpleMove({0, 0, 2}); });
    EXPECT_LT(walker.transform().position().z, 2.3) << "too tall";
    walker.height = 0.95f;
    // Half of 0.95 keeps the feet on the floor. No Rebuild follows, so the next move has to notice
    // both fields by itself.
    walker.center = {0, 0.475f, 0};
    Frames(90, [&] { walker.SimpleMove({0, 0, 2}); });
    EXPECT_GT(walker.transform().position().z, 4);
    RaycastHit hit;
    // Passes 1.2 above the feet, over the crouching walker's 0.95. The mask holds all layers, so a
    // shape left at its old height would be hit.
    EXPECT_FALSE(Physics::Raycast({walker.transform().position() + Vector3{0, 1.2f, -3}, Vector3::forward}, 6,
                                  hit, ~0u));
}

TEST_F(PhysicsTest, NoDashGoesThroughAThinWall) {
    Box("ground", {0, -0.5f, 0}, {60, 1, 60});
    Box("paper", {0, 1, 5}, {60, 2, 0.02f});
    for (int turn = -60; turn <= 60; turn += 15) {
        auto& walker = Walker({0, 0.02f, 0});
        // 50 metres per second are about 1.67 a frame, more than eighty times the wall's 0.02. At
        // 60 degrees half of that still goes towards the wall, some 10 metres in 12 frames.
        Vector3 way = Quaternion::Euler(0, float(turn), 0) * Vector3{0, 0, 50};
        Frames(12, [&] { walker.SimpleMove(way); });
        EXPECT_LT(walker.transform().position().z, 4.75) << turn;
        // Takes the walker away at once, so that the next one starts with nobody in its place.
        World::DestroyNow(walker.sceneObject());
    }
}

TEST_F(PhysicsTest, ASleeperDoesNotLeaveItsTrigger) {
    Box("ground", {0, -0.5f, 0}, {10, 1, 10});
    auto& zone = Box("zone", {0, 1, 0}, {4, 2, 4});
    zone.GetComponent<BoxCollider>()->isTrigger = true;
    auto& witness = zone.AddComponent<Witness>();
    Box("cup", {0, 0.3f, 0}, {0.2f, 0.2f, 0.2f}).AddComponent<RigidBody>();
    // Ten seconds, so the cup lies still for most of them. Rest must not be taken for leaving, nor
    // waking for a second entry.
    Frames(300);
    EXPECT_EQ(witness.log, "+cup");
}

// Whatever stands around, a walker pushed about in a closed yard is never in a wall, and never out of the
// yard.
TEST_F(PhysicsTest, AWalkerNeverEndsInOrBehindAWall) {
    // A fixed seed builds the same yard and the same walk each run, so a frame number from a
    // failure can be found again.
    Random::Seed(3);
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    for (float side : {-1.0f, 1.0f}) {
        Box("wall", {side * 8, 1.5f, 0}, {0.3f, 3, 16.3f});
        Box("wall", {0, 1.5f, side * 8}, {16.3f, 3, 0.3f});
    }
    for (int i = 0; i < 40; i++) {
        Vector3 size{Random::Range(0.3f, 3.0f), Random::Range(0.1f, 2.5f), Random::Range(0.3f, 3.0f)};
        Vector3 at{Random::Range(-7.0f, 7.0f), size.y / 2, Random::Range(-7.0f, 7.0f)};
        // Keeps the middle free, where the walker starts.
        if (at.Length() < 3) continue;
        auto& block = Box("block", at, size);
        block.transform().localEulerAngles({0, Random::Range(0.0f, 90.0f), 0});
    }
    auto& walker = Walker({0, 0.02f, 0});
    Vector3 way;
    int stuck = 0, inside = 0;
    for (int i = 0; i < 6000; i++) {
        // A new direction every 20 frames, with speeds from 1 to 20: slow pushing into corners as
        // well as leaps of two thirds of a metre a frame.
        if (i % 20 == 0)
            way = Quaternion::Euler(0, Random::Range(0.0f, 360.0f), 0) *
                  Vector3{0, 0, Random::Range(1.0f, 20.0f)};
        Vector3 before = walker.transform().position();
        Frames(1, [&] { walker.SimpleMove(way); });
        Vector3 now = walker.transform().position();
        // The walls' middles are at 8, so reaching that would mean standing inside one.
        ASSERT_LT(std::max(std::abs(now.x), std::abs(now.z)), 8) << "frame " << i;
        ASSERT_GT(now.y, -0.1) << "frame " << i;
        // Three spheres, one above the other, stand for the walker's trunk. The lowest ends at
        // 0.35 - 0.24 = 0.11, clear of the floor, so whatever else they touch is a block or a
        // wall.
        for (float height : {0.35f, 0.85f, 1.35f})
            for (auto& met : Physics::OverlapSphere(now + Vector3{0, height, 0}, 0.24f))
                inside += met->sceneObject().name != "walker";
        // Counts frames in a row with less than a millimetre of way; a single one that moves
        // starts it anew.
        stuck = (now - before).Length() < 0.001f ? stuck + 1 : 0;
        // 12 directions of 20 frames make 240. Standing still for one direction is fair, as it may
        // point into a corner.
        ASSERT_LT(stuck, 240) << "stuck for twelve directions in frame " << i << " at " << now.x << ", "
                              << now.y << ", " << now.z;
    }
    EXPECT_EQ(inside, 0);
}

// Somebody walks at one who stands before a gap: he is moved aside, not through it.
TEST_F(PhysicsTest, NobodyIsPressedThroughANarrowGap) {
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    for (float side : {-1.0f, 1.0f}) Box("post", {side * 0.45f, 1, 1}, {0.5f, 2, 0.5f});  // 40 cm apart
    // Straight at him, slightly off, and well to the side: the first leaves no side to prefer.
    for (float aside : {0.0f, 0.05f, 0.3f}) {
        auto& walker = Walker({0, 0.02f, 0.2f});
        auto& crowd = SceneObject::Create("crowd");
        crowd.AddComponent<RigidBody>().kinematic = true;
        crowd.AddComponent<CapsuleCollider>().center = {0, 0.85f, 0};
        crowd.transform().localPosition({aside, 0, -2});
        // 0.05 a frame takes the crowd from -2 to 0.6 in about 52 frames, past the 0.2 where the
        // walker stood. For the rest it stays and keeps pressing.
        Frames(90, [&] {
            if (crowd.transform().position().z < 0.6f)
                crowd.transform().localPosition(crowd.transform().position() + Vector3{0, 0, 0.05f});
            // He does not walk by himself, but a move of no speed still gives the controller the
            // chance to give way.
            walker.SimpleMove({});
        });
        EXPECT_LT(walker.transform().position().z, 0.8f) << aside;
        World::DestroyNow(walker.sceneObject());
        World::DestroyNow(crowd);
    }
}

TEST_F(PhysicsTest, APuppetFallsWithItsLimbsTogetherAndRisesAgain) {
    Box("ground", {0, -0.5f, 0}, {20, 1, 20});
    auto& puppet = SceneObject::Create("puppet", nullptr, false);
    puppet.transform().localPosition({0, 0.9f, 0});
    std::vector<SceneObject*> limbs;
    const struct {
        // The index of the limb this one hangs on, or -1 for the puppet itself. A limb must come
        // after the one it names, because that one is looked up while the list is being filled.
        int above;
        // The joint is the limb's place under its parent, while middle and size shape its box
        // around that joint.
        Vector3 joint, middle, size;
    } parts[] = {
        {-1, {0, 0, 0}, {0, 0.25f, 0}, {0.4f, 0.5f, 0.25f}},
        {0, {0, 0.5f, 0}, {0, 0.15f, 0}, {0.25f, 0.3f, 0.25f}},
        {0, {0.25f, 0.45f, 0}, {0, -0.3f, 0}, {0.1f, 0.6f, 0.1f}},
        {0, {-0.12f, 0, 0}, {0, -0.22f, 0}, {0.15f, 0.42f, 0.15f}},
        {3, {0, -0.45f, 0}, {0, -0.22f, 0}, {0.12f, 0.4f, 0.12f}},
    };
    for (auto& part : parts) {
        auto& limb = SceneObject::Create("limb", part.above < 0 ? &puppet : limbs[size_t(part.above)]);
        limb.transform().localPosition(part.joint);
        auto& box = limb.AddComponent<BoxCollider>();
        box.center = part.middle, box.size = part.size;
        auto& body = limb.AddComponent<RigidBody>();
        body.kinematic = true;
        body.mass = 8;
        limbs.push_back(&limb);
    }
    // Added when the limbs and their bodies are in place, and before the puppet is switched on.
    auto& ragdoll = puppet.AddComponent<Ragdoll>();
    puppet.SetActive(true);
    // Writes the standing pose each frame and then runs the steps that come after a frame. While
    // the puppet is down, the limbs must end up where the physics has them in spite of this.
    auto animate = [&] {  // whose pose the physics has to outdo
        for (size_t i = 0; i < limbs.size(); i++) {
            limbs[i]->transform().localPosition(parts[i].joint);
            limbs[i]->transform().localRotation({});
        }
        World::RunAfterFrameSteps();
    };
    // Frames leaves these steps out, so they are run once by hand before the first of its turns.
    World::RunFrameSteps();
    Frames(10, animate);
    EXPECT_EQ(limbs[0]->transform().position(), Vector3(0, 0.9f, 0)) << "it stands as animated";

    ragdoll.state(RagdollState::Dead);
    limbs[1]->GetComponent<RigidBody>()->AddForce({0, 0, 1500}, limbs[1]->transform().position());
    // Asked for before any physics has run: the puppet must still fall and come to rest first, and
    // then lie still.
    ragdoll.state(RagdollState::Frozen);
    float apart = 0;
    Frames(300, [&] {
        animate();
        // Begins at 1, since the first limb hangs on no other and is free to move away from the
        // puppet.
        for (size_t i = 1; i < limbs.size(); i++)
            apart = std::max(apart, Vector3::Distance(limbs[i]->transform().localPosition(), parts[i].joint));
    });
    EXPECT_LT(limbs[1]->transform().position().y, 0.5) << "its head is down";
    EXPECT_GT(limbs[1]->transform().position().z, 0.3) << "where it was pushed to";
    EXPECT_LT(apart, 0.1) << "the limbs hold together";
    Vector3 lies = limbs[1]->transform().position();
    Frames(30, animate);
    // Compared exactly: a frozen puppet does not even tremble.
    EXPECT_EQ(limbs[1]->transform().position(), lies);
    RaycastHit hit;
    Vector3 middle = limbs[1]->transform().TransformPoint({0, 0.15f, 0});
    // The ray ends 0.05 above the middle of the head, so it has to meet the top of the box there.
    EXPECT_TRUE(Physics::Raycast({middle + Vector3{0, 3, 0}, -Vector3::up}, 2.95f, hit))
        << "and can be hit there";

    ragdoll.state(RagdollState::Active);
    Frames(2, animate);
    // The animation rules again: 0.9 for the puppet and 0.5 for the joint make 1.4.
    EXPECT_EQ(limbs[1]->transform().position(), Vector3(0, 1.4f, 0));
    ragdoll.state(RagdollState::Dead);
    Frames(5, animate);
    World::DestroyNow(*limbs[3]);  // with the lower leg
    // The upper leg and the lower one under it are gone, so animate must not reach for them.
    limbs.resize(3);
    Frames(5, animate);
    // The ragdoll goes on falling with a part of its limbs missing.
    EXPECT_LT(limbs[0]->transform().position().y, 0.9);
}
