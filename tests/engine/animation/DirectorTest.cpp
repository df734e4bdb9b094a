/*
 * Plays timelines, written as JSON by each test, on a small scene and checks which markers, clips,
 * sounds and custom parts take effect at which time. Use loads a timeline and starts it, frames or
 * a set time move it, and the components of the scene write what was called into a log. Some of
 * them act back on the director while it runs, setting its time, its speed or its timeline, so the
 * order within a single frame is tested too.
 */
#include "AnimationTest.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"

namespace {

struct Cutscene : Component {
    LAMPLIT_OBJECT(Cutscene, (Component), Say, CheckLoop, Pause, Leave)
    std::string log;
    Director* director = nullptr;
    int loops = 0;
    void Say(std::string word) { log += word + " "; }
    void CheckLoop() {
        log += "loop ";
        // Sets the time back as often as loops says and then lets it run on. With 2, the third
        // call no longer jumps.
        if (loops-- > 0) director->time(1);
    }
    void Pause() { director->speed = 0; }
    void Leave() { sceneObject().SetActive(false); }
};

struct Follow : TimelineBehaviour {
    LAMPLIT_OBJECT(Follow, (TimelineBehaviour), target)
    Ref<Transform> target;
    void Process(Director&, Object* bound, float) override {
        // The cast gives null for an empty binding as well as for another kind of object, and then
        // nothing is moved.
        if (auto* one = dynamic_cast<SceneObject*>(bound); one && target)
            one->transform().position(target->position());
    }
};

struct Next : TimelineBehaviour {
    LAMPLIT_OBJECT(Next, (TimelineBehaviour), timeline)
    Pin<Timeline> timeline;
    // Replaces the timeline while the director is still working through the parts of the old one.
    void Process(Director& director, Object*, float) override {
        director.timeline = timeline;
        director.Play();
    }
};

struct DirectorTest : AnimationTest {
    // The members depend on this order: the scene must exist before its child and its components
    // are made.
    SceneObject& scene = SceneObject::Create("Scene");
    SceneObject& boat = SceneObject::Create("Boat", &scene);
    SceneObject& hero = SceneObject::Create("Hero");
    Cutscene& cutscene = scene.AddComponent<Cutscene>();
    Director& director = scene.AddComponent<Director>();

    void SetUp() override {
        AnimationTest::SetUp();
        Classes::Add<Cutscene>();
        Classes::Add<Follow>();
        Classes::Add<Next>();
        cutscene.director = &director;
    }
    void Use(const char* timeline) {
        Write("Scene.timeline", timeline);
        director.timeline = Assets::Get<Timeline>("Scene.timeline");
        director.Play();
    }
    void Frames(std::initializer_list<float> seconds) {
        for (float one : seconds) Frame(one);
    }
    // Empties the log as it reads it, so each check sees only what was said since the one before.
    std::string Said() { return std::exchange(cutscene.log, ""); }
};

}  // namespace

TEST_F(DirectorTest, MarkersAreCalledOnceInOrderHoweverLongTheFrame) {
    Use(R"({"tracks": [{"name": "B", "markers": [[2, "Say", "two"], [0, "Say", "zero"]]},
                       {"name": "A", "markers": [[1, "Say", "one"], [3, "Say", "end"], [4, "Leave"]]}]})");
    Frame(0.1f);
    EXPECT_EQ(Said(), "zero ");
    // The first frame goes from 0.1 to 2.5 and passes both markers, which stand in different
    // tracks. They come by time, not by track. The second frame shows that they are not called
    // again.
    Frames({2.4f, 0.1f});
    EXPECT_EQ(Said(), "one two ");
    director.time(0.5f);
    EXPECT_EQ(Said(), "") << "going back calls nothing";
    Frame(1);
    EXPECT_EQ(Said(), "one ") << "but playing over it again does";
    // Passes the rest at once. The last marker switches off the director's own object from within
    // the frame, and the director then stands stopped at 0.
    Frame(9);
    EXPECT_EQ(Said(), "two end ");
    EXPECT_FALSE(director.isPlaying());
    EXPECT_EQ(director.time(), 0);
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(DirectorTest, AMarkerMayHoldTheTimeOrSetItBack) {
    Use(R"({"wrap": "hold", "tracks": [{"name": "Marks", "markers": [
        [1, "Say", "in"], [2, "CheckLoop"], [2.5, "Pause"], [2.6, "Say", "out"], [3, "Say", "end"]]}]})");
    cutscene.loops = 2;
    Frames({1.5f, 1.5f});
    EXPECT_EQ(Said(), "in loop ");
    // The frame would have reached 3, but the marker at 2 set the time to 1. The rest of the frame
    // is dropped, so the time is exactly 1.
    EXPECT_EQ(director.time(), 1);
    // Each frame starts at 1 and calls the marker there again. The first is set back once more,
    // and the second, with no loops left, goes on to 2.2.
    Frames({1.2f, 1.2f});
    EXPECT_EQ(Said(), "in loop in loop ");
    Frame(0.4f);
    EXPECT_EQ(Said(), "") << "the long frame stops at the pause";
    float held = director.time();
    Frames({5, 5});
    EXPECT_EQ(director.time(), held);
    director.speed = 1;
    Frames({0.1f, 9});
    EXPECT_EQ(Said(), "out end ");
    EXPECT_TRUE(director.isPlaying()) << "holds its last moment";
    EXPECT_EQ(director.time(), 3);
}

