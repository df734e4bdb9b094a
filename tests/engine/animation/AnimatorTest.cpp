/*
 * Plays small clips and controllers, written as JSON by each test, on a figure of three nested
 * objects. A test writes its clips, hands the controller to Use, steps frames by hand and compares
 * where the parts stand, what the states report and what the components wrote into the listener's
 * log. Clips must be written before the frames that play them, and the expected numbers depend on
 * the pose given in SetUp.
 */
#include "AnimationTest.h"
#include "Checkout.h"

namespace {

// Tells its answers in the order in which they come.
struct Listener : Component {
    LAMPLIT_OBJECT(Listener, (Component), Step, Strike)
    std::string log;
    void Step(std::string foot, AnimationEvent event) {
        std::ostringstream line;
        // The weight is rounded to two places, so that the log can be compared as text.
        line << foot << ':' << event.clip << ':' << event.index << ':' << std::round(event.weight * 100) / 100
             << ' ';
        log += line.str();
    }
    void Strike(AnimationEvent event) { log += "strike" + std::to_string(event.index) + " "; }
};

struct Herald : StateBehaviour {
    LAMPLIT_OBJECT(Herald, (StateBehaviour), name)
    std::string name;
    // The name comes from the controller's JSON and is checked against the state that is entered.
    // A Listener must stand on the animator's own object, which Use sees to.
    void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override {
        EXPECT_TRUE(state.IsName(name));
        animator.sceneObject().GetComponent<Listener>()->log += "+" + name + " ";
    }
    void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
        animator.sceneObject().GetComponent<Listener>()->log += "-" + name + " ";
    }
};

struct Flame : Component {
    LAMPLIT_OBJECT(Flame, (Component), strength, color)
    float strength = 1;
    Color color;
};

struct AnimatorTest : AnimationTest {
    // Clips name the parts by their path below the hero, so the arm is "Body/Arm". The objects are
    // made in this order because each needs its parent.
    SceneObject& hero = SceneObject::Create("Hero");
    Transform& body = SceneObject::Create("Body", &hero).transform();
    Transform& arm = SceneObject::Create("Arm", &body.sceneObject()).transform();
    Animator* animator = nullptr;
    Listener* listener = nullptr;

    void SetUp() override {
        AnimationTest::SetUp();
        Classes::Add<Listener>();
        Classes::Add<Herald>();
        Classes::Add<Flame>();
        // How the figure stands before any clip plays: tests compare with this height of 1 and
        // this quarter turn.
        body.localPosition({0, 1, 0});
        arm.localEulerAngles({0, 0, 90});
    }
    // The listener is added before the animator, so it is there when the first state is entered.
    // Further clips and controllers may be written later, under other names.
    void Use(const char* controller) {
        Write("Hero.animator", controller);
        listener = &hero.AddComponent<Listener>();
        animator = &hero.AddComponent<Animator>();
        animator->controller = Assets::Get<AnimatorController>("Hero.animator");
    }
    // Brings the angle into -180 to 180, so that 350 reads as -10 and can be compared with a
    // tolerance.
    float ArmTurn() { return std::remainder(arm.localEulerAngles().x, 360.0f); }
};

}  // namespace

