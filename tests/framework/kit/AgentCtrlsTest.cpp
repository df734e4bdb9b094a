/*
 * Drives the controllers of an agent (buffs, behaviours and movement) frame by frame and compares
 * what they report. Callbacks write words with Note, and Told returns the words since its last
 * call, joined by spaces, so each call also starts a new record. Time passes with Frames, but
 * controllers move on when agent->ctrls.OnUpdate is called; a test needs both, in this order. The
 * last tests check ray hits and move tracks without a controller.
 */
#include "AgentTest.h"
#include "framework/kit/MoveSequence.h"
#include "framework/kit/PhysicsTools.h"

namespace {

// Notes its own end and its burns; "added" and "removed" in the expected texts come from the
// owner.
class Fire : public Buff {
public:
    std::string name() const override { return "Fire"; }
    void OnRemove() override {
        Buff::OnRemove();
        Note("out");
    }
    void OnInterval(int index) override { Note("burns" + std::to_string(index)); }
};
// Shares the name "Fire" but is a class of its own: ContainBuff<Fire> finds it, while AddBuff
// doesn't take it for a second Fire.
class Blaze : public Fire {};

// Leaves a trace of its life: name+ when started, name when updated, name- when ended. It goes on
// returning the status it was given.
class Node : public SimpleBehavior {
public:
    TaskStatus status = TaskStatus::Running;
    explicit Node(std::string name, TaskStatus status = TaskStatus::Running)
        : status(status), name(std::move(name)) {}
    void OnStart(ISimpleBehaviorObject& owner, const Args& args) override {
        SimpleBehavior::OnStart(owner, args);
        Note(name + "+");
    }
    TaskStatus OnUpdate() override { return Note(name), status; }
    void OnEnd() override { Note(name + "-"); }

private:
    const std::string name;
};

struct BuffTest : AgentTest {
    BuffCtrl* ctrl = nullptr;
    void SetUp() override {
        AgentTest::SetUp();
        ctrl = &agent->ctrls.Add<BuffCtrl>(*agent);
    }
    void Run(float seconds) {
        // Frames of a tenth of a second. Rounding is needed because a difference such as 2.9f -
        // 1.1f may come out just below 1.8, and cutting it off would lose a frame.
        for (int i = 0; i < int(std::round(seconds * 10)); i++) {
            Frames(1);
            agent->ctrls.OnUpdate();
        }
    }
};

struct BehaviorTest : AgentTest {
    SimpleBehaviorCtrl* ctrl = nullptr;
    void SetUp() override {
        AgentTest::SetUp();
        ctrl = &agent->ctrls.Add<SimpleBehaviorCtrl>(*agent);
    }
};

// A court with a wall across it and a door of 1.2 metres in the wall.
struct MoveTest : AgentTest {
    void SetUp() override {
        AgentTest::SetUp();
        // The floor is one metre thick with its middle at -0.5, so its top lies at height 0.
        Box({0, -0.5f, 0}, {20, 1, 20});
        // Reaches from x = -10 to -0.6, and its twin from 0.6 to 10, which leaves the door between
        // them. Both are 0.4 thick, so their faces lie at z = -0.2 and 0.2.
        Box({-5.3f, 1, 0}, {9.4f, 2, 0.4f});
        Box({5.3f, 1, 0}, {9.4f, 2, 0.4f});
        SceneObject::Create("mesh").AddComponent<NavMesh>();
        Frames(1);
    }
    static SceneObject& Box(Vector3 at, Vector3 size) {
        // Created inactive, so the collider already has its place and size when it is switched on.
        auto& object = SceneObject::Create("box", nullptr, false);
        object.transform().localPosition(at);
        object.AddComponent<BoxCollider>().size = size;
        object.SetActive(true);
        return object;
    }
    static NavMoveCtrl& Place(TestAgent& agent, Vector3 at) {
        // The agent has to stand on the mesh before it gets its controller; Warp tells whether
        // there is mesh at that point.
        EXPECT_TRUE(agent.navmesh().Warp(at));
        return agent.ctrls.Add<NavMoveCtrl>(agent);
    }
    // The callback runs twice for a move: with false when it sets off, with true when it arrives.
    static void NoteMove(bool arrived) { Note(arrived ? "there" : "off"); }
};

}  // namespace

