/*
 * Drives AnimatorCtrl on a real Animator, whose clips and layers are written as small JSON assets.
 * A test starts a play, lets time pass with Run() and then compares layer weights, states and the
 * station of the play. Callbacks leave notes, and Told() returns those since its last call, so
 * their order is part of what is tested. The last test puts a StateMachineCtrl beside the
 * AnimatorCtrl and follows it through one cell.
 */
#include "AgentTest.h"

namespace {

// Three layers: the body, and two above it that are closed. Clips of one second: "Long" takes two, "Circle"
// loops, "Hit" is a blend.
struct AnimatorCtrlTest : AgentTest {
    AnimatorCtrl* ctrl = nullptr;

    void SetUp() override {
        AgentTest::SetUp();
        // The two events lie 0.005 s apart, a tenth of a step of Run(), so that a test can see
        // them treated as one moment. "Long" has no events.
        for (const char* name : {"Normal", "Bite", "Roar", "Long", "Left", "Right"})
            Write(std::string(name) + ".clip", name == std::string("Long") ? R"({"length": 2})" : R"({
                "length": 1, "events": [[0.5, "OnAnimationCallback"], [0.505, "OnAnimationCallback"]]})");
        Write("Circle.clip", R"({"length": 1, "loop": true})");
        // The parameter "Bite" bears the name of a state and starts at 1; a play of that state
        // changes its speed through it. "Side" blends Left at -1 with Right at 1 in "Hit", which
        // the animator itself leaves for "Normal" half way through.
        Write("Wolf.animator", R"({"parameters": {"Bite": 1.0, "Side": 0.0}, "layers": [
            {"name": "Body", "states": {"Normal": "Normal.clip", "Bite": "Bite.clip", "Roar": "Roar.clip",
                "Circle": "Circle.clip", "Long": "Long.clip", "Hit": {"blend": "Side",
                "clips": [[-1, "Left.clip"], [1, "Right.clip"]], "next": [{"to": "Normal", "at": 0.5}]}}},
            {"name": "Head", "weight": 0, "states": {"Normal": "Normal.clip", "Bite": "Bite.clip",
                "Roar": "Roar.clip"}},
            {"name": "Tail", "weight": 0, "states": {"Normal": "Normal.clip", "Bite": "Bite.clip",
                "Roar": "Roar.clip"}}]})");
        agent->animator().controller = Assets::Get<AnimatorController>("Wolf.animator");
        agent->sceneObject().AddComponent<AnimationCallback>();
        ctrl = &agent->ctrls.Add<AnimatorCtrl>(*agent);
    }
    // As the agent does it.
    void Run(float seconds) {
        // The steps are counted and not summed, and the rounding keeps a product just under a
        // whole number from losing one: 0.7 s are 14 steps. The animator moves first, in Frames(),
        // so that the controllers see where it has got to.
        for (int i = 0; i < int(std::round(seconds * 20)); i++) {
            Frames(1, 0.05f);
            agent->ctrls.OnUpdate();
        }
    }
    float Weight(int layer) { return agent->animator().layerWeight(layer); }
    // During a fade the state that is coming counts, so this is true from the moment the fade
    // begins.
    bool In(const char* state, int layer = 0) {
        auto& animator = agent->animator();
        return (animator.isInTransition(layer) ? animator.nextState(layer) : animator.currentState(layer))
            .IsName(state);
    }
    // Notes the station that the play has reached when it is called, as in "Bite:Complete" or
    // "Bite:Break".
    static void NoteEnd(AnimationPlay& play) { Note(play.playInfo->name + ":" + EnumName(play.station())); }
};

}  // namespace

// Bite takes a second: at 0.4 s it is 40 % through on an open layer, at 1.1 s it is complete, and
// 0.3 s later the fade of 0.2 s has shut the layer.
TEST_F(AnimatorCtrlTest, ALayerIsOpenWhileSomethingPlaysOnIt) {
    auto play = ctrl->Play("Bite", 1);
    ASSERT_TRUE(play);
    play->onStationChange.Add(&NoteEnd);
    Run(0.4f);
    EXPECT_FLOAT_EQ(Weight(1), 1);
    EXPECT_EQ(ctrl->currentLayer()->layer, 1);
    EXPECT_NEAR(play->percent(), 0.4, 0.01);
    Run(0.7f);
    EXPECT_EQ(Told(), "Bite:Complete");
    EXPECT_FALSE(ctrl->layer()[1]->currentPlay());
    Run(0.3f);
    EXPECT_EQ(Weight(1), 0);
    EXPECT_FALSE(ctrl->Play("Bite", 2)) << "it belongs to the layer that it was played on";
    // There is no state "Sing" and no layer 7. A play that can't start comes back empty, so a
    // caller has to check it.
    EXPECT_FALSE(ctrl->Play("Sing", 1));
    EXPECT_FALSE(ctrl->Play("Roar", 7));

    // Without the fades the weight changes within the call, so no Run() is needed before it is
    // read.
    ctrl->Play("Roar", 2, AnimationFlag::NotFadeIn);
    EXPECT_EQ(Weight(2), 1) << "at once";
    ctrl->BreakAnimation(2, true, AnimationFlag::NotFadeOut);
    EXPECT_EQ(Weight(2), 0) << "at once";
    EXPECT_EQ(Weight(0), 1);
}