TEST_F(DirectorTest, APartMayBeginAnotherTimeline) {
    Write("After.timeline", R"({"length": 2, "tracks": [{"name": "Nothing"}]})");
    Use(R"({"length": 1, "tracks": [{"name": "A", "custom": [
        {"class": "Next", "start": 0, "length": 1, "timeline": "After.timeline"},
        {"class": "Next", "start": 0, "length": 1}]}]})");
    // With the cache emptied, the switch may let go of the first timeline while one of its own
    // parts is still running.
    Assets::Clear();  // nobody else keeps the first
    Frame(0.1f);
    EXPECT_TRUE(director.isPlaying());
    EXPECT_EQ(director.duration(), 2);
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(DirectorTest, LoopsRunOnTheClockTheyAreGiven) {
    Use(R"({"wrap": "loop", "unscaled": true, "length": 1, "tracks": [{"name": "Marks", "markers": [[0.5, "Say", "x"]]}]})");
    Time::timeScale(0);
    Frame(3.25f);
    // The frame of 3.25 seconds passes 0.5 in three rounds and stops a quarter into the fourth.
    EXPECT_EQ(Said(), "x x x ");
    EXPECT_NEAR(director.time(), 0.25, 1e-5);
    director.manual = true;
    // In manual mode a frame moves nothing. Only Advance does, here from 0.25 to 0.75 and so over
    // the marker.
    Frame(5);
    EXPECT_NEAR(director.time(), 0.25, 1e-5);
    director.Advance(0.5f);
    Frame(0);
    EXPECT_EQ(Said(), "x ");
    director.Stop();
    director.Advance(5);
    EXPECT_EQ(director.time(), 0);
}

TEST_F(DirectorTest, ClipsLieOverWhatTheAnimatorPlays) {
    Write("Low.clip", R"({"length": 1, "tracks": {"": {"position": [0, 0, 0]}}})");
    Write(
        "Rise.clip",
        R"({"length": 4, "keys": "linear", "tracks": {"": {"position": [[0, [0, 0, 0]], [4, [0, 4, 0]]]}}})");
    Write("Far.clip", R"({"length": 2, "tracks": {"": {"position": [10, 0, 0]}}})");
    Write("Hero.animator", R"({"layers": [{"states": {"Low": "Low.clip"}}]})");
    hero.AddComponent<Animator>().controller = Assets::Get<AnimatorController>("Hero.animator");
    Use(R"({"length": 9, "tracks": [{"name": "PlayerAnim", "animation": [
        {"clip": "Far.clip", "start": 3, "length": 2, "fadeOut": 1},
        {"clip": "Rise.clip", "start": 1, "from": 1, "length": 3, "fadeIn": 1}]}]})");
    Frame(0.5f);
    director.Bind(director.FindTrack("PlayerAnim"), hero);  // also while it plays
    // Sets the time and runs a frame of no length, so that the pose belongs to exactly that
    // moment.
    auto at = [&](float time) {
        director.time(time);
        Frame(0);
        return hero.transform().localPosition();
    };
    EXPECT_NEAR(at(0.9f).y, 0, 1e-4);
    // The clip starts at 1 and is read from its second 1, so it gives 1.5 here. It is halfway
    // through its fade, over the animator's 0, so 0.75 is left.
    EXPECT_NEAR(at(1.5f).y, 0.75, 1e-4) << "half of 1.5";
    EXPECT_NEAR(at(2.5f).y, 2.5, 1e-4);
    EXPECT_NEAR(at(3.5f).x, 5, 1e-4) << "where they overlap they fade";
    // Rise stands at 3.5 and has half the weight beside Far, hence 1.75 and, for x, 5.
    EXPECT_NEAR(at(3.5f).y, 1.75, 1e-4);
    EXPECT_NEAR(at(4).x, 10, 1e-4);
    // Far is half faded out. Rise ended at a height of 4, and half of that shows through.
    EXPECT_NEAR(at(4.5f).y, 2, 1e-4) << "the pose of the first is held below";
    director.Stop();
    Frame(0.1f);
    EXPECT_EQ(hero.transform().localPosition(), Vector3());
}