TEST_F(AgentTest, AControllerMayEndTheUpdateOfItsFrame) {
    struct Step : IAgentCtrl {
        explicit Step(std::string name) : name(std::move(name)) {}
        bool isPause() const override { return false; }
        void Pause() override {}
        void Continue() override {}
        bool OnUpdate() override { return Note(name), goesOn; }
        std::string name;
        bool goesOn = true;
    };
    auto& first = agent->ctrls.Add<Step>("a");
    agent->ctrls.Add<Step>("b");
    first.goesOn = false;
    // The first controller returns false, so the second isn't updated in this frame. That gives
    // the "a" before "a b" in the record.
    EXPECT_FALSE(agent->ctrls.OnUpdate());
    first.goesOn = true;
    EXPECT_TRUE(agent->ctrls.OnUpdate());
    EXPECT_EQ(Told(), "a a b");
    EXPECT_EQ(agent->GetAgentCtrl<Step>().Get(), &first) << "the first of two";
    EXPECT_FALSE(agent->GetAgentCtrl<NavMoveCtrl>());
}

TEST_F(BuffTest, ASecondBuffOfAKindIsIgnoredRestartsTheFirstOrStandsBesideIt) {
    EXPECT_TRUE(ctrl->AddBuff<Fire>(BuffType::Restart, {5}));
    Run(3);
    // Starts the five seconds again and tells the owner once more. The ignored buff after it
    // changes neither the time nor the record.
    ctrl->AddBuff<Fire>(BuffType::Restart, {5});
    EXPECT_FALSE(ctrl->AddBuff<Fire>(BuffType::IgnoreSecond, {50}));
    // 7.8 seconds after the first buff, but 4.8 after its restart, so it still burns.
    Run(4.8f);
    EXPECT_EQ(Told(), "added added");
    Run(0.4f);
    EXPECT_EQ(Told(), "out removed") << "five seconds after the second time";

    EXPECT_TRUE(ctrl->AddBuff<Blaze>(BuffType::Restart, {1}));
    EXPECT_TRUE(ctrl->ContainBuff<Fire>());
    EXPECT_TRUE(ctrl->AddBuff<Fire>(BuffType::IgnoreSecond, {2})) << "another class";
    ctrl->AddBuff<Fire>(BuffType::Independent, {3});
    EXPECT_EQ(ctrl->buffList().size(), 3u);
    ctrl->Pause();
    // Longer than any of the three would last, so time must stand still for a paused controller.
    Run(9);
    EXPECT_EQ(ctrl->buffList().size(), 3u);
    ctrl->Continue();
    Run(3.5f);
    EXPECT_TRUE(ctrl->buffList().empty());
}

TEST_F(BuffTest, IntervalsAreUsedInTurn) {
    // Lasts ten seconds, with waits of 1 and 2 seconds in turn: it burns at 1, 3, 4, 6, 7 and 9.
    // The index counts the burns and doesn't start again with the waits.
    ctrl->AddBuff<Fire>(BuffType::Restart, {10, {1, 2}});
    const struct {
        float until;
        const char* told;
    } cases[] = {{1.1f, "added burns0"},
                 {2.9f, ""},
                 {3.1f, "burns1"},
                 {4.1f, "burns2"},
                 {9.5f, "burns3 burns4 burns5"}};
    float now = 0;
    for (auto& one : cases) {
        // The times lie a tenth of a second or more beside a burn, so adding up frame times can't
        // move one into the wrong case.
        Run(one.until - now);
        now = one.until;
        EXPECT_EQ(Told(), one.told) << one.until;
    }
}

TEST_F(BuffTest, ARemovedBuffIsGoneAlthoughItIsTakenOutLater) {
    Ref<Fire> first = ctrl->AddBuff<Fire>(BuffType::Restart, {5});
    // Ends the buff at once but leaves it in the list until an update. AddBuff must therefore pass
    // over it and make a new one instead of restarting it.
    ctrl->RemoveBuff("Fire");
    auto second = ctrl->AddBuff<Fire>(BuffType::Restart, {5});
    EXPECT_NE(first.Get(), second.Get());
    EXPECT_TRUE(second->isActive());
    Run(0.1f);
    // The removed buff says "out" twice, once before the second is added and once after, so
    // OnRemove has to bear a second call. The owner hears of it once.
    EXPECT_EQ(Told(), "added out added out removed");
    ASSERT_EQ(ctrl->buffList().size(), 1u);
    ctrl->ClearBuff();
    EXPECT_EQ(Told(), "out") << "the owner isn't told";
}