TEST_F(AnimatorCtrlTest, ANewPlayBreaksTheOldOneAndTheLayerStaysOpen) {
    auto bite = ctrl->Play("Bite", 2);
    bite->onStationChange.Add(&NoteEnd);
    ctrl->onFadeOutLayer.Add([](int layer) { Note("closed:" + std::to_string(layer)); });
    Run(0.3f);
    // The whole break happens inside this call: the layer tells of its closing, then the old play
    // of its station, then the agent is told. "closed:2" therefore doesn't mean that the weight
    // ends at 0, for Roar holds the layer open.
    auto roar = ctrl->Play("Roar", 2);
    EXPECT_EQ(Told(), "closed:2 Bite:Break broken:2Bite!");
    EXPECT_TRUE(bite->isComplete());
    EXPECT_EQ(ctrl->GetPlayingName(2), "Roar");
    Run(0.3f);
    EXPECT_EQ(Weight(2), 1);
    EXPECT_TRUE(In("Roar", 2));
    // Here the agent hears of the break before the layer closes, the other way round than when a
    // new play did the breaking.
    ctrl->BreakAnimation(2, false);
    EXPECT_EQ(Told(), "broken:2Roar closed:2");
    EXPECT_TRUE(In("Normal", 2)) << "back to the default state";
    EXPECT_EQ(roar->station(), AnimationPlayStation::Break);
}

// The hold stays with the layer and not with the play: Bite ends after a second and Roar, played
// without the flag, ends too, yet the weight remains 1. FadeOutLayer() fails even by force, as
// there is no play left to fade, and FadeOutToDefaultLayer() is what closes it.
TEST_F(AnimatorCtrlTest, APlayThatKeepsItsLayerOpenIsClosedByForce) {
    ctrl->Play("Bite", 1, AnimationFlag::NotAutoOut);
    Run(1.5f);
    EXPECT_EQ(Weight(1), 1) << "after its end";
    ctrl->Play("Roar", 1);
    Run(1.5f);
    EXPECT_EQ(Weight(1), 1) << "and after that of another";
    EXPECT_FALSE(ctrl->FadeOutLayer(1, true)) << "nothing plays";
    EXPECT_FALSE(ctrl->layer()[1]->FadeOutLayer(true, AnimationFlag::None, "Roar")) << "the first holds it";
    EXPECT_TRUE(ctrl->FadeOutToDefaultLayer(true));
    Run(0.3f);
    EXPECT_EQ(Weight(1), 0);
}

// The result of FadeOutLayer() speaks of the layer and not of the play: it is false here, although
// Roar was broken and Normal is back.
TEST_F(AnimatorCtrlTest, TheBaseLayerNeverCloses) {
    ctrl->Play("Roar");
    EXPECT_FALSE(ctrl->FadeOutLayer(0, true)) << "though the play is broken";
    EXPECT_TRUE(In("Normal"));
    EXPECT_EQ(Weight(0), 1);
    EXPECT_EQ(Told(), "broken:0Roar!");
    EXPECT_FALSE(ctrl->FadeOutToDefaultLayer(true));
}

TEST_F(AnimatorCtrlTest, WhoHearsOfABreakMayPlayTheNextThing) {
    auto play = ctrl->Play("Bite", 1);
    // This plays Roar in the midst of BreakAnimation(). After its listeners have run, that call
    // must not send the layer to its default state as if nothing played, or it would wipe out the
    // new play.
    play->onStationChange.Add([this](AnimationPlay&) { ctrl->Play("Roar", 1); });
    ctrl->BreakAnimation(1, true);
    EXPECT_EQ(ctrl->GetPlayingName(1), "Roar");
    EXPECT_TRUE(In("Roar", 1)) << "not back to the default state";
}

