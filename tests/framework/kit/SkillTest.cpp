/*
 * Checks how a skill controller releases, breaks, cools down and replaces skills, and how single
 * actions keep time. A test skill writes a word into the log from its hooks; Told() returns the
 * words written since its last call, so one comparison covers which hooks ran and in what order.
 * Learn() adds a skill and makes it the one the agent wants, a test releases it, and Run() steps
 * time and updates the agent's controllers. The last tests drive actions directly, without a
 * controller.
 */
#include "AgentTest.h"

namespace {

using namespace SkillAction;

// A skill that tells what happens to it.
class TestSkill : public Skill, public IActiveSkill {
    LAMPLIT_OBJECT(TestSkill, (Skill), damage)

public:
    float damage = 0;
    std::vector<float> times;
    std::function<void()> onStart;
    bool stubborn = false;

    bool isWanted() const override { return true; }
    void UpdateTry() override { Note("refused"); }
    // Makes one timed action for each entry of times, in order, so times has to be filled before
    // the skill gets its owner.
    void OnInit(ISkillObject& owner) override {
        for (float time : times) PushAction(New<TimeAction>(time, owner));
    }
    void OnDispose() override { Note("gone"); }
    void OnReleaseStart() override {
        Note("start");
        if (onStart) onStart();
    }
    void OnActionEnter(ISkillAction&) override { Note("enter"); }
    void OnActionEnd(ISkillAction&) override { Note("end"); }
    void OnReleaseEnd(bool complete) override { Note(complete ? "complete" : "broken"); }
    void OnCdStart() override { Note("cd"); }
    void OnCdEnd() override { Note("ready"); }
    bool OnBreak(BreakSkillFlag) override { return !stubborn; }
};

class Wince : public TestSkill, public IPassiveSkill {
    LAMPLIT_OBJECT(Wince, (TestSkill))

public:
    bool Trigger(const Args& args) override { return args[0].As<int>() > 5; }
};

struct SkillTest : AgentTest {
    SkillCtrl* ctrl = nullptr;

    void SetUp() override {
        AgentTest::SetUp();
        Classes::Add<TestSkill>();
        ctrl = &agent->ctrls.Add<SkillCtrl>(*agent);
    }
    Pin<TestSkill> Learn(std::vector<float> times, float cooldown) {
        auto skill = New<TestSkill>();
        skill->times = std::move(times);
        ctrl->AddSkill(std::vector{skill});
        // A negative cooldown leaves the skill without a cooldown action, while 0 gives it one
        // that is over at once.
        if (cooldown >= 0) skill->cd(New<TimeAction>(cooldown, *agent));
        agent->wanted = skill.As<IActiveSkill>();
        return skill;
    }
    // How many of these frames of a tenth of a second the controller ended.
    int Run(int frames) {
        int ended = 0;
        while (frames--) {
            Frames(1);
            // OnUpdate() returns false in a frame where an action ended, and that is what is
            // counted.
            ended += !agent->ctrls.OnUpdate();
        }
        return ended;
    }
};

}  // namespace

TEST_F(SkillTest, RunsItsActionsOneAfterAnotherAndThenCoolsDown) {
    auto skill = Learn({0.2f, 0.2f, 0.2f}, 0.5f);
    Run(1);
    EXPECT_TRUE(ctrl->UpdateRelease([](bool complete) { Note(complete ? "done" : "cut"); }));
    EXPECT_EQ(Told(), "start releasing");
    EXPECT_FALSE(ctrl->UpdateRelease()) << "one at a time";
    EXPECT_EQ(Run(12), 3) << "an action that ended ends the agent's update";
    // Three actions make only two pairs of end and enter: the first one's entry and the last one's
    // end aren't told to the skill. The release callback runs before OnReleaseEnd().
    EXPECT_EQ(Told(), "end enter end enter done complete cd");
    EXPECT_FALSE(ctrl->UpdateRelease());
    EXPECT_EQ(Told(), "refused") << "while it cools down";
    EXPECT_NEAR(skill->cdTime(), 0.2, 0.11);
    Run(6);
    EXPECT_EQ(Told(), "ready");
    EXPECT_TRUE(skill->isReadyRelease());
}