TEST_F(BehaviorTest, OneBehaviourRunsUntilItIsDoneOrAnotherTakesOver) {
    auto walk = New<Node>("walk"), sit = New<Node>("sit", TaskStatus::Success);
    // walk keeps running until it is replaced, and the update during the pause leaves no trace.
    // sit succeeds in its first update, so it ends by itself and no behaviour is left.
    ctrl->SwitchBehavior(walk);
    ctrl->OnUpdate();
    ctrl->Pause();
    ctrl->OnUpdate();
    ctrl->Continue();
    ctrl->SwitchBehavior(sit);
    ctrl->OnUpdate();
    EXPECT_EQ(Told(), "walk+ walk walk- sit+ sit sit-");
    EXPECT_FALSE(ctrl->currBehavior());
    ctrl->SwitchBehavior(walk);
    // Drops the behaviour without calling OnEnd, so the switch that follows finds nothing to end.
    ctrl->OnAgentDead();
    ctrl->SwitchBehavior(nullptr);
    EXPECT_EQ(Told(), "walk+") << "who dies ends nothing";
    // Behaviours are equal when they are of the same class, whatever their names or status.
    EXPECT_TRUE(walk->Equals(sit.Get()));
    EXPECT_FALSE(walk->Equals(New<SimpleReturnTrue>().Get()));
}

TEST_F(BehaviorTest, CompositesRunTheirChildren) {
    auto run = [&](Pin<ISimpleBehavior> composite) {
        // Starts the composite and gives it a single update, so the texts below show how far it
        // gets in one frame.
        composite->OnStart(*agent, {});
        return composite->OnUpdate();
    };
    using Children = std::vector<Pin<ISimpleBehavior>>;
    auto yes = [] { return New<Node>("y", TaskStatus::Success); };
    auto no = [] { return New<Node>("n", TaskStatus::Failure); };
    EXPECT_EQ(run(New<SimpleSequence>(Children{yes(), yes()})), TaskStatus::Success);
    // The first child is updated without a start of its own; the next is started when the one
    // before it has succeeded, still in the same update.
    EXPECT_EQ(Told(), "y y- y+ y y-");
    EXPECT_EQ(run(New<SimpleSequence>(Children{no(), yes()})), TaskStatus::Failure);
    // A failing child ends the sequence at once: it gets no OnEnd, and the child after it isn't
    // touched.
    EXPECT_EQ(Told(), "n");
    // A selector also answers Success when each of its children has failed.
    EXPECT_EQ(run(New<SimpleSelector>(Children{no(), no()})), TaskStatus::Success);
    EXPECT_EQ(run(New<SimpleSelector>(Children{yes()})), TaskStatus::Success);
    // Empties the record, so the next comparison sees the parallel node alone.
    Told();
    EXPECT_EQ(run(New<SimpleParallel>(Children{yes(), no(), yes()})), TaskStatus::Failure);
    // The children are updated in order up to the first failure, so the third isn't reached. None
    // of them is started or ended.
    EXPECT_EQ(Told(), "y n");
}

