/*
 * Makes tones, plays them through audio sources and checks both the clocks of the sources and the
 * sound that comes out. Time passes in Run, which updates the audio and then collects what is
 * heard, frame by frame; Strength then tells how much of one tone is in it. Tests that measure
 * sound first open the audio for hearing at the rate of the tones, while tests of clocks and
 * states do with what the fixture opened. A source that has just been told to play spends its
 * first frame starting, which is why many runs are one frame longer than the time they check.
 */
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <fstream>

#include "../../TestFolder.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioReverbZone.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"

using namespace Engine;

namespace {

// Samples per second, for the clips made here as well as for what is heard, so a sample's index
// gives its time in both.
constexpr int rate = 44100;
// In seconds; at this rate it is 2205 samples for each ear.
constexpr float frame = 0.05f;

// The function must stay between -1 and 1, since its result times 32767 has to fit into 16 bits.
// Half a second gives 22050 samples.
std::vector<int16_t> Wave(float seconds, std::function<float(float time)> value) {
    std::vector<int16_t> samples(size_t(seconds * rate));
    for (size_t i = 0; i < samples.size(); i++) samples[i] = int16_t(value(float(i) / rate) * 32767);
    return samples;
}

// At 441 Hz one wave is exactly 100 samples long, so a clip of whole seconds ends where its
// beginning goes on and can loop without a jump.
Pin<AudioClip> Tone(float seconds, float frequency = 441, float loudness = 0.5f) {
    return AudioClip::Create(
        1, rate, Wave(seconds, [=](float t) { return loudness * std::sin(2 * pi * frequency * t); }));
}

// Returns nothing because ASSERT_EQ needs that. When the assertion fails it leaves just this
// function, not the test that called it.
void Write(const std::filesystem::path& path, const std::vector<int16_t>& samples) {
    SF_INFO info{};
    info.channels = 1;
    info.samplerate = rate;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    ASSERT_EQ(sf_writef_short(file, samples.data(), sf_count_t(samples.size())), sf_count_t(samples.size()));
    sf_close(file);
}

// How strong a tone is in what was heard, in one ear (0 left, 1 right) or both.
float Strength(const std::vector<float>& heard, float frequency = 441, int ear = -1) {
    // Multiplies the sound by a cosine and a sine of the wanted frequency and adds up. Other tones
    // nearly cancel out over many waves, and taking both sums together makes the result
    // independent of where in its wave the tone starts. The sound must not be empty, as its length
    // is divided by.
    float strength = 0;
    for (int side = 0; side < 2; side++) {
        if (ear >= 0 && ear != side) continue;
        double real = 0, imaginary = 0;
        for (size_t i = 0; i < heard.size() / 2; i++) {
            double angle = 2 * M_PI * frequency * double(i) / rate;
            real += heard[i * 2 + size_t(side)] * std::cos(angle);
            imaginary += heard[i * 2 + size_t(side)] * std::sin(angle);
        }
        // Left and right samples alternate, so a quarter of the size is half the samples of one
        // ear, which turns the sum back into the height of the wave. One second is 88200 values: a
        // wave of height 0.5 adds up to 0.5 * 22050 and is divided by 22050. With both ears asked
        // for, the two heights are added.
        strength += float(std::hypot(real, imaginary) / double(heard.size() / 4));
    }
    return strength;
}

struct AudioTest : testing::Test {
    const TestFolder folder;
    std::vector<std::string> faults;
    LogListener listener = LogListener::ErrorsInto(faults);

    void SetUp() override {
        Classes::Add<Transform>();
        AddAssetClasses();
        AddAudioClasses();
        Assets::AddRoot(folder);
        Audio::Open(true);
    }
    // The sources go with the world before the audio and the clips they use are cleared; closing
    // comes last.
    void TearDown() override {
        World::Clear();
        Audio::Clear();
        Assets::Clear();
        Audio::Close();
    }