TEST_F(AnimatorTest, ClipsMoveWhatTheyNameAndLeaveTheRest) {
    auto& flame = body.sceneObject().AddComponent<Flame>();
    Write("Wave.clip", R"({"keys": "linear", "tracks": {
        "Body": {"position": [[0, [0, 1, 0]], [2, [0, 3, 0]]], "grow": [[0, 1], [2, 3]], "active": [[0, true], [1, false]]},
        "Body/Arm": {"turn": [[0, [0, 0, 0]], [2, [40, 0, 0]]]},
        "Body:Flame.strength": [[0, 1, "stepped"], [1.5, 4]],
        "Body:Flame.color": [[0, "#000000"], [2, "#FF0000"]]}})");
    Use(R"({"layers": [{"states": {"Wave": "Wave.clip"}}]})");
    arm.localScale({7, 7, 7});
    // A quarter of the two seconds: height 0 + 3 / 4 would miss the key at 1, so it is 1 + 2 / 4 =
    // 1.5, the size likewise 1 + 2 / 4, and the turn 40 / 4 = 10 degrees.
    Frame(0.5f);
    EXPECT_NEAR(body.localPosition().y, 1.5, 1e-4);
    EXPECT_NEAR(body.localScale().x, 1.5, 1e-4);
    EXPECT_TRUE(body.sceneObject().activeSelf());
    EXPECT_LT(
        Quaternion::Angle(arm.localRotation(), Quaternion::Euler(0, 0, 90) * Quaternion::Euler(10, 0, 0)),
        0.1f)
        << "on top of how it stood";
    // One second in, the active key at 1 has switched the body off. The strength is stepped and
    // keeps 1 until its key at 1.5, while the colour is halfway to red.
    Frame(0.5f);
    EXPECT_FALSE(body.sceneObject().activeSelf());
    EXPECT_EQ(flame.strength, 1);
    EXPECT_NEAR(flame.color.r, 0.5, 1e-4);
    Frame(5);
    EXPECT_EQ(flame.strength, 4);
    EXPECT_NEAR(body.localPosition().y, 3, 1e-4) << "the end is held";
    // No track names the arm's scale, so the value set by the test must survive.
    EXPECT_EQ(arm.localScale().x, 7);
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(AnimatorTest, SmoothMovementNeverSwingsOverAndLoopsHaveNoSeam) {
    Write(
        "Sway.clip",
        R"({"length": 4, "loop": true, "tracks": {"Body": {"position": [[0, [0, 0, 0]], [1, [0, 0, 0]], [2, [1, 0, 0]]]},
                                                                "Body/Arm": {"rotation": [[1, [170, 0, 0]], [3, [190, 0, 0]]]}}})");
    Use(R"({"layers": [{"states": {"Sway": "Sway.clip"}}]})");
    float last = 0, fastest = 0;
    Quaternion turn = Quaternion::Euler(180, 0, 0);
    // 800 frames of 0.01 are eight seconds, two rounds of the loop, so the seam between its end
    // and its beginning is crossed.
    for (int i = 0; i < 800; i++) {
        Frame(0.01f);
        float x = body.localPosition().x;
        EXPECT_GE(x, -1e-5);
        EXPECT_LE(x, 1 + 1e-5);
        fastest = std::max(fastest, std::abs(x - last));
        last = x;
        // The keys lie 10 degrees to either side of 180. Turning the long way round would lead far
        // outside that.
        EXPECT_LT(Quaternion::Angle(arm.localRotation(), turn), 10.1f) << "the short way round";
    }
    // The way from 0 to 1 takes a second, 0.01 a frame on average. A jump at the seam would show
    // as one far larger step.
    EXPECT_LT(fastest, 0.02f);
}