TEST_F(MoveTest, TurnsOnTheSpotBeforeItWalksAndSaysWhenItIsThere) {
    auto& move = Place(*agent, {0, 0, -3});
    ASSERT_TRUE(move.MoveTo({0, 0, -8}, &NoteMove));
    EXPECT_EQ(Told(), "off");
    auto& body = agent->transform();
    // sideways is the largest angle off the way while the body really moved, strayed the furthest
    // it left the straight line x = 0.
    float strayed = 0, sideways = 0;
    for (int i = 0; i < 200 && move.station() == MoveStation::Moving; i++) {
        Vector3 before = body.position();
        Frames(1, 1 / 30.0f);
        agent->ctrls.OnUpdate();
        // The target lies towards negative z, which is a turn of 180 degrees.
        float turned = Quaternion::Angle(body.rotation(), Quaternion::Euler(0, 180, 0));
        if (Vector3::Distance(before, body.position()) > 0.001f) sideways = std::max(sideways, turned);
        strayed = std::max(strayed, std::abs(body.position().x));
    }
    EXPECT_EQ(Told(), "there");
    // Walking may begin once the body is within 60 degrees of its way, not just when it has turned
    // completely.
    EXPECT_LT(sideways, 60.1f) << "it never walked backwards";
    // It stops a tenth of a metre before the target at -8.
    EXPECT_NEAR(body.position().z, -7.9, 0.02) << "and stands where it wants to stop";
    EXPECT_LT(strayed, 0.02f);
    // The direction is relative to the body: the way leads towards negative z, yet forward is 1.
    EXPECT_NEAR(move.moveDirection().z, 1, 0.02) << "straight ahead";

    // A way whose first corner is too near to be turned to, asked for while it turns.
    move.MoveTo({0, 0, -2});
    // Three frames aren't enough for the turn, so the next order arrives in the middle of it.
    for (int i = 0; i < 3; i++) Frames(1, 1 / 30.0f), agent->ctrls.OnUpdate();
    EXPECT_TRUE(move.isTurning());
    Vector3 here = body.position();
    // The first corner is 5 centimetres away. The order being replaced had no callback, so both
    // words come from this one.
    move.MoveTo(NavPath{PathStatus::Complete, {here, here + Vector3{0.05f, 0, 0}, {3, 0, -7}}}, &NoteMove);
    for (int i = 0; i < 150; i++) Frames(1, 1 / 30.0f), agent->ctrls.OnUpdate();
    EXPECT_EQ(Told(), "off there");

    // Even a way of no length sets off and arrives, so callers may rely on the callback.
    ASSERT_TRUE(move.MoveTo(body.position(), &NoteMove));
    Frames(1);
    agent->ctrls.OnUpdate();
    EXPECT_EQ(Told(), "off there") << "where it is already";
    // Without a working agent the order is refused, and the callback isn't called even once.
    agent->navmesh().enabled(false);
    EXPECT_FALSE(move.MoveTo({0, 0, -3}, &NoteMove));
    EXPECT_EQ(Told(), "");
}

TEST_F(MoveTest, StandsWhileItIsStoppedPausedOrSlowedToNothing) {
    auto& move = Place(*agent, {0, 0, -8});
    // Tells how far the body got along z in ten frames, a third of a second.
    auto walked = [&] {
        float before = agent->transform().position().z;
        for (int i = 0; i < 10; i++) {
            Frames(1, 1 / 30.0f);
            agent->ctrls.OnUpdate();
        }
        return agent->transform().position().z - before;
    };
    move.MoveTo({0, 0, 8});
    EXPECT_GT(walked(), 0.5f);
    move.Pause();
    EXPECT_EQ(walked(), 0);
    move.Continue();
    EXPECT_GT(walked(), 0.5f);
    move.StopMove();
    EXPECT_EQ(walked(), 0);
    // StopMove holds the body but doesn't end the move, so the station must not be used to tell
    // whether it is walking.
    EXPECT_EQ(move.station(), MoveStation::Moving);
    move.MoveTo({0, 0, 8});
    agent->pace = 0;
    // Tells the controller that the pace has changed; a pace of 0 must hold the body without
    // ending the move.
    agent->onSwitchStation();
    EXPECT_EQ(walked(), 0);
    // Behind the wall, but there is a way through the door. The next point is far outside the
    // court, which ends at z = 10.
    EXPECT_TRUE(move.CanMoveTo({6, 0, 8}));
    EXPECT_FALSE(move.CanMoveTo({0, 0, 40}));
}