    // Makes a new object at each call and leaves it silent, so a test can set the source up before
    // it calls Play. The object belongs to the world, and the reference holds until it is
    // destroyed there.
    AudioSource& Source(Pin<AudioClip> clip, Vector3 place = {}) {
        auto& source = SceneObject::Create("Source").AddComponent<AudioSource>();
        source.transform().position(place);
        source.clip = std::move(clip);
        return source;
    }
    // Frame by frame, as the game runs. Gives what was heard.
    std::vector<float> Run(float seconds) {
        std::vector<float> heard;
        // Rounded, because a quotient such as 1.05 / 0.05 may come out just below 21 and would
        // lose a frame if it were cut off.
        for (int i = 0; i < int(std::lround(seconds / frame)); i++) {
            Audio::Update(frame);
            auto now = Audio::Hear(frame);
            heard.insert(heard.end(), now.begin(), now.end());
        }
        return heard;
    }
};

}  // namespace

TEST_F(AudioTest, RunsByItsOwnClockAndEnds) {
    struct Case {
        const char* name;
        float pitch;
        bool loop;
        // Where the source is set before it plays, how many seconds it then runs, and the position
        // expected afterwards.
        float begin, after, time;
        bool playing;
    };
    // The clip lasts one second. Twice the speed for 0.75 s covers 1.5 s and ends at 0.5 in the
    // second round; a pitch of 9 counts as 3, so 0.25 s leads to 0.75. Backwards from 0 starts at
    // the end of the clip, and backwards in a loop from 0.25 for 0.5 s passes the start and comes
    // to 0.75. A source that has ended is back at 0, whichever way it ran.
    for (auto& [name, pitch, loop, begin, after, time, playing] :
         std::initializer_list<Case>{{"plays", 1, false, 0, 0.5f, 0.5f, true},
                                     {"ends", 1, false, 0, 1.05f, 0, false},
                                     {"from the middle", 1, false, 0.5f, 0.25f, 0.75f, true},
                                     {"loops", 1, true, 0, 2.25f, 0.25f, true},
                                     {"fast", 2, true, 0, 0.75f, 0.5f, true},
                                     {"no faster than three", 9, true, 0, 0.25f, 0.75f, true},
                                     {"backwards from the end", -1, false, 0, 0.25f, 0.75f, true},
                                     {"backwards to the start", -1, false, 0.5f, 0.6f, 0, false},
                                     {"backwards round", -1, true, 0.25f, 0.5f, 0.75f, true},
                                     {"stands", 0, false, 0.5f, 3, 0.5f, true}}) {
        SCOPED_TRACE(name);
        auto& source = Source(Tone(1));
        source.pitch = pitch;
        source.loop = loop;
        source.time(begin);
        source.Play();
        Run(after + frame);  // the first frame only starts it
        EXPECT_NEAR(source.time(), time, 0.001f);
        EXPECT_EQ(source.isPlaying(), playing);
        source.Stop();
    }
}

TEST_F(AudioTest, PausesAndGoesOn) {
    auto &music = Source(Tone(5)), &step = Source(Tone(5));
    music.ignoreListenerPause = true;
    music.Play();
    step.Play();
    Run(1 + frame);
    // Holds every source but those that ignore it: in this second the music goes from 1 to 2 while
    // the step stays at 1.
    Audio::paused(true);
    Run(1);
    EXPECT_NEAR(music.time(), 2, 0.001f);
    EXPECT_NEAR(step.time(), 1, 0.001f);
    Audio::paused(false);
    music.Pause();
    // Exactly one second moves the step from 1 to 2, so lifting the common pause costs no starting
    // frame. Playing after the source's own pause does, hence the extra frame in the run further
    // below.
    Run(1);
    EXPECT_NEAR(music.time(), 2, 0.001f);
    EXPECT_NEAR(step.time(), 2, 0.001f);
    music.Play();
    Run(1 + frame);
    EXPECT_NEAR(music.time(), 3, 0.001f);
    // After a pause, another clip starts at its own beginning.
    music.Pause();
    music.clip = Tone(2);
    music.Play();
    Run(0.5f + frame);
    EXPECT_NEAR(music.time(), 0.5f, 0.001f);
    // An object that goes to sleep takes its sound along; waking plays only what shall.
    music.playOnEnable = true;
    for (auto* source : {&music, &step}) {
        source->sceneObject().SetActive(false);
        EXPECT_FALSE(source->isPlaying());
        source->sceneObject().SetActive(true);
    }
    EXPECT_TRUE(music.isPlaying());
    EXPECT_FALSE(step.isPlaying());
}

