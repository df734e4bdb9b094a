/*
 * Checks the order in which components are created, enabled, started, stepped and destroyed, and
 * how scene objects are copied, shown, placed and moved between parents. Witness components write
 * each call they get into one shared list, and a test compares that list with what it expects.
 * Take empties the list, so each comparison covers what happened since the last one.
 */
#include <gtest/gtest.h>

#include "engine/object/World.h"

using namespace Engine;

namespace {

std::vector<std::string> calls;

struct Witness : Component {
    LAMPLIT_OBJECT(Witness, (Component), friendOf, label)
    Ref<Witness> friendOf;
    std::string label;

    void Say(const char* what) { calls.push_back(sceneObject().name + " " + what); }
    void OnCreated() override { Say("created"); }
    void OnEnabled() override { Say("enabled"); }
    void OnStart() override { Say("start"); }
    void OnFrame() override { Say("frame"); }
    void OnDisabled() override { Say("disabled"); }
    void OnDestroyed() override { Say("destroyed"); }
};

struct Early : Witness {
    // Inherits the calls of Witness but steps before it, though it may have been enabled later.
    LAMPLIT_OBJECT(Early, (Witness))
    static constexpr int stepOrder = -1;
};

// Goes back to its pool by itself.
struct Leaver : Witness {
    LAMPLIT_OBJECT(Leaver, (Witness))
    Ref<SceneObject> to;
    // Logs first and moves afterwards: the pool is active, so SetParent enables the object again,
    // and "enabled" has to follow "disabled" in the list.
    void OnDisabled() override {
        Witness::OnDisabled();
        transform().SetParent(&to->transform());
    }
};

struct WorldTest : testing::Test {
    void SetUp() override {
        Classes::Add<Transform>();
        Classes::Add<Witness>();
        // The list outlives a test, so what an earlier one left is dropped here.
        calls.clear();
    }
    void TearDown() override { World::Clear(); }
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
    // Start and frame calls, and the calls of objects given to Destroy, arrive within this pair.
    void Frame() {
        World::RunFrameSteps();
        World::EndFrame(0.1f);
    }
    using Calls = std::vector<std::string>;
};

}  // namespace

TEST_F(WorldTest, LifecycleFollowsActivity) {
    auto& parent = SceneObject::Create("parent", nullptr, false);
    // Active itself, but under an inactive parent, which is enough to hold back OnCreated.
    auto& child = SceneObject::Create("child", &parent);
    child.AddComponent<Witness>();
    EXPECT_EQ(Take(), Calls{}) << "nothing is created before its first activation";
    parent.SetActive(true);
    EXPECT_EQ(Take(), (Calls{"child created", "child enabled"}));
    Frame();
    EXPECT_EQ(Take(), (Calls{"child start", "child frame"}));
    parent.SetActive(false);
    // A frame while switched off adds no call, and the frame after the return brings no second
    // start.
    Frame();
    parent.SetActive(true);
    Frame();
    EXPECT_EQ(Take(), (Calls{"child disabled", "child enabled", "child frame"}));
    Ref<SceneObject> ref(child);
    // The reference turns false here, yet OnDisabled and OnDestroyed wait for the next frame.
    World::Destroy(parent);
    EXPECT_FALSE(ref) << "absence shows at once";
    EXPECT_EQ(Take(), Calls{});
    Frame();
    EXPECT_EQ(Take(), (Calls{"child disabled", "child destroyed"}));
    EXPECT_EQ(World::liveObjects(), 0);
    EXPECT_EQ(ref.Raw(), nullptr) << "the memory went with the last pin";
}

TEST_F(WorldTest, StepsRunByOrderThenInTheOrderOfEnabling) {
    SceneObject::Create("a").AddComponent<Witness>();
    SceneObject::Create("b").AddComponent<Early>();
    Frame();
    Frame();
    // Creating and enabling follow the order of the calls above. From then on b leads by its
    // stepOrder of -1, and both starts come before the first frame call.
    EXPECT_EQ(Take(), (Calls{"a created", "a enabled", "b created", "b enabled", "b start", "a start",
                             "b frame", "a frame", "b frame", "a frame"}));
}

