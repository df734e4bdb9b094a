// Makes the game's sounds and music from content/sounds/*.json.
//   sounds OUTPUT_FOLDER FILE.json…   writes NAME.ogg for each sound; the bodies of one file serve the next
//   ones
#include <sndfile.h>

#include <cstdio>
#include <filesystem>
#include <future>

#include "Mix.h"
#include "engine/asset/Assets.h"
#include "engine/math/Random.h"
#include "engine/object/Log.h"

using namespace Engine;

static void Write(const std::filesystem::path& path, const Recipe& recipe, const Samples& samples) {
    SF_INFO info{};
    info.channels = recipe.stereo ? 2 : 1;
    info.samplerate = samplesPerSecond;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!file) throw std::runtime_error(path.string() + ": " + sf_strerror(nullptr));
    double quality = 0.4;
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // In parts: the encoder takes what it is given onto the stack.
    constexpr sf_count_t part = 4096;
    sf_count_t frames = sf_count_t(samples.size()) / info.channels, done = 0;
    while (done < frames) {
        sf_count_t now = std::min(part, frames - done);
        if (sf_writef_float(file, samples.data() + done * info.channels, now) != now) break;
        done += now;
    }
    if (sf_close(file) || done < frames) throw std::runtime_error(path.string() + ": cannot write");
}

// Each sound has chances of its own, so that a change to one leaves the others as they are.
static uint64_t SeedOf(const std::string& name) {
    uint64_t seed = 14695981039346656037u;
    for (char c : name) seed = (seed ^ uint8_t(c)) * 1099511628211u;
    return seed;
}

int main(int count, char** words) {
    if (count < 3) {
        std::fprintf(stderr, "sounds OUTPUT_FOLDER FILE.json...\n");
        return 2;
    }
    bool good = true;
    std::map<std::string, Body> bodies;
    for (int i = 2; i < count; i++) {
        good &= Guarded(words[i], [&] {
            auto text = std::make_shared<const std::string>(Assets::ReadText(words[i]));
            RecipeBook book;
            Reader reader(words[i], text);
            ReadValue(reader, Json::parse(*text, nullptr, true, true), book);
            if (reader.Faults()) throw std::runtime_error("no sounds are made from a file with faults");
            bodies.merge(book.bodies);
            for (auto& [voice, throat] : book.voices)
                for (auto& [cry, recipe] : book.cries)
                    book.sounds.try_emplace(voice + "_" + cry, throat.Cry(recipe));
            std::filesystem::create_directories(words[1]);
            std::vector<std::future<void>> written;  // encoding takes most of the time
            for (auto& [name, recipe] : book.sounds)
                for (int variant = 1; variant <= std::max(recipe.variants, 1); variant++) {
                    std::string full = recipe.variants ? name + std::to_string(variant) : name;
                    Random::Seed(SeedOf(full));
                    auto path = std::filesystem::path(words[1]) / (full + ".ogg");
                    written.push_back(
                        std::async(std::launch::async, Write, path, recipe, Mix(recipe, bodies)));
                }
            for (auto& one : written) one.get();
        });
    }
    return good ? 0 : 1;
}