TEST_F(MoveTest, TheyLetEachOtherThroughADoor) {
    const struct {
        const char* what;
        std::vector<Vector3> from;  // each to the opposite place
    } cases[] = {{"two, face to face", {{0, 0, -3}, {0, 0, 3}}},
                 {"one stands in the door", {{0, 0, -3}, {0, 0, 0}}},
                 {"two and two", {{0, 0, -3}, {0.5f, 0, 3}, {1, 0, -4}, {-1, 0, 4}}}};
    for (auto& one : cases) {
        std::vector<TestAgent*> walkers;
        for (auto& from : one.from) {
            auto& object = SceneObject::Create("walker");
            object.AddComponent<Animator>();
            object.AddComponent<NavAgent>().avoids = true;
            walkers.push_back(&object.AddComponent<TestAgent>());
            auto& move = Place(*walkers.back(), from);
            // Whoever begins at zero is the one in the door and gets no order. The others keep
            // their x and change the sign of their z.
            if (from != Vector3::zero) move.MoveTo({from.x, 0, -from.z}, &NoteMove);
        }
        float nearest = 9;
        int frames = 0;
        for (; frames < 600; frames++) {
            Frames(1, 1 / 30.0f);
            int walking = 0;
            for (auto* walker : walkers) {
                walker->ctrls.OnUpdate();
                walking += walker->GetAgentCtrl<NavMoveCtrl>()->station() == MoveStation::Moving;
                // Measured after each walker's update, not once a frame, so a short overlap
                // between two updates is seen too.
                for (auto* other : walkers)
                    if (other != walker)
                        nearest = std::min(nearest, Vector3::Distance(walker->transform().position(),
                                                                      other->transform().position()));
            }
            if (!walking) break;
        }
        // 360 frames are twelve seconds. The loop runs longer than that, so a jam ends in a failed
        // check and not in an endless test.
        EXPECT_LT(frames, 360) << one.what;
        EXPECT_GT(nearest, 0.5f) << one.what << ": they don't walk through each other";
        // Destroyed at once, so nobody stands in the way of the next case.
        for (auto* walker : walkers) World::DestroyNow(walker->sceneObject());
    }
}

TEST_F(MoveTest, TheNearestHitCountsUnlessTheRayBeganInIt) {
    Box({0, 1, -5}, {0.5f, 0.5f, 0.5f});
    RaycastHit hit;
    EXPECT_TRUE(PhysicsTools::Raycast({0, 1, -8}, {0, 0, 5}, hit, 10, ~0u)) << "a direction of any length";
    // The near face of the box is at z = -5.25, and from -8 that is 2.75 metres. The length 5 of
    // the direction must not scale it.
    EXPECT_NEAR(hit.distance, 2.75, 0.01);
    // Begins in the middle of the box, which therefore doesn't count, and goes on to the near face
    // of the wall.
    EXPECT_TRUE(PhysicsTools::Raycast(Line{{0, 1, -5}, {-4, 1, 0}}, hit, 10, ~0u));
    EXPECT_NEAR(hit.point.z, -0.2, 0.01) << "the wall";
    // Two metres end before the box at 2.75.
    EXPECT_FALSE(PhysicsTools::Raycast({0, 1, -8}, {0, 0, 5}, 2, ~0u));
    RaycastHit inside, near, far;
    near.distance = 1;
    far.distance = 2;
    EXPECT_LT(PhysicsTools::SortRayCastHit(near, far), 0);
    // A hit whose distance was never set sorts behind a real one, however far that is.
    EXPECT_GT(PhysicsTools::SortRayCastHit(inside, far), 0);
    EXPECT_EQ(PhysicsTools::SortRayCastHit(inside, inside), 0);
}

TEST_F(MoveTest, TracksFollowEachOther) {
    auto moves = New<MoveSequence>();
    moves->onBounce.Add([](const Vector3&, const Vector3&) { Note("bounce"); });
    moves->onComplete.Add([] { Note("complete"); });
    moves->AddItem(New<LineTrack>(Vector3{0, 0, 0}, Vector3{4, 0, 0}, 1));
    moves->AddItem(New<LineTrack>(Vector3{4, 0, 0}, Vector3{4, 4, 0}, 1));
    EXPECT_EQ(moves->UpdatePosition(0.5f), (Vector3{2, 0, 0}));
    // 1.1 seconds go beyond the first track, so the position stays at its end. The remaining 0.1
    // isn't carried over to the next track.
    EXPECT_EQ(moves->UpdatePosition(0.6f), (Vector3{4, 0, 0}));
    // The second argument replaces the end of the track: halfway from 0 to 8 is 4. With the old
    // end it would be 2.
    EXPECT_EQ(moves->UpdatePosition(0.5f, {4, 8, 0}), (Vector3{4, 4, 0}));
    moves->UpdatePosition(0.6f);
    // Behind the last track the position rests at the replaced end, and further updates repeat
    // neither "bounce" nor "complete".
    EXPECT_EQ(moves->UpdatePosition(0.1f), (Vector3{4, 8, 0}));
    moves->UpdatePosition(0.1f);
    EXPECT_EQ(Told(), "bounce bounce complete");
}
