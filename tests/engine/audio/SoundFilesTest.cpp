/*
 * Checks the game's sound files by decoding them and measuring the samples. The first test follows
 * the timelines of fights and makes sure that a recording gets to its loudest moment before it is
 * cut off; the second goes through the list of sounds and tests volume, peaks and both ends of
 * their recordings. Descriptions are read from the checkout and recordings from the build, so the
 * sounds have to be built before these tests run.
 */
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <filesystem>
#include <map>
#include <set>

#include "Checkout.h"
#include "Ear.h"
#include "engine/asset/Assets.h"

using namespace Engine;

namespace {

struct Recording {
    std::vector<float> left, right;
    int rate = 0;
    // The stronger ear's sample with its sign: 0.3 on the left and -0.5 on the right give -0.5.
    // Both lists must be longer than the index.
    float At(size_t i) const { return std::abs(left[i]) > std::abs(right[i]) ? left[i] : right[i]; }
};

Recording Read(const std::filesystem::path& path) {
    Recording sound;
    SF_INFO info{};
    SNDFILE* file = sf_open(path.c_str(), SFM_READ, &info);
    // A file that can't be opened gives an empty recording with a rate of 0, so the callers have
    // to notice it.
    if (!file) return sound;
    sound.rate = info.samplerate;
    sound.left.reserve(size_t(info.frames));
    sound.right.reserve(size_t(info.frames));
    const float share = info.channels == 1 ? 0.7071f : 1;  // what each ear gets of a sound in the middle
    const size_t channels = size_t(info.channels);
    std::vector<float> some(4096 * channels);
    while (size_t frames = size_t(sf_readf_float(file, some.data(), 4096)))
        for (size_t i = 0; i < frames * channels; i += channels) {
            sound.left.push_back(share * some[i]);
            // The last channel of the frame. With one channel that is the same sample as for the
            // left ear, with two it is the second.
            sound.right.push_back(share * some[i + channels - 1]);
        }
    sf_close(file);
    return sound;
}

Json Parse(const std::filesystem::path& file) {
    // The two flags make a malformed file throw and let comments pass.
    return Json::parse(Assets::ReadText(file), nullptr, true, true);
}

// A sound lists its recordings, or they bear its name.
std::vector<std::string> RecordingsOf(const Json& sound, const std::filesystem::path& made) {
    std::vector<std::string> paths;
    for (auto& variant : sound.value("paths", Json::array())) paths.push_back(variant["path"]);
    if (!paths.empty()) return paths;
    std::string name = "Sounds/" + std::string(sound["name"]);
    // Counts from 1 and stops at the first gap, so with numbers 1, 2 and 4 the last one isn't
    // found. The name without a number is tried only when there is no number 1.
    for (int i = 1; std::filesystem::exists(made / (name + std::to_string(i) + ".ogg")); i++)
        paths.push_back(name + std::to_string(i) + ".ogg");
    if (paths.empty() && std::filesystem::exists(made / (name + ".ogg"))) paths.push_back(name + ".ogg");
    return paths;
}

// Seconds until the loudest hundredth of a second.
double LoudestMoment(const Recording& sound) {
    // At 44100 samples per second this is 441. A shorter rest at the end is left out, and of two
    // equally loud pieces the first one counts.
    const auto hop = size_t(sound.rate / 100);
    double most = 0;
    size_t loudest = 0;
    for (size_t from = 0; from + hop < sound.left.size(); from += hop) {
        double power = 0;
        for (size_t i = from; i < from + hop; i++) power += double(sound.At(i) * sound.At(i));
        if (power > most) most = power, loudest = from;
    }
    // For a recording that couldn't be read this is 0 / 0, which is not a number; the comparison
    // in the test then fails, so a missing file doesn't pass unnoticed.
    return double(loudest) / sound.rate;
}

}  // namespace