TEST_F(AudioTest, IsHeardFromItsPlace) {
    ASSERT_TRUE(Audio::OpenForHearing(rate));
    // Two listeners are active at first. The source is 2 away from the player's and 102 from this
    // one, far beyond its maximum distance of 20, so hearing it at all shows that the player's is
    // used.
    auto& scene = SceneObject::Create("Ear").AddComponent<AudioListener>();
    auto& player = SceneObject::Create("Player");
    player.AddComponent<AudioListener>();
    player.transform().position({100, 0, 0});
    auto& source = Source(Tone(20), {102, 0, 0});
    source.spatialBlend = 1;
    source.maxDistance = 20;
    source.loop = true;
    source.Play();

    auto right = Run(0.5f);
    EXPECT_GT(Strength(right, 441, 1), 3 * Strength(right, 441, 0));
    // Half a turn about the upright axis, which brings the source from the right side to the left
    // without changing the distance.
    player.transform().eulerAngles({0, 180, 0});
    // Lets the change settle, so that the measurement that follows doesn't include the passage
    // from one state to the other.
    Run(0.1f);
    auto left = Run(0.5f);
    EXPECT_GT(Strength(left, 441, 0), 3 * Strength(left, 441, 1));
    // The distance grows from 2 to 4. The source is now on the other side of the player, so the
    // strengths of both ears are added before they are compared.
    player.transform().position({106, 0, 0});
    Run(0.1f);
    EXPECT_LT(Strength(Run(0.5f)), 0.6f * Strength(left));
    player.SetActive(false);  // the scene's own ear is too far away
    Run(0.2f);
    EXPECT_EQ(Audio::heard(), 0);
    EXPECT_LT(Strength(Run(0.5f)), 0.001f);
    scene.transform().position({102, 0, 0});
    Run(0.2f);
    EXPECT_GT(Strength(Run(0.5f)), 0.5f * Strength(left));
}

TEST_F(AudioTest, FiltersPansAndRoutes) {
    std::ofstream(folder / "Test.mixer") << R"({"parameters": {"SoundVolume": 0},
        "groups": {"Sound": {"parameter": "SoundVolume"}, "Vocal": {"decibels": -6}}})";
    ASSERT_TRUE(Audio::OpenForHearing(rate));
    auto mixer = Assets::Get<AudioMixer>("Test.mixer");
    auto low = Tone(20, 441), high = Tone(20, 8820);
    // Plays the clip with one change made to its source and gives the strength of the clip's own
    // tone. It runs a moment before measuring and again after the source is destroyed, so that
    // neither a beginning nor the rest of an earlier source gets into a level.
    auto levelWith = [&](const Pin<AudioClip>& clip, auto change, int ear = -1) {
        auto& source = Source(clip);
        change(source);
        source.Play();
        Run(0.1f);
        float level = Strength(Run(0.5f), clip == low ? 441 : 8820, ear);
        World::DestroyNow(source.sceneObject());
        Run(0.2f);
        return level;
    };
    auto plain = [](AudioSource&) {};
    float lowPlain = levelWith(low, plain), highPlain = levelWith(high, plain);
    // The limit lies between the two tones: 441 Hz has to pass nearly whole, while 8820 Hz has to
    // lose at least nine tenths.
    auto muffled = [](AudioSource& source) { source.lowPassCutoff = 1500; };
    EXPECT_GT(levelWith(low, muffled), 0.9f * lowPlain);
    EXPECT_LT(levelWith(high, muffled), 0.1f * highPlain);
    EXPECT_GT(levelWith(high, [&](AudioSource& source) { muffled(source), source.bypassEffects = true; }),
              0.9f * highPlain);
    auto toTheLeft = [](AudioSource& source) { source.pan = -1; };
    EXPECT_GT(levelWith(low, toTheLeft, 0), 3 * levelWith(low, toTheLeft, 1));

    // Relative to the same tone without a group, so the result is the factor of the group alone:
    // -6 decibels are about 0.5, and -20 are 0.1.
    auto routed = [&](const char* group) {
        return levelWith(low, [&](AudioSource& source) { source.mixerGroup = mixer->Group(group); }) /
               lowPlain;
    };
    EXPECT_NEAR(routed("Vocal"), 0.5f, 0.02f);
    EXPECT_NEAR(routed("Sound"), 1, 0.02f);
    mixer->parameter("SoundVolume", -20);
    EXPECT_NEAR(routed("Sound"), 0.1f, 0.02f);
    mixer->parameter("SoundVolume", -80);
    // By the formula -80 decibels would still be a factor of 0.0001, but the bottom of the scale
    // has to be full silence.
    EXPECT_EQ(routed("Sound"), 0);
    // A parameter that the mixer doesn't have is reported by name and isn't an error that stops
    // anything.
    mixer->parameter("Loudness", 0);
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_NE(faults[0].find("Loudness"), std::string::npos);
}

