/*
 * Tests what an agent sees and hears among simple boxes. An AgentSee on the head looks through the
 * targets of its watcher and tells whom it finds and loses, which is noted as a name with "+" or
 * "-". The shapes of sight are also asked directly, point by point. Hearing goes the other way: it
 * starts at the noise, TrySensor() returns the ears that it reaches, and the caller then tells
 * each of them. No frames pass here, as the tests call the eye themselves.
 */
#include "../core/CoreTest.h"
#include "engine/object/Layers.h"
#include "engine/physics/Collider.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/AgentHear.h"
#include "framework/kit/AgentSee.h"
#include "framework/kit/KitClasses.h"

namespace {

class Watcher : public Component, public ISee {
    LAMPLIT_OBJECT(Watcher, (Component))

public:
    std::vector<Ref<ISensorTarget>> targets;
    bool isAwake = true;
    const std::vector<Ref<ISensorTarget>>& seeTargetList() const override { return targets; }
    bool canSee() const override { return isAwake; }
};

class Visible : public AgentSensorPoint {
    LAMPLIT_OBJECT(Visible, (AgentSensorPoint))

public:
    bool isThere = true;
    bool isSenserable() const override { return isThere; }
};

// Somebody stands at the origin and looks along z, the eyes 1.6 m high.
struct SensesTest : CoreTest {
    Ref<Watcher> watcher;
    Ref<AgentSee> eye;

    void SetUp() override {
        CoreTest::SetUp();
        AddKitClasses();
        auto& body = SceneObject::Create("Watcher");
        watcher = body.AddComponent<Watcher>();
        auto& head = SceneObject::Create("Head", &body);
        head.transform().localPosition({0, 1.6f, 0});
        eye = head.AddComponent<AgentSee>();
        // Ten units far and 90 degrees wide, which is 45 to either side.
        eye->includeSights.push_back(New<DistanceEyeSight>(head.transform(), 10, 90));
        // The text is kept as a bare pointer by the handler, so it has to be a literal or
        // something else that outlives the eye.
        auto tell = [](const char* what) {
            return [=](const Ref<ISensorTarget>& target) {
                Note(target->transform().sceneObject().name + what);
            };
        };
        eye->onFousTarget.Add(tell("+"));
        eye->onLoseTarget.Add(tell("-"));
    }
    // The order of the calls is that of the target list, and the notes about several targets come
    // in the same order.
    Visible& Show(const std::string& name, const Vector3& place) {
        auto& point = SceneObject::Create(name).AddComponent<Visible>();
        point.transform().position(place);
        watcher->targets.push_back(Ref<ISensorTarget>(point));
        return point;
    }
    // Made inactive, so that the layer, place and size are set before the collider comes to life.
    SceneObject& Box(const char* layer, const Vector3& center, const Vector3& size, bool isTrigger = false) {
        auto& object = SceneObject::Create(layer, nullptr, false);
        object.layer = Layers::Find(layer);
        object.transform().position(center);
        auto& box = object.AddComponent<BoxCollider>();
        box.size = size;
        box.isTrigger = isTrigger;
        object.SetActive(true);
        return object;
    }
    // Five calls hold one look of the eye, so the default lets it look once.
    void Look(int calls = 5) {
        while (calls--) eye->OnUpdate();
    }
    static bool Hears(const Vector3& noise, float radius) {
        return !AgentHear::TrySensor(noise, radius).empty();
    }
};

}  // namespace