TEST_F(SkillTest, ASkillWithoutActionsOrCooldownIsOverInTheNextFrame) {
    for (float cooldown : {-1.0f, 0.0f}) {
        auto skill = Learn({}, cooldown);
        ctrl->TryRelease(agent->wanted);
        EXPECT_EQ(Run(1), 1);
        // The log has ready without cd: with nothing to wait for, OnCdStart() is skipped but
        // OnCdEnd() still runs.
        EXPECT_EQ(Told(), "start releasing complete ready") << cooldown;
        EXPECT_TRUE(skill->isReadyRelease());
    }
}

TEST_F(SkillTest, ABreakTellsTheActionOnlyWhenAskedTo) {
    auto skill = Learn({1}, 0.3f);
    // Never ends by itself, so it takes a break to bring it to OnEnd(). Its name hides the log
    // function in this scope, hence ::Told() below.
    struct Told : EmptyAction {
        bool isEnd() const override { return false; }
        void OnEnd(bool complete) override { Note("cut"); }
    };
    skill->PushAction(New<Told>());
    const struct {
        BreakSkillFlag flag;
        const char* told;
    } cases[] = {{BreakSkillFlag::WithAnimation, "broken cd"},
                 {BreakSkillFlag::BreakAction, "cut broken cd"}};
    for (auto& one : cases) {
        ctrl->TryRelease(agent->wanted);
        Run(12);
        ::Told();
        EXPECT_TRUE(ctrl->BreakSkill(one.flag));
        EXPECT_EQ(::Told(), one.told);
        EXPECT_FALSE(ctrl->isBusy());
        EXPECT_FALSE(ctrl->BreakSkill(one.flag));
        ctrl->ResetSkillCD();
    }
    skill->stubborn = true;
    ctrl->TryRelease(agent->wanted);
    // True means only that a skill was there to be asked; whether it stopped is seen from
    // isBusy().
    EXPECT_TRUE(ctrl->BreakSkill(BreakSkillFlag::WithAnimation));
    EXPECT_TRUE(ctrl->isBusy()) << "it refuses";
}

TEST_F(SkillTest, OneBrokenWhileItStartsLeavesNobodyBusy) {
    auto skill = Learn({1}, 1);
    // The break comes from inside OnReleaseStart(), before TryRelease() has returned. The callback
    // must be in place by then, as cut shows, and TryRelease() mustn't mark the skill as running
    // afterwards.
    skill->onStart = [this] { ctrl->BreakSkill(BreakSkillFlag::BreakAction); };
    ctrl->TryRelease(agent->wanted, [](bool complete) { Note(complete ? "done" : "cut"); });
    EXPECT_EQ(Told(), "start cut broken cd releasing");
    EXPECT_FALSE(ctrl->isBusy());
    EXPECT_EQ(skill->station(), SkillStation::CD);
}

TEST_F(SkillTest, PassiveOnesRunBesideTheActiveOne) {
    Learn({1}, 1);
    auto wince = New<Wince>();
    ctrl->AddSkill(std::vector{wince});
    ctrl->TryRelease(agent->wanted);
    EXPECT_FALSE(ctrl->TriggerPassive(nullptr, nullptr, {3}));
    EXPECT_FALSE(ctrl->TriggerPassive([](auto&) { return false; }, nullptr, {8}));
    EXPECT_TRUE(ctrl->TriggerPassive(nullptr, nullptr, {8}));
    EXPECT_EQ(wince->station(), SkillStation::OnRelease);
    EXPECT_EQ(ctrl->currActive(), agent->wanted);
}

TEST_F(SkillTest, CooldownsAreClearedOnceNothingRuns) {
    auto skill = Learn({0.3f}, 5);
    ctrl->TryRelease(agent->wanted);
    // Asked for while the skill runs, the clearing waits for its end: after 0.8 s the cooldown of
    // 5 s is already over. Two requests give one ready.
    ctrl->ClearCD();
    ctrl->ClearCD();
    Run(8);
    EXPECT_EQ(Told(), "start releasing complete cd ready");
    EXPECT_TRUE(skill->isReadyRelease());
}