TEST_F(AnimatorCtrlTest, ASpeedParameterStretchesTheState) {
    auto bite = ctrl->Play("Bite");
    // The parameter is the speed: a clip of 1 s that shall take 2 runs at 0.5. So Bite is
    // unfinished at 1.9 s and complete at 2.1.
    bite->SetDuationTime(2);
    EXPECT_FLOAT_EQ(agent->animator().GetFloat("Bite"), 0.5f);
    Run(1.9f);
    EXPECT_FALSE(bite->isComplete());
    Run(0.2f);
    EXPECT_TRUE(bite->isComplete());
    EXPECT_FLOAT_EQ(ctrl->GetAnimationDuration("Bite"), 2);

    bite = ctrl->Play("Bite");
    // At double speed 0.2 s cover 0.4 of the clip. The pause sets the parameter to 0, so the 3 s
    // that follow add nothing; the next play gets the 2 back.
    bite->SetDuationSpeed(2);
    Run(0.2f);
    bite->Pause();
    EXPECT_FALSE(bite->Break(true)) << "not while it is paused";
    EXPECT_EQ(agent->animator().GetFloat("Bite"), 0);
    Run(3);
    EXPECT_NEAR(bite->percent(), 0.4, 0.01);
    ctrl->Play("Bite");
    EXPECT_EQ(agent->animator().GetFloat("Bite"), 2) << "a new play doesn't stand still with the old one";
}

TEST_F(AnimatorCtrlTest, LoopsBeginAgainWithoutAFade) {
    auto roar = ctrl->Play("Roar");
    roar->onStationChange.Add(&NoteEnd);
    // The clip itself doesn't loop, the play begins it again: the second loop runs at 1.05 s,
    // nothing is told by 2.85 s, and by 3.25 s the three are over. currentLoop() counts from 1, so
    // Circle is in its 11th after 10.5 s.
    roar->SetLoop(3);
    Run(1.05f);
    EXPECT_EQ(roar->currentLoop(), 2);
    EXPECT_FALSE(agent->animator().isInTransition(0));
    Run(1.8f);
    EXPECT_EQ(Told(), "");
    Run(0.4f);
    EXPECT_EQ(Told(), "Roar:Complete");

    auto circle = ctrl->Play("Circle");
    Run(10.5f);
    EXPECT_EQ(circle->station(), AnimationPlayStation::Playing) << "only somebody else ends it";
    EXPECT_EQ(circle->currentLoop(), 11);
}

TEST_F(AnimatorCtrlTest, APlayIsOverWhenTheAnimatorHasGoneOn) {
    ctrl->AddBlendTree("Hit");
    auto hit = ctrl->Play("Hit");
    // Hit goes over to Normal at 0.5 s, so its play is unfinished at 0.4 s and complete at 0.7,
    // before the length of its clips has passed.
    Run(0.4f);
    EXPECT_FALSE(hit->isComplete());
    Run(0.3f);
    EXPECT_TRUE(hit->isComplete()) << "the controller went back to Normal";
    auto played = ctrl->Play("Long");
    Run(0.9f);
    // Sent away by hand after 0.9 of 2 seconds. At 0.95 s, or 47.5 %, the play doesn't yet take
    // this for its end; by 1.25 s, or 62.5 %, it does.
    agent->animator().Play("Normal", 0);
    Run(0.05f);
    EXPECT_FALSE(played->isComplete()) << "not before the greater part of it";
    Run(0.3f);
    EXPECT_TRUE(played->isComplete());
}

TEST_F(AnimatorCtrlTest, TriggersAndTimesOfAPlayCallOnce) {
    auto play = ctrl->Play("Long");
    float hour = 0;
    // These times are seconds and not parts of the clip: both are called by 0.8 s, which is only
    // 40 % of Long.
    play->SetFrameCallback(0.5f, [] { Note("half"); }).SetFrameCallback(0.6f, [] { Note("more"); });
    play->SetPause([&] { return hour == 1; }).SetContinue([&] { return hour == 2; });
    Run(0.4f);
    EXPECT_EQ(Told(), "");
    // Time goes from 0.4 s to 0.8 s without an update of the controllers, so that a single
    // OnUpdate() finds both times passed.
    Frames(1, 0.1f);
    Time::Advance(0.3f);
    agent->ctrls.OnUpdate();
    EXPECT_EQ(Told(), "half more") << "both in one step, in their order";
    hour = 1;
    // Longer than the 2 s of the clip, and still the play is paused and not complete.
    Run(3);
    EXPECT_EQ(play->station(), AnimationPlayStation::Pause);
    hour = 2;
    Run(0.1f);
    EXPECT_EQ(play->station(), AnimationPlayStation::Playing);
    float before = play->percent();
    // A listener that returns true ends the play at the next update, long before its clip is over.
    play->SetListener([] { return true; });
    Run(0.05f);
    EXPECT_EQ(play->station(), AnimationPlayStation::Complete);
    EXPECT_GT(before, 0);
}