TEST_F(AnimatorTest, FadesTellTheirStatesAndMixTheirPoses) {
    Write("Low.clip", R"({"length": 2, "loop": true, "tracks": {"Body": {"position": [0, 0, 0]}}})");
    Write("High.clip", R"({"length": 4, "tracks": {"Body": {"position": [[0, [0, 8, 0]]]}}})");
    Use(R"({"layers": [{"name": "Base", "states": {
        "Idle": {"clip": "Low.clip", "behaviours": [{"class": "Herald", "name": "Idle"}]},
        "Jump": {"clip": "High.clip", "tag": "Air", "behaviours": [{"class": "Herald", "name": "Jump"}]},
        "Slow": "High.clip"}}]})");
    Frame(0.5f);
    EXPECT_EQ(listener->log, "+Idle ");
    // The last argument is where the new state begins, as a share of its length. One second later
    // it stands at 0.25 + 1 / 4 = 0.5, and the fade is half done, so the height is halfway between
    // 0 and 8.
    ASSERT_TRUE(animator->CrossFade("Jump", 0.5f, 0, 0.25f));  // half of four seconds
    EXPECT_TRUE(animator->isInTransition());
    EXPECT_TRUE(animator->currentState().IsName("Idle"));
    EXPECT_TRUE(animator->nextState().IsTag("Air"));
    Frame(1);
    EXPECT_NEAR(body.localPosition().y, 4, 1e-4);
    EXPECT_NEAR(animator->nextState().normalizedTime, 0.5, 1e-5);
    EXPECT_EQ(listener->log, "+Idle +Jump ");
    Frame(1);
    EXPECT_FALSE(animator->isInTransition());
    EXPECT_TRUE(animator->currentState().IsName("Jump"));
    // The old state is left only when the fade is over, while the new one was already entered
    // during it.
    EXPECT_EQ(listener->log, "+Idle +Jump -Idle ");
    EXPECT_NEAR(body.localPosition().y, 8, 1e-4);

    animator->CrossFadeInSeconds("Idle", 0.5f);
    // Half of the fade back: Jump still gives 8 and Idle 0, so the height is 4.
    Frame(0.25f);
    EXPECT_NEAR(body.localPosition().y, 4, 1e-4);
    animator->Play("Slow", 0, 0.5f);
    animator->SetFloat("Slow", 0.5f);  // by its own name: its speed
    // At half speed the four seconds last eight. Two of them add 0.25 to the start at 0.5, which
    // makes the 0.75 below.
    EXPECT_NEAR(animator->currentState().length, 8, 1e-4);
    Frame(2);
    EXPECT_NEAR(animator->currentState().normalizedTime, 0.75, 1e-5);
    // An unknown state or layer is answered with false, and an unknown parameter is passed over.
    // Neither is logged, as the last check shows.
    EXPECT_FALSE(animator->Play("Nowhere"));
    EXPECT_FALSE(animator->Play("Idle", 3));
    animator->SetFloat("Nothing", 3);
    EXPECT_FALSE(animator->HasParameter("Nothing"));
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(AnimatorTest, ConditionsLeadFromStateToState) {
    // The clip moves nothing. It only gives the states a length of one second, so that "at" 0.5
    // means half a second.
    Write("Still.clip", R"({"length": 1})");
    // Walk is listed first, but "default" makes Idle the state that begins. The transition under
    // "any" needs no mention in the states that it leads away from.
    Use(R"({"parameters": {"Move": false, "Speed": 0.0, "Attack": "trigger"}, "layers": [{"default": "Idle", "states": {
        "Walk": {"clip": "Still.clip", "next": [{"to": "Idle", "when": ["!Move"], "fade": 0}]},
        "Idle": {"clip": "Still.clip", "next": [{"to": "Walk", "when": ["Move", "Speed > 0.5"], "fade": 0}]},
        "Swing": {"clip": "Still.clip", "next": [{"to": "Idle", "at": 0.5, "fade": 0.2}]}},
        "any": [{"to": "Swing", "when": ["Attack"], "fade": 0}]}]})");
    auto state = [&] {
        for (const char* name : {"Walk", "Idle", "Swing"})
            if (animator->currentState().IsName(name)) return std::string(name);
        return std::string();
    };
    std::string way = state();
    // Notes the current state after each frame, so that the whole way is compared at once.
    auto next = [&](float seconds) {
        Frame(seconds);
        way += " " + state();
    };
    animator->SetBool("Move", true);
    next(0.1f);
    animator->SetFloat("Speed", 1);
    next(0.1f);
    animator->SetTrigger("Attack");
    next(0.1f);
    EXPECT_FALSE(animator->GetBool("Attack")) << "taken by the transition";
    next(0.4f);
    next(0.2f);
    next(0.3f);
    // Move alone is not enough for Walk, hence the second Idle. Swing stays the current state
    // while it fades out. It leads only to Idle, but Move and Speed still hold there, so by the
    // last look the way has gone on to Walk.
    EXPECT_EQ(way, "Idle Idle Walk Swing Swing Swing Walk");
}