TEST_F(AudioTest, EchoesWhereTheListenerIs) {
    ASSERT_TRUE(Audio::OpenForHearing(rate));
    auto& ear = SceneObject::Create("Ear").AddComponent<AudioListener>();
    auto& cave = SceneObject::Create("Cave").AddComponent<AudioReverbZone>();
    cave.reverbPreset = ReverbPreset::Cave;
    // The tone is over after 0.2 s, so what is measured from 0.4 s on is the echo alone. The 8
    // seconds at the end let it die away before the next call measures.
    auto echo = [&](auto change) {
        auto& source = Source(Tone(0.2f));
        change(source);
        source.Play();
        Run(0.4f);
        float level = Strength(Run(0.5f));
        Run(8);
        return level;
    };
    auto plain = [](AudioSource&) {};
    EXPECT_GT(echo(plain), 0.002f);
    EXPECT_LT(echo([](AudioSource& source) { source.reverbMix = 0; }), 0.0001f);
    EXPECT_LT(echo([](AudioSource& source) { source.bypassReverbZones = true; }), 0.0001f);
    // Moves the ear out of the cave while the sources stay, so what counts is where the listener
    // is.
    ear.transform().position({50, 0, 0});
    EXPECT_LT(echo(plain), 0.0001f);
    // A zone on the listener's own object goes wherever the listener goes, and it is heard even
    // from sources that bypass the zones around them.
    ear.sceneObject().AddComponent<AudioReverbZone>().reverbPreset = ReverbPreset::Hall;
    auto carried = [](AudioSource& source) { source.bypassReverbZones = true; };
    EXPECT_GT(echo(carried), 0.001f);
    SceneObject::Create("Alley").AddComponent<AudioReverbZone>().reverbPreset = ReverbPreset::Alley;
    // Back inside the cave and the alley. The source bypasses those, so an echo here must come
    // from the hall that the listener carries.
    ear.transform().position({});
    EXPECT_GT(echo(carried), 0.001f) << "the room that one is in goes before the place around it";
}