TEST_F(AnimatorCtrlTest, ClipsTellTheAgentWithTheIndexOfTheEvent) {
    agent->animationCallback()->onAnimationCallback.Add(
        [](const AnimationEvent& event, int index) { Note(event.clip + std::to_string(index)); });
    ctrl->Play("Bite");
    Run(1);
    // The index is that of the moment in the clip and not of the entry in its list, or the second
    // event would bear a 1.
    EXPECT_EQ(Told(), "Bite0 Bite0") << "two at one moment are one";
}

TEST_F(AnimatorCtrlTest, ANewControllerClosesEverything) {
    auto play = ctrl->Play("Bite", 1);
    Run(0.3f);
    agent->animator().controller = nullptr;
    ctrl->ChangeController();
    EXPECT_FALSE(ctrl->Play("Bite", 1));
    agent->animator().controller = Assets::Get<AnimatorController>("Wolf.animator");
    ctrl->ChangeController();
    EXPECT_EQ(Weight(1), 0);
    EXPECT_EQ(Weight(0), 1);
    // A play from before the change is completed late. Neither this nor the change itself counts
    // as a break for the agent, so nothing is noted.
    play->Complete();
    // Bite had belonged to layer 1. The change of controller has forgotten that, so layer 2 may
    // have it.
    EXPECT_TRUE(ctrl->Play("Bite", 2)) << "it is free again";
    EXPECT_EQ(Told(), "");
}

TEST_F(AnimatorCtrlTest, ParametersMoveInRealTimeAndTheLatestWins) {
    ctrl->SetFloat("Side", 1, 1);
    Run(0.2f);
    // It takes over while the first move is under way. If that one went on beside it, Side would
    // be drawn towards 1 again.
    ctrl->SetFloat("Side", -1, 0.2f);
    Run(1.5f);
    EXPECT_FLOAT_EQ(agent->animator().GetFloat("Side"), -1);
    // The first step is taken within the call: Side goes from -1 to -0.9 with no Run() between.
    ctrl->SetFloat("Side", 1, 2, true);
    EXPECT_FLOAT_EQ(agent->animator().GetFloat("Side"), -0.9f) << "a step of this frame";
}

// A part of an animator that a trigger sets going.
class BiteCell : public StateCell {
public:
    const char* ClassName() const override { return "BiteCell"; }
    BiteCell() : StateCell(1, "Bite") {}
    void Play() override { animator().CrossFade("Bite", 0, 1); }
    // Called after the onEnd of the play, as the order of the notes shows.
    void Stop(bool complete) override { Note(complete ? "stop" : "dropped"); }
};

TEST_F(AnimatorCtrlTest, AStateMachineFollowsTheAnimatorThroughItsCells) {
    // The behaviour on Bite reports to the state machine what the animator does there. Bite goes
    // over to Normal at 0.8, after both its events.
    Write("Cells.animator", R"({"layers": [{"name": "Body", "states": {"Normal": "Normal.clip"}},
        {"name": "Head", "states": {"Normal": "Normal.clip", "Bite": {"clip": "Bite.clip",
            "behaviours": [{"class": "StationMachineCallback"}], "next": [{"to": "Normal", "at": 0.8}]}}}]})");
    agent->animator().controller = Assets::Get<AnimatorController>("Cells.animator");
    auto& machine = agent->ctrls.Add<StateMachineCtrl>(*agent);
    machine.AddCell({New<BiteCell>()});
    EXPECT_FALSE(machine.Play("Sing"));
    // The first round lets Bite run past its events and its end. The second reports the state as
    // disabled after 0.2 s, so the play ends as broken before the events at 0.5 s, and the later
    // EndPlay() finds it ended and tells nothing more.
    for (bool dropped : {false, true}) {
        auto play = machine.Play<BiteCell>();
        play->onStart.Add([] { Note("start"); });
        play->onEvent.Add([](const AnimationEvent&, int) { Note("event"); });
        play->onEnd.Add([](bool complete) { Note(complete ? "end" : "broken"); });
        Run(0.2f);
        if (dropped) machine.OnAnimatorDisable(Animator::Hash("Bite"));
        Run(1);
        machine.EndPlay(play, true);
        EXPECT_EQ(Told(), dropped ? "start broken dropped" : "start event event end stop");
    }
}