TEST_F(WorldTest, ACopyPointsIntoItself) {
    auto& door = SceneObject::Create("door");
    auto& lock = SceneObject::Create("lock", &door);
    auto& outside = SceneObject::Create("outside");
    // This friend lies inside the copied tree, so the copy must point to its own lock; the lock's
    // friend lies outside and stays the same object.
    door.AddComponent<Witness>().friendOf = &lock.AddComponent<Witness>();
    lock.GetComponent<Witness>()->friendOf = &outside.AddComponent<Witness>();
    auto& copy = World::Copy(door);
    EXPECT_EQ(copy.name, "door(Clone)");
    auto copiedLock = copy.GetComponent<Witness>()->friendOf;
    EXPECT_EQ(&copiedLock->sceneObject(), &copy.transform().Child(0).sceneObject());
    EXPECT_EQ(&copiedLock->friendOf->sceneObject(), &outside);
}

TEST_F(WorldTest, ALookAtFieldsTellsTextsAndWhoIsMeant) {
    auto &lane = SceneObject::Create("Lane"), &door = SceneObject::Create("Door", &lane);
    auto &keeper = lane.AddComponent<Witness>(), &guest = door.AddComponent<Witness>();
    keeper.label = "closed";
    keeper.friendOf = &guest;
    auto show = [](Witness& one) { return Classes::Of(one)->Show(one); };
    // A reference is shown as the path of names from the root, and as an empty text once its
    // target is destroyed.
    EXPECT_EQ(show(keeper), Json({{"friendOf", "Lane/Door"}, {"label", "closed"}}));
    World::Destroy(door);
    EXPECT_EQ(show(keeper)["friendOf"], "");
}

TEST_F(WorldTest, PlacementFollowsParents) {
    auto& parent = SceneObject::Create("parent");
    auto& child = SceneObject::Create("child", &parent);
    parent.transform().localPosition({1, 0, 0});
    parent.transform().localEulerAngles({0, 90, 0});
    child.transform().localPosition({0, 0, 2});
    // The parent stands at x = 1 and its forward points along x, so the child's 2 ahead give 1 + 2
    // = 3.
    EXPECT_EQ(child.transform().position(), Vector3(3, 0, 0)) << "turned right, forward is x";
    // Leaving a parent keeps the place and the turn in the world, so the local values have to
    // change.
    child.transform().SetParent(nullptr);
    EXPECT_EQ(child.transform().position(), Vector3(3, 0, 0));
    EXPECT_NEAR(child.transform().eulerAngles().y, 90, 0.01);
    child.transform().localEulerAngles({330, 20, 0});
    EXPECT_NEAR(child.transform().localEulerAngles().x, 330, 0.01);
    EXPECT_GT(child.transform().forward().y, 0) << "a negative pitch looks up";

    auto& grows = SceneObject::Create("grows").transform();
    child.transform().localScale({2, 2, 2});
    // A size of zero cannot be divided out again, so the child's own scale must survive by other
    // means than world scale over parent scale.
    grows.localScale({});
    child.transform().SetParent(&grows);
    child.transform().SetParent(nullptr);
    EXPECT_EQ(child.transform().localScale(), Vector3(2, 2, 2)) << "taken out while its parent had no size";
}

TEST_F(WorldTest, ChildrenThatLeaveWhileTheyAreSwitchedOffHideNoOther) {
    auto& pool = SceneObject::Create("pool");
    auto& parent = SceneObject::Create("parent");
    for (auto name : {"a", "b", "c", "d"})
        SceneObject::Create(name, &parent).AddComponent<Leaver>().to = pool;
    Take();
    // Each child leaves the list while it is being walked. A plain index would skip b, since b
    // moves to the place of a as soon as a is gone.
    parent.SetActive(false);
    EXPECT_EQ(Take(), (Calls{"a disabled", "a enabled", "b disabled", "b enabled", "c disabled", "c enabled",
                             "d disabled", "d enabled"}));
    EXPECT_TRUE(parent.children().empty());
}

TEST_F(WorldTest, WhoOutlivesItsObjectMovesNothing) {
    auto& parent = SceneObject::Create("parent");
    // The pin keeps the component's memory after DestroyNow, so the calls below still have
    // something to be made on. None of them may put the dead object into a list.
    Pin<Witness> kept(&SceneObject::Create("gone").AddComponent<Witness>());
    World::DestroyNow(kept->sceneObject());
    kept->transform().SetParent(&parent.transform());
    kept->transform().siblingIndex(1);
    World::Keep(kept->sceneObject());
    EXPECT_TRUE(parent.children().empty());
    EXPECT_TRUE(World::FindScene("Kept")->roots().empty());
}