TEST_F(SensesTest, OneIsSeenThroughAGapAndHiddenBehindAJar) {
    Box("Wall", {-2, 1.5f, 4}, {3.4f, 3, 0.2f});  // two walls with a gap of 0.6 m before the watcher
    Box("Wall", {2, 1.5f, 4}, {3.4f, 3, 0.2f});
    Box("Props", {0, 0.5f, 6}, {0.7f, 1, 0.7f});  // and a jar behind it
    Box("Default", {0, 1, 5}, {4, 2, 4}, true);   // rooms of sound and the like hide nobody
    auto& player = Show("player", {0, 1.5f, 7});
    Look();
    EXPECT_EQ(Told(), "player+");
    // The line from the eye at 1.6 m now sinks to about 0.8 m at the front of the jar, below its
    // top at 1 m. Before, it passed over it at about 1.5 m.
    player.transform().position({0, 0.6f, 7});  // crouches behind the jar
    Look();
    EXPECT_EQ(Told(), "player-");
    player.transform().position({0, 1.5f, 7});
    Look();
    // At the walls, 4 m away, the line is now about 0.86 m to the side, while the gap ends at 0.3.
    player.transform().position({1.5f, 1.5f, 7});  // steps aside
    Look();
    EXPECT_EQ(Told(), "player+ player-");
}