TEST_F(AnimatorTest, LayersLieOverEachOther) {
    Write(
        "Base.clip",
        R"({"length": 1, "tracks": {"Body": {"position": [0, 2, 0]}, "Body/Arm": {"rotation": [10, 0, 0]}}})");
    Write(
        "Hit.clip",
        R"({"length": 1, "tracks": {"Body": {"position": [0, 4, 0]}, "Body/Arm": {"rotation": [30, 0, 0]}}})");
    Write("Breath.clip", R"({"length": 1, "tracks": {"Body": {"move": [0, 1, 0]}}})");
    Use(R"({"layers": [{"name": "Base", "states": {"Base": "Base.clip"}},
                       {"name": "Arms", "weight": 0, "mask": ["Body/Arm"], "states": {"Hit": "Hit.clip"}},
                       {"name": "Breath", "additive": true, "states": {"Breath": "Breath.clip"}}]})");
    EXPECT_EQ(animator->layerCount(), 3);
    EXPECT_EQ(animator->LayerIndex("Breath"), 2);
    Frame(0.1f);
    // The base gives 2 and the additive layer adds its 1. The arm keeps the base's 10 degrees,
    // because the layer over it has no weight yet.
    EXPECT_NEAR(body.localPosition().y, 3, 1e-4);
    EXPECT_NEAR(ArmTurn(), 10, 0.01);
    animator->layerWeight(1, 0.5f);
    Frame(0.1f);
    EXPECT_NEAR(body.localPosition().y, 3, 1e-4) << "the mask keeps it out";
    // Half the way from 10 to 30 degrees. The same clip holds a height of 4, which must not reach
    // the body.
    EXPECT_NEAR(ArmTurn(), 20, 0.01);
    animator->layerWeight(1, 1);
    animator->layerWeight(2, 0);
    Frame(0.1f);
    // Without the additive layer the base's height of 2 is left, and at full weight the upper
    // layer's 30 degrees replace the base's 10.
    EXPECT_NEAR(body.localPosition().y, 2, 1e-4);
    EXPECT_NEAR(ArmTurn(), 30, 0.01);
}

TEST_F(AnimatorTest, BlendsFollowTheirParameters) {
    // Clip number i holds the body at x = 10 * i, so the place tells which clips are mixed and how
    // much of each.
    for (int i = 0; i < 5; i++)
        Write(("P" + std::to_string(i) + ".clip").c_str(),
              (R"({"length": 1, "loop": true, "tracks": {"Body": {"position": [)" + std::to_string(i * 10) +
               ", 0, 0]}}}")
                  .c_str());
    // The clips of Move are given out of order, and the results below need them ordered by their
    // thresholds.
    Use(R"({"parameters": {"Speed": 0.0, "X": 0.0, "Y": 0.0}, "layers": [{"states": {
        "Move": {"blend": "Speed", "clips": [[2, "P2.clip"], [0, "P0.clip"], [1, "P1.clip"]]},
        "Look": {"blend": ["X", "Y"], "clips": [[[0, 0], "P0.clip"], [[-1, 0], "P1.clip"], [[1, 0], "P2.clip"], [[0, 1], "P3.clip"], [[0, -1], "P4.clip"]]}}}]})");
    struct Case {
        const char* state;
        float speed, x, y, place;
    };
    // Speed 1.25 lies a quarter of the way from 10 to 20, so 12.5. Speeds of -3 and 9 take the
    // outermost clips, 0 and 20. In two dimensions, (0.5, 0) mixes the middle and the right clip
    // to 10, and (0, -2), beyond the lowest clip, gives that clip's 40.
    for (auto [state, speed, x, y, place] : {Case{"Move", 0.5f, 0, 0, 5},
                                             {"Move", 1.25f, 0, 0, 12.5f},
                                             {"Move", -3, 0, 0, 0},
                                             {"Move", 9, 0, 0, 20},
                                             {"Look", 0, -1, 0, 10},
                                             {"Look", 0, 0, 1, 30},
                                             {"Look", 0, 0.5f, 0, 10},
                                             {"Look", 0, 0, -2, 40}}) {
        animator->Play(state);
        animator->SetFloat("Speed", speed);
        animator->SetFloat("X", x);
        animator->SetFloat("Y", y);
        Frame(0.1f);
        EXPECT_NEAR(body.localPosition().x, place, 0.01) << state << " " << speed << " " << x << " " << y;
    }
}