TEST_F(AudioTest, GivesVoicesToTheLoudest) {
    ASSERT_TRUE(Audio::OpenForHearing(rate));
    std::vector<Ref<AudioSource>> crowd;
    for (int i = 0; i < 60; i++) {
        crowd.push_back(Source(Tone(1)));
        crowd.back()->volume = 0.02f;
        crowd.back()->Play();
    }
    // The two single sources are equally quiet, at half the volume of the crowd's, and differ in
    // priority. Each has a frequency of its own, so Strength can tell them apart in the mixture.
    auto& quiet = Source(Tone(20, 4410));
    quiet.volume = 0.01f;
    quiet.Play();
    auto& important = Source(Tone(20, 2205));
    important.volume = 0.01f;
    important.priority = 0;
    important.Play();
    auto crowded = Run(0.9f);
    EXPECT_LT(Audio::heard(), 50);
    // The 60 of the crowd and the two others all count as playing, although fewer than 50 of them
    // get a voice.
    EXPECT_EQ(Audio::playing(), 62);
    EXPECT_LT(Strength(crowded, 4410), 0.0002f);
    EXPECT_GT(Strength(crowded, 2205), 0.002f);
    // By now the crowd's clips of one second have ended and voices are free again.
    Run(0.4f);
    EXPECT_GT(Strength(Run(0.5f), 4410), 0.002f);  // its turn, at the place it has come to
    // The runs add up to 1.8 s, less the starting frame. The clock of a source therefore goes on
    // while it has no voice.
    EXPECT_NEAR(quiet.time(), 1.75f, 0.001f);
}

TEST_F(AudioTest, NeverClicks) {
    ASSERT_TRUE(Audio::OpenForHearing(rate));
    auto& source = Source(Tone(1));
    source.loop = true;
    // The largest step from one sample to the next in the left ear. A plain 441 Hz wave changes by
    // at most about 0.063 of its height per sample, so a sound cut off at its peak would show a
    // step some sixteen times as large.
    auto steepest = [](const std::vector<float>& heard) {
        float most = 0;
        for (size_t i = 2; i < heard.size(); i += 2) most = std::max(most, std::abs(heard[i] - heard[i - 2]));
        return most;
    };
    source.Play();
    auto heard = Run(1.5f);  // over the seam
    float smooth = steepest(heard);
    // Adds the new sound to what was heard before, so the steps at the joints between two runs are
    // checked as well.
    auto follow = [&](auto change) {
        change();
        auto more = Run(0.3f);
        heard.insert(heard.end(), more.begin(), more.end());
    };
    follow([&] { source.Pause(); });
    follow([&] { source.Play(); });
    follow([&] { source.time(0.333f); });
    follow([&] { Audio::paused(true); });
    follow([&] { Audio::paused(false); });
    follow([&] { source.volume = 0.2f; });
    follow([&] { source.Stop(); });
    EXPECT_LT(steepest(heard), 1.3f * smooth);
}

TEST_F(AudioTest, ReadsShortClipsWhenTheyAreHeard) {
    // Low, then high: so a clip tells whether it runs backwards.
    Write(folder / "Short.ogg",
          Wave(2, [](float t) { return 0.4f * std::sin(2 * pi * (t < 1 ? 400.0f : 700.0f) * t); }));
    auto clip = Assets::Get<AudioClip>("Short.ogg");
    ASSERT_TRUE(clip);
    EXPECT_FALSE(clip->isStreamed());
    EXPECT_NEAR(clip->length(), 2, 0.01f);
    // The second round opens the audio anew with the same clip, which has to be heard again after
    // that.
    for (int opening = 0; opening < 2; opening++) {  // the speakers may be others by the next time
        ASSERT_TRUE(Audio::OpenForHearing(rate));
        auto& source = Source(clip);
        source.Play();
        EXPECT_GT(Strength(Run(0.9f), 400), 0.2f);
        source.Stop();
        // Backwards from 1.9 s, a run of 0.8 s gets to about 1.15 and so stays in the high second
        // half. Played forwards, it would meet the end at once.
        source.time(1.9f);
        source.pitch = -1;
        source.Play();
        EXPECT_GT(Strength(Run(0.8f), 700), 0.2f);
        source.Stop();
    }
    // With the file gone, the clip has to play from what was already read.
    std::filesystem::remove(folder / "Short.ogg");
    auto& late = Source(clip);  // the card has it
    late.Play();
    EXPECT_GT(Strength(Run(0.9f), 400), 0.2f);
}