// A clap is over before a slow frame is.
TEST_F(DirectorTest, SoundsBeginWholeHoweverUnevenTheFrames) {
    // Sixty samples at 1000 a second last 0.06 seconds, less than the frames of 0.1 below.
    Assets::Add("Clap.wav", AudioClip::Create(1, 1000, std::vector<int16_t>(60, 100)));
    Assets::Add("Speech.wav", AudioClip::Create(1, 1000, std::vector<int16_t>(4000, 100)));
    Use(R"({"length": 3, "tracks": [{"name": "Wood", "audio": [
        {"clip": "Clap.wav", "start": 0.2}, {"clip": "Clap.wav", "start": 0.5}, {"clip": "Clap.wav", "start": 1.01},
        {"clip": "Speech.wav", "start": 1.5, "from": 0.25}]}]})");
    for (auto& frames : {std::vector{1 / 60.0f}, {0.0161f, 0.0172f}, {0.1f}, {0.016f, 0.1f}}) {
        director.time(0);
        std::vector<float> begun;  // where in each sound
        for (size_t i = 0; director.time() < 2; i++) {
            Frame(frames[i % frames.size()]);
            auto source = scene.GetComponent<AudioSource>();
            if (!source || !source->isPlaying()) continue;
            begun.push_back(source->time());
            // Stopped as soon as it is noted, so that the next frame finds a source playing only
            // if another sound has begun.
            source->Stop();
        }
        EXPECT_EQ(begun, (std::vector<float>{0, 0, 0, 0.25f})) << "at frames of " << frames.back();
    }
    director.time(2.5f);
    Frame(0);
    // One second after its start at 1.5, and read from 0.25, it stands at 1.25.
    EXPECT_NEAR(scene.GetComponent<AudioSource>()->time(), 1.25, 1e-4) << "but one may begin in its middle";
}

TEST_F(DirectorTest, SwitchesSoundsAndFollows) {
    Assets::Add("Bell.wav", AudioClip::Create(1, 1000, std::vector<int16_t>(2000, 100)));
    SceneObject& gate = SceneObject::Create("Gate", &scene);
    gate.SetActive(false);
    boat.transform().localPosition({0, 0, 7});
    Write("High.clip", R"({"length": 1, "tracks": {"": {"position": [0, 3, 0]}}})");
    Use(R"({"length": 5, "tracks": [
        {"name": "Gate", "bind": "/Scene/Gate", "activation": [{"start": 1, "length": 1}, {"start": 4, "length": 1}],
         "animation": [{"clip": "High.clip", "start": 0}]},
        {"name": "Bell", "audio": [{"clip": "Bell.wav", "start": 2}]},
        {"name": "Echo", "audio": [{"clip": "Bell.wav", "start": 2.2}]},
        {"name": "FllowTrack", "custom": [{"class": "Follow", "start": 2, "length": 2, "target": "Boat"}]},
        {"name": "Odd", "custom": [{"class": "Nobody", "start": 0, "length": 1}]}]})");
    // Track 3 is the one that follows the boat, counted from 0 in the order of the JSON.
    director.Bind(3, hero);
    Frame(0.5f);
    EXPECT_FALSE(gate.activeSelf());
    EXPECT_EQ(hero.transform().position().z, 0);
    Frame(1);
    EXPECT_TRUE(gate.activeSelf());
    EXPECT_EQ(gate.transform().position().y, 3) << "in its pose from the first frame on";
    Frame(1);
    auto source = scene.GetComponent<AudioSource>();
    ASSERT_TRUE(source);
    EXPECT_TRUE(source->isPlaying());
    // The bell began at 2 and the time is now 2.5. Had the second track's start at 2.2 restarted
    // it, this would be 0.3.
    EXPECT_NEAR(source->time(), 0.5, 0.01) << "an echo doesn't cut it off";
    EXPECT_EQ(hero.transform().position().z, 7);
    director.speed = 0;
    Frame(1);
    // Holding the director holds its sounds too, and they go on when the speed returns.
    EXPECT_FALSE(source->isPlaying());
    director.speed = 1;
    Frame(0.1f);
    EXPECT_TRUE(source->isPlaying());
    scene.SetActive(false);
    EXPECT_FALSE(source->isPlaying());
    EXPECT_FALSE(director.isPlaying());
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_NE(
        faults[0].find("Scene.timeline:7 (tracks/4/custom/0): there is no timeline behaviour \"Nobody\""),
        std::string::npos)
        << faults[0];
}