TEST_F(AnimatorTest, EventsComeOnceWithClipIndexAndWeight) {
    // The events stand out of order in the file. Their index follows their time, so left is 0 and
    // right is 1.
    Write("Walk.clip",
          R"({"length": 1, "loop": true, "events": [[0.75, "Step", "right"], [0.25, "Step", "left"]]})");
    Write("Cut.clip", R"({"length": 1, "events": [[0.5, "Strike"], [0.505, "Strike"], [1, "Strike"]]})");
    Use(R"({"parameters": {"Speed": 0.25}, "layers": [{"states": {
        "Go": {"blend": "Speed", "clips": [[0, "Cut.clip"], [1, "Walk.clip"]]}, "Walking": "Walk.clip", "Cut": "Cut.clip"}}]})");
    Frame(0.3f);
    // The weight is the share of the clip in the blend, here Speed 0.25. Within a blend the event
    // carries the clip's name, but the state's name, Walking, when the state has a single clip, as
    // seen further down.
    EXPECT_EQ(listener->log, "left:Walk:0:0.25 ");
    listener->log.clear();
    animator->Play("Walking");
    Frame(0.25f);
    // The frame ends exactly at 0.25, and an event at the end of a frame waits for the next one.
    // The long frame then covers 0.25, 0.75 and 1.25, but not yet 1.75.
    EXPECT_EQ(listener->log, "");
    Frame(1.5f);
    EXPECT_EQ(listener->log, "left:Walking:0:1 right:Walking:1:1 left:Walking:0:1 ");
    listener->log.clear();
    animator->Play("Cut");
    for (int i = 0; i < 5; i++) Frame(0.5f);
    // The first two events lie 0.005 apart and share the index 0, while the last still has its
    // own, 2. The event at the very end of a clip that does not loop comes too, and only once,
    // though frames go on after it.
    EXPECT_EQ(listener->log, "strike0 strike0 strike2 ");
}

TEST_F(AnimatorTest, HoldsGoesOnAndBeginsAnew) {
    // The body rises one unit a second, so its height tells the clip's time.
    Write(
        "Rise.clip",
        R"({"length": 10, "keys": "linear", "tracks": {"Body": {"position": [[0, [0, 0, 0]], [10, [0, 10, 0]]]}}})");
    Write("Other.clip", R"({"length": 1, "tracks": {"Body/Arm": {"turn": [20, 0, 0]}}})");
    Use(R"({"layers": [{"states": {"Rise": "Rise.clip"}}]})");
    Frame(1);
    animator->speed = 0;
    Frame(1);
    EXPECT_NEAR(body.localPosition().y, 1, 1e-4);
    animator->speed = 2;
    Time::timeScale(0);
    Frame(1);
    EXPECT_NEAR(body.localPosition().y, 1, 1e-4);
    animator->unscaled = true;
    // The scaled clock stands still, so only the unscaled one can move it: 1 second at speed 2
    // takes the height from 1 to 3.
    Frame(1);
    EXPECT_NEAR(body.localPosition().y, 3, 1e-4);
    animator->enabled(false);
    Frame(1);
    animator->enabled(true);
    Frame(1);
    EXPECT_NEAR(body.localPosition().y, 5, 1e-4) << "only switched off: it goes on";
    // Off and on again within one frame is enough to begin anew: half a second at speed 2 gives 1,
    // not 6.
    hero.SetActive(false);
    hero.SetActive(true);
    Frame(0.5f);
    EXPECT_NEAR(body.localPosition().y, 1, 1e-4) << "come to life again: from the start";
    animator->Play("Rise", 0, 0.9f);
    animator->Apply();
    EXPECT_NEAR(body.localPosition().y, 9, 1e-4) << "without a frame";

    Write("Other.animator", R"({"layers": [{"states": {"Other": "Other.clip"}}]})");
    animator->controller = Assets::Get<AnimatorController>("Other.animator");
    EXPECT_EQ(animator->clips()[0].name, "Other");
    EXPECT_FALSE(animator->HasState("Rise"));
    Frame(0.1f);
    // The new clip has no track for the body, so it goes back to the height of 1 from SetUp, not
    // to where Rise left it.
    EXPECT_NEAR(body.localPosition().y, 1, 1e-4) << "what no clip moves any more stands as it stood";
    // Once it has been put back, the animator must not write it again, or this new height would be
    // lost.
    body.localPosition({0, 5, 0});
    Frame(0.1f);
    EXPECT_NEAR(body.localPosition().y, 5, 1e-4) << "and is left to others";
}