// A fight's scene takes its sounds with it when it ends, and a fall is heard by its thud, which comes last.
TEST(SoundFiles, ReachTheirLoudestMomentInScenesOfFights) {
    int heard = 0;
    for (auto& file : std::filesystem::directory_iterator(InCheckout("content/bundles/Timeline/Fight"))) {
        if (file.path().extension() != ".timeline") continue;
        Json timeline = Parse(file);
        // Has to be found over all tracks before the parts are checked. A timeline without the
        // marker keeps 0, and its parts then fail.
        double end = 0;
        for (auto& track : timeline["tracks"])
            for (auto& marker : track.value("markers", Json::array()))
                if (marker[1] == "OnComplete") end = marker[0];
        for (auto& track : timeline["tracks"]) {
            Json parts = track.value("audio", Json::array());
            for (size_t i = 0; i < parts.size(); i++) {
                if (parts[i].contains("length")) continue;  // it is meant to end before
                std::string clip = parts[i]["clip"];
                double until = end - 0.05;
                // The next part on the same track ends this one, which takes the parts to be
                // listed in the order they start.
                if (i + 1 < parts.size()) until = std::min<double>(until, parts[i + 1]["start"]);
                // When the recording's own beginning would be heard. A part that starts at 2 and
                // skips the first 0.5 s begins at 1.5, so a peak 0.8 s into the file is heard at
                // 2.3.
                double start = parts[i].value("start", 0.0) - parts[i].value("from", 0.0);
                EXPECT_LT(start + LoudestMoment(Read(InBuild("bundles/" + clip))), until)
                    << clip << " is cut off in " << file.path().filename();
                heard++;
            }
        }
    }
    // Guards against passing because no timeline or no sound was found.
    EXPECT_GT(heard, 40);
}

// What players would hear as a fault: a missing file, silence, distortion, a click at an end or at a loop's
// seam, and what isn't as loud as its recipe wants, because its tones are too low for small speakers.
TEST(SoundFiles, AreCleanToTheEnds) {
    const std::filesystem::path content = InCheckout("content"), made = InBuild("bundles");
    // Loops are kept by path and the wanted loudness by name, as the checks below look them up.
    std::set<std::string> loops;
    std::map<std::string, float> wanted;
    for (auto& book : std::filesystem::directory_iterator(content / "sounds")) {
        Json sounds = Parse(book).value("sounds", Json::object());
        for (auto& [name, recipe] : sounds.items()) {
            if (recipe.value("loop", false)) loops.insert("Sounds/" + name + ".ogg");
            wanted[name] = recipe.value("loudness", -16.0f);
        }
    }
    EXPECT_GT(loops.size(), 5u);

    std::set<std::string> names;
    // Begin at opposite extremes, since one gathers the loudest of the "Step_" recordings and the
    // other the quietest of the "_walk" ones.
    float ownSteps = -100, theirSteps = 0;
    Json data = Parse(content / "bundles/AudioData/AudioData.asset");
    for (auto& unit : data["units"]) {
        std::string name = unit["name"];
        EXPECT_TRUE(names.insert(name).second) << name << " is there twice";
        auto paths = RecordingsOf(unit, made);
        EXPECT_FALSE(paths.empty()) << name;
        for (auto& path : paths) {
            SCOPED_TRACE(path);
            auto sound = Read(made / path);
            // Must stop here when nothing was read, because the checks of the ends use the first
            // and the last sample.
            ASSERT_FALSE(sound.left.empty());
            float peak = 0, steepest = 0;
            for (size_t i = 1; i < sound.left.size(); i++) {
                peak = std::max(peak, std::abs(sound.At(i)));
                // Compares sizes without signs, because At may change ears between two samples:
                // 0.30 from the left and then -0.31 from the right would look like a step of 0.61
                // where each ear hardly moves.
                steepest = std::max(steepest, std::abs(std::abs(sound.At(i)) - std::abs(sound.At(i - 1))));
            }
            EXPECT_LT(peak, 0.97f);
            float loudness = Loudness(sound.left, sound.right, sound.rate);
            EXPECT_GT(loudness, -45);
            if (wanted.count(name)) {
                EXPECT_NEAR(loudness, wanted[name], 3);
            }
            if (name.starts_with("Step_")) ownSteps = std::max(ownSteps, loudness);
            if (name.ends_with("_walk")) theirSteps = std::min(theirSteps, loudness);
            if (loops.count(path)) {
                // The step from the last sample back to the first may be no larger than the
                // largest one inside the recording, so the seam doesn't stand out.
                EXPECT_LE(std::abs(std::abs(sound.At(0)) - std::abs(sound.At(sound.left.size() - 1))),
                          steepest);
            } else {
                // What isn't looped has to begin and end near silence. The end is held to a far
                // smaller value than the beginning, which may start with some force.
                EXPECT_LT(std::abs(sound.At(0)), 0.05f);
                EXPECT_LT(std::abs(sound.At(sound.left.size() - 1)), 0.002f);
            }
        }
    }
    EXPECT_GT(theirSteps, ownSteps + 6) << "the player's own steps hide who comes";
}