TEST_F(SensesTest, AnEyeLooksEveryFifthTimeAndLosesOneAtOnce) {
    auto &a = Show("a", {0, 1.6f, 5}), &b = Show("b", {1, 1.6f, 5}), &c = Show("c", {2, 1.6f, 5});
    Look(4);
    EXPECT_EQ(Told(), "");
    Look(1);
    EXPECT_EQ(Told(), "a+ b+ c+");
    // Both vanish together, but a look tells of one loss only: the first five calls give "a-", the
    // next five "b-". New targets are told of all in one look.
    for (auto* gone : {&a, &b}) gone->transform().position({0, 1.6f, -5});
    Look();
    EXPECT_EQ(Told(), "a-");
    Look();
    EXPECT_EQ(Told(), "b-");

    watcher->isAwake = false;
    a.transform().position({0, 1.6f, 5});
    // Ten calls would hold two looks, and a stands in full view, but a watcher that can't see is
    // told nothing.
    Look(10);
    EXPECT_EQ(Told(), "");
    watcher->isAwake = true;
    Look();
    EXPECT_EQ(Told(), "a+");
    watcher->targets.clear();  // nobody's target any more, c ends without a word
    c.isThere = false;
    // Destroyed while it is in view. The handlers read the name through the target, so the eye has
    // to drop it without calling them. Two looks follow, as there are two to let go, a and c.
    World::Destroy(a.sceneObject());
    Look();
    Look();
    EXPECT_EQ(Told(), "");
    EXPECT_TRUE(eye->onViewTarget.empty());
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(SensesTest, SightsHaveTheirShapes) {
    // Moved and turned, so that a sight which mixes up its own space with that of the world gives
    // wrong answers.
    auto& from = SceneObject::Create("from").transform();
    from.position({1, 0, 0});
    from.eulerAngles({0, 90, 0});  // looks along x
    struct Case {
        Pin<IEyeSight> sight;
        Vector3 point;  // as seen from there: right, up, forward
        bool inside;
    };
    // The cone reaches from 1 to 10 ahead. At a depth of 5 its 90 degrees make it 5 high to either
    // side, and the ratio of 2 makes it 10 wide. With a near distance of 0, as in flat, it
    // contains nothing. The sector leaves height out of its angle, so a point 9 straight above is
    // inside. The ball is centred 3 above and covers heights from 1 to 5.
    Pin<IEyeSight> cone = New<ConicalEyeSight>(from, 10, 1, 90, 2),
                   sector = New<DistanceEyeSight>(from, 10, 90),
                   ball = New<Spherical>(from, 2, Vector3(0, 3, 0)),
                   flat = New<ConicalEyeSight>(from, 10, 0, 90, 2), blind = New<Spherical>(from, 2);
    // A blind sight contains nothing, not even a point 1 away within its radius of 2.
    blind->isBlind(true);
    // A point 5 away on the level, turned from straight ahead, to try both sides of the sector's
    // edge at 45 degrees.
    auto aside = [](float degrees) {
        return Vector3(std::sin(degrees * toRadians), 0, std::cos(degrees * toRadians)) * 5;
    };
    for (auto& [sight, point, inside] : std::vector<Case>{{cone, {0, 0, 5}, true},
                                                          {cone, {9.9f, 4.9f, 5}, true},
                                                          {cone, {0, 5.1f, 5}, false},
                                                          {cone, {10.1f, 0, 5}, false},
                                                          {cone, {0, 0, 0.9f}, false},
                                                          {cone, {0, 0, 10.1f}, false},
                                                          {cone, {0, 0, -5}, false},
                                                          {flat, {0, 0, 5}, false},
                                                          {sector, {0, 0, 9.99f}, true},
                                                          {sector, aside(44.9f), true},
                                                          {sector, aside(46), false},
                                                          {sector, {0, 0, 10.1f}, false},
                                                          {sector, {0, 9, 0}, true},
                                                          {ball, {0, 4.9f, 0}, true},
                                                          {ball, {0, 0.9f, 0}, false},
                                                          {blind, {0, 0, 1}, false}})
        EXPECT_EQ(sight->ContainPoint(from.TransformPoint(point)), inside)
            << point.x << " " << point.y << " " << point.z;

    auto all = New<MutiEyeSight>();
    // With no sights included it contains nothing.
    EXPECT_FALSE(all->ContainPoint(from.position()));
    all->includeSights = {cone, ball};
    // The point is in the ball but not in the cone: one of the included sights is enough. One
    // excluded sight that holds it, as the sector below does, outweighs them.
    EXPECT_TRUE(all->ContainPoint(from.TransformPoint({0, 4, 0})));
    all->excludeSights = {sector};
    EXPECT_FALSE(all->ContainPoint(from.TransformPoint({0, 4, 0})));
}

TEST_F(SensesTest, AStepIsHeardThroughAnOpenDoorOnly) {
    auto& ear = watcher->sceneObject().AddComponent<AgentHear>();
    ear.hearRange = 10;
    ear.onHearTarget.Add([](const Vector3& from, const Args& args) {
        Note(args[0].As<std::string>() + std::to_string(int(from.z)));
    });
    // Neither the ground nor the props between the ear and the noises keep a step from being
    // heard; among these boxes only the door does.
    Box("Ground", {0, -0.5f, 0}, {40, 1, 40});  // on which the steps are
    Box("Props", {0, 0.5f, 5}, {1, 1, 1});
    // The range of the ear and the radius of the noise add up: 10 + 2 just reaches over the 12
    // units, 10 + 1.9 doesn't.
    EXPECT_TRUE(Hears({0, 0, 12}, 2));
    EXPECT_FALSE(Hears({0, 0, 12}, 1.9f));

    auto& door = Box("Door", {0, 1, 4}, {1, 2, 0.1f});
    EXPECT_FALSE(Hears({0, 0, 6}, 0));
    // Opened: turned by 90 degrees and moved aside, the door fills x from 0.45 to 0.55 and leaves
    // the straight line at x 0 free.
    door.transform().position({0.5f, 1, 4.5f});
    door.transform().eulerAngles({0, 90, 0});
    // A little below the surface of the ground, as a foot may be, the noise is still heard.
    EXPECT_TRUE(Hears({0, -0.02f, 6}, 0));
    // TrySensor() only finds the ears. They hear of the noise when Sensor() is called, with the
    // place and the arguments that the handler notes.
    for (auto& reached : AgentHear::TrySensor({0, 0, 6}, 0)) reached->Sensor({0, 0, 6}, {"Chase"});
    EXPECT_EQ(Told(), "Chase6");
    // The last argument is asked about those who are reached, and here it turns them away.
    EXPECT_TRUE(AgentHear::TrySensor({0, 0, 6}, 0, [](auto&) { return false; }).empty());

    // An ear that is switched off isn't found, however near and loud the noise is.
    ear.enabled(false);
    EXPECT_FALSE(Hears({0, 0, 1}, 5));
}
