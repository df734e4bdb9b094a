#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <filesystem>
#include <set>

#include "engine/asset/Assets.h"

using namespace Engine;

namespace {

// The loudest channel at each moment.
std::vector<float> Read(const std::filesystem::path& path) {
    SF_INFO info{};
    SNDFILE* file = sf_open(path.c_str(), SFM_READ, &info);
    if (!file) return {};
    std::vector<float> all(size_t(info.frames * info.channels)), samples(size_t(info.frames));
    sf_readf_float(file, all.data(), info.frames);
    sf_close(file);
    for (size_t i = 0; i < all.size(); i++) {
        float& sample = samples[i / size_t(info.channels)];
        if (std::abs(all[i]) > std::abs(sample)) sample = all[i];
    }
    return samples;
}

Json Parse(const std::filesystem::path& file) {
    return Json::parse(Assets::ReadText(file), nullptr, true, true);
}

}  // namespace

// What players would hear as a fault: a missing file, silence, distortion, a click at an end or at a loop's
// seam.
TEST(SoundFiles, AreCleanToTheEnds) {
    const std::filesystem::path content = LAMPLIT_ROOT "/content", made = LAMPLIT_BUILD "/bundles";
    std::set<std::string> loops;
    for (auto& book : std::filesystem::directory_iterator(content / "sounds")) {
        Json sounds = Parse(book).value("sounds", Json::object());
        for (auto& [name, recipe] : sounds.items())
            if (recipe.value("loop", false)) loops.insert("Sounds/" + name + ".ogg");
    }
    EXPECT_GT(loops.size(), 5u);

    std::set<std::string> names;
    Json data = Parse(content / "bundles/AudioData/AudioData.asset");
    for (auto& unit : data["units"]) {
        EXPECT_TRUE(names.insert(unit["name"]).second) << unit["name"] << " is there twice";
        for (auto& variant : unit["paths"]) {
            std::string path = variant["path"];
            SCOPED_TRACE(path);
            auto samples = Read(made / path);
            ASSERT_FALSE(samples.empty());
            float peak = 0, steepest = 0;
            for (size_t i = 1; i < samples.size(); i++) {
                peak = std::max(peak, std::abs(samples[i]));
                steepest = std::max(steepest, std::abs(std::abs(samples[i]) - std::abs(samples[i - 1])));
            }
            EXPECT_LT(peak, 0.85f);
            EXPECT_GT(peak, 0.03f);
            if (loops.count(path)) {
                EXPECT_LE(std::abs(std::abs(samples.front()) - std::abs(samples.back())), steepest);
            } else {
                EXPECT_LT(std::abs(samples.front()), 0.05f);
                EXPECT_LT(std::abs(samples.back()), 0.002f);
            }
        }
    }
}