TEST_F(AnimatorTest, TheHeadFollowsAPointAsFarAsANeckGoes) {
    // Without layers no clip moves the head, so its angle comes from LookAt alone.
    Use(R"({"layers": []})");
    animator->head = arm;
    arm.localRotation({});
    body.localPosition({});
    for (int i = 0; i < 5; i++) {
        animator->LookAt({1, 0, 1});
        Frame(0.1f);
    }
    EXPECT_NEAR(arm.eulerAngles().y, 45, 0.1);
    // This point lies almost straight behind, about 179 degrees round. The head stops at 75.
    animator->LookAt({0.1f, 0, -5});
    Frame(0.1f);
    EXPECT_NEAR(arm.eulerAngles().y, 75, 0.1);
}

TEST_F(AnimatorTest, FaultsAreNamedAndTheRestPlays) {
    // The line breaks inside this JSON and the next count: the expected messages name the line and
    // the path of each fault.
    Write("Odd.clip", R"({"length": 1,
      "tracks": {"Body": {"postion": [0, 0, 0],
                          "position": [[0, [0, 6, 0]],
                                       [0, [0, 9, 0]]]}}})");
    Use(R"({"layers": [{"states": {
      "Odd": {"clip": "Odd.clip",
              "next": [{"to": "Off"}, {"to": "Odd", "when": ["Gone"]}]},
      "None": "Missing.clip"}}]})");
    Frame(0.5f);
    // Of two keys at the same time the first one holds, so the height is 6 and not 9.
    EXPECT_NEAR(body.localPosition().y, 6, 1e-4);
    // The state exists although its clip is missing, so Play still answers true.
    EXPECT_TRUE(animator->Play("None"));
    Frame(0.5f);
    std::string all;
    for (auto& fault : faults) all += fault + "\n";
    // Searched for in all messages together, so their order does not matter, and further messages
    // do no harm.
    for (const char* said : {"Odd.clip:2 (tracks/Body/postion): ", "Odd.clip:4 (tracks/Body/position/1): ",
                             "Hero.animator:3 (layers/0/states/Odd/next/0): there is no state \"Off\"",
                             "Hero.animator:3 (layers/0/states/Odd/next/1): there is no parameter \"Gone\"",
                             "Hero.animator:4 (layers/0/states/None): "})
        EXPECT_NE(all.find(said), all.npos) << said << "\n" << all;
}

TEST_F(AnimatorTest, EveryClipOfTheGameReadsWell) {
    Assets::AddRoot(InCheckout("content/bundles"));
    int clips = 0;
    for (auto& address : Assets::List("Clips"))
        if (address.ends_with(".clip")) clips += bool(Assets::Get<AnimationClip>(address));
    // Without this, an empty or wrongly named folder would pass, since it brings no faults.
    EXPECT_GT(clips, 0);
    std::erase_if(faults,
                  [](auto& line) { return line.find("nothing answers to") != line.npos; });  // no game here
    EXPECT_TRUE(faults.empty()) << faults[0];
}