TEST_F(SkillTest, EachAgentHasItsOwnCopyAndLetsGoOfTheOldOnes) {
    Write("Bite.asset", R"({"class": "TestSkill", "damage": 12, "keyId": 7})");
    auto authored = Assets::Get<TestSkill>("Bite.asset");
    ctrl->SetSkill<Skill>({authored->Copy()});
    auto own = ctrl->allSkill()[0].As<TestSkill>();
    EXPECT_EQ(own->damage, 12);
    EXPECT_EQ(own->KeyId(), 7);
    EXPECT_TRUE(own->isActive());
    EXPECT_FALSE(authored->isActive());
    ctrl->TryRelease(own.As<IActiveSkill>());
    ctrl->SetSkill<Skill>({authored->Copy()});
    // Replacing a running skill disposes of it without a break: neither broken nor cd is told.
    EXPECT_EQ(Told(), "start releasing gone");
    EXPECT_FALSE(ctrl->isBusy());
    ctrl->RemoveSkill("TestSkill");
    EXPECT_TRUE(ctrl->allSkill().empty());
}

TEST_F(SkillTest, ActionsMeasureTheAgentsTime) {
    Ref<ISkillObject> owner(*agent);
    auto timed = New<TimeAction>(1, owner);
    TimeAction& time = *timed;
    auto step = [&](ISkillAction& action, float seconds) {
        Time::Advance(seconds);
        action.OnUpdate();
    };
    time.SetTimeCallback(0.3f, [](float) { Note("first"); });
    time.SetTimeCallback(0.5f, [](float) { Note("second"); });
    time.OnStart();
    // 0.6 s pass both marks, but an update calls one callback at most. The second follows in the
    // next update, even though the action is paused by then.
    step(time, 0.6f);
    EXPECT_EQ(Told(), "first") << "one a frame";
    time.OnPause();
    step(time, 5);
    EXPECT_EQ(Told(), "second");
    EXPECT_FALSE(time.isEnd());
    time.OnContinue();
    // 0.6 s before the pause and 0.5 s after it make 1.1 s, past the length of 1 s; the 5 s
    // between don't count.
    step(time, 0.5f);
    EXPECT_TRUE(time.isEnd());
    EXPECT_TRUE(New<TimeAction>(0, owner)->isEnd());
    EXPECT_EQ(New<TimeAction>(0, owner)->percent(), 0);

    bool near = false;
    auto until = New<PredicateAction>(owner, [&] { return near; });
    until->OnStart();
    step(*until, 2);
    EXPECT_FLOAT_EQ(until->percent(), 2);
    near = true;
    EXPECT_TRUE(until->isEnd());

    for (MutiType type : {MutiType::And, MutiType::Or}) {
        auto both = New<MutiAction>(
            type, std::vector<Pin<ISkillAction>>{New<TimeAction>(1, owner), New<TimeAction>(2, owner)});
        both->OnStart();
        step(*both, 1);
        // After 1 s the parts stand at 1 and 0.5, and percent() is their sum. Or is satisfied by
        // the first, And still waits for the second.
        EXPECT_FLOAT_EQ(both->percent(), 1.5f);
        EXPECT_EQ(both->isEnd(), type == MutiType::Or);
    }
}

TEST_F(SkillTest, AnAnimationThatIsMissingStopsNothing) {
    auto action = New<AnimationAction>("Sing", 0, *agent);
    action->OnStart();
    EXPECT_TRUE(action->isEnd());
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_NE(faults[0].find("无法找到动画Key: Sing"), std::string::npos);
}

TEST_F(SkillTest, ATimelineRunsInTheAgentsTime) {
    Write("Leap.timeline", R"({"length": 1, "tracks": [{"name": "Gate", "activation": [{"length": 0.5}]}]})");
    auto& gate = SceneObject::Create("gate");
    auto leap = New<TimelineAction>(Assets::Get<Timeline>("Leap.timeline"), *agent);
    leap->OnStart();
    leap->SetValue("Gate", gate);
    auto run = [&](int frames) {
        while (frames--) {
            Frames(1);
            leap->OnUpdate();
        }
    };
    run(3);
    EXPECT_NEAR(leap->percent(), 0.3, 0.01);
    EXPECT_TRUE(gate.activeSelf());
    leap->OnPause();
    run(5);
    EXPECT_NEAR(leap->percent(), 0.3, 0.01);
    leap->OnContinue();
    // 0.3 s before the pause and 0.4 s after it make 0.7 s, past the gate's 0.5 s but short of the
    // length of 1 s.
    run(4);
    EXPECT_FALSE(gate.activeSelf());
    EXPECT_FALSE(leap->isEnd());
    run(5);
    EXPECT_TRUE(leap->isEnd());
}