TEST_F(AudioTest, ReadsLongClipsBitByBit) {
    // The tone tells which second of the clip is heard.
    constexpr int seconds = 15;
    // From 300 Hz in the first second up to 1700 Hz in the last. The steps are whole numbers of
    // waves per second, so the tone changes without a jump.
    auto at = [](int second) { return 300.0f + 100 * float(second); };
    auto wave = Wave(seconds, [&](float t) { return 0.4f * std::sin(2 * pi * at(int(t)) * t); });
    Write(folder / "Long.ogg", wave);

    ASSERT_TRUE(Audio::OpenForHearing(rate));
    auto clip = Assets::Get<AudioClip>("Long.ogg");
    ASSERT_TRUE(clip);
    EXPECT_TRUE(clip->isStreamed());
    EXPECT_NEAR(clip->length(), seconds, 0.01f);
    auto& source = Source(clip);
    source.loop = true;
    // Takes one second of time, so calls in a row must name the seconds in the order in which they
    // are played. The tone of three seconds later must be missing, which shows that no wrong part
    // of the file is heard.
    auto expectAt = [&](int second) {
        auto heard = Run(1);
        EXPECT_GT(Strength(heard, at(second)), 0.2f) << "second " << second;
        EXPECT_LT(Strength(heard, at(second + 3)), 0.02f) << "second " << second;
    };
    source.Play();
    for (int second = 0; second < 3; second++) expectAt(second);
    source.time(13);
    // Goes over the seam of the loop: after 14 comes 0.
    for (int second : {13, 14, 0, 1}) expectAt(second);
    // Four seconds from 13 lead to 17, which is 2 in a clip of 15 seconds. The tolerance leaves
    // room for the frame in which the jump starts.
    EXPECT_NEAR(source.time(), 2, 1.5f * frame);
    source.time(2);
    source.pitch = -1;
    // Covers the way from 2 back to 1; the next second then runs from 1 to 0 and is heard as the
    // tone of second 0.
    Run(1);
    auto heard = Run(1);
    EXPECT_GT(Strength(heard, at(0)), 0.2f);
    // From the end back to 14, so the following run lies in second 13.
    Run(1);  // round the start
    EXPECT_GT(Strength(Run(1), at(13)), 0.2f);
}

TEST_F(AudioTest, IsWrittenInTemplates) {
    std::ofstream(folder / "Test.mixer") << R"({"groups": {"Environment": {}}})";
    std::ofstream(folder / "Broken.ogg") << "no sound at all";
    std::ofstream(folder / "Brook.prefab") << R"({"name": "Brook", "AudioSource": {
        "clip": "Brook.ogg", "loop": true, "spatialBlend": 1, "rollOff": "Linear", "mixerGroup": "Test.mixer/Environment"}})";
    std::ofstream(folder / "Faulty.prefab")
        << R"({"AudioSource": {"clip": "Broken.ogg", "mixerGroup": "Test.mixer/Choir"}})";
    // Puts a clip under the name that the template asks for, so no sound file has to be written.
    Assets::Add("Brook.ogg", Tone(1));
    auto source = Assets::Get<Template>("Brook.prefab")->Instantiate().GetComponent<AudioSource>();
    EXPECT_TRUE(faults.empty()) << faults[0];
    EXPECT_EQ(source->mixerGroup->name, "Environment");

    auto& other = Source(Tone(1));
    auto clip = other.clip;
    other.lowPassCutoff = 500;
    // Takes over how the source sounds, such as loop, roll-off and mixer group, but leaves its
    // clip and its low-pass limit as they were.
    other.settings() = source->settings();
    EXPECT_TRUE(other.loop);
    EXPECT_EQ(other.rollOff, AudioRollOff::Linear);
    EXPECT_EQ(other.mixerGroup, source->mixerGroup);
    EXPECT_EQ(other.clip, clip);
    EXPECT_EQ(other.lowPassCutoff, 500);

    auto faulty = Assets::Get<Template>("Faulty.prefab")->Instantiate().GetComponent<AudioSource>();
    // One for the file that holds no sound and one for the group that the mixer lacks. The
    // component is made all the same, and playing it without a usable clip does nothing.
    EXPECT_GE(faults.size(), 2u);
    faulty->Play();
    EXPECT_FALSE(faulty->isPlaying());
}
