// Makes the game's sounds and music from content/sounds/*.json.
//   sounds OUTPUT_FOLDER FILE.json…   writes NAME.ogg for each sound; the bodies of one file serve the next
//   ones
//   sounds --layers NAME FILE.json…   tells how loud each layer of a sound is
#include <sndfile.h>

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <future>
#include <thread>

#include "Mix.h"
#include "Score.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"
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

// All of them, by as many hands as the machine has.
static void MakeAll(const std::vector<std::pair<std::string, const Recipe*>>& sounds,
                    const std::map<std::string, Body>& bodies, const std::filesystem::path& folder) {
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i; (i = next++) < sounds.size();) {
            auto& [name, recipe] = sounds[i];
            Random::Seed(SeedOf(name));
            Write(folder / (name + ".ogg"), *recipe, Mix(*recipe, bodies));
        }
    };
    std::vector<std::future<void>> hands;
    for (unsigned i = 0; i < std::max(std::thread::hardware_concurrency(), 1u); i++)
        hands.push_back(std::async(std::launch::async, work));
    for (auto& hand : hands) hand.get();
}

// Those of the sound that it is like come first.
static void AddLayers(Recipe& recipe, const RecipeBook& book) {
    auto first = book.sounds.find(std::exchange(recipe.like, ""));
    if (first == book.sounds.end()) throw std::runtime_error("a sound is like one that isn't there");
    recipe.layers.insert(recipe.layers.begin(), first->second.layers.begin(), first->second.layers.end());
}

static void TellLayers(const Recipe& recipe, const std::map<std::string, Body>& bodies) {
    auto all = LoudnessOfLayers(recipe, bodies);
    for (size_t i = 0; i < all.size(); i++)
        std::printf("%6.1f  %s  %s\n", double(all[i]), EnumName(recipe.layers[i].make).c_str(),
                    recipe.layers[i].tune.substr(0, 50).c_str());
}

int main(int count, char** words) {
    if (count < 3) {
        std::fprintf(stderr, "sounds OUTPUT_FOLDER FILE.json...\n");
        return 2;
    }
    bool good = true, tells = std::string(words[1]) == "--layers";
    std::map<std::string, Body> bodies;
    for (int i = tells ? 3 : 2; i < count; i++) {
        good &= Guarded(words[i], [&] {
            auto text = std::make_shared<const std::string>(Assets::ReadText(words[i]));
            RecipeBook book;
            Reader reader(words[i], text);
            ReadValue(reader, ParseAuthored(*text), book);
            if (reader.Faults()) throw std::runtime_error("no sounds are made from a file with faults");
            bodies.merge(book.bodies);
            for (auto& [voice, throat] : book.voices)
                for (auto& [cry, recipe] : book.cries)
                    book.sounds.try_emplace(voice + "_" + cry, throat.Cry(recipe));
            std::vector<std::pair<std::string, const Recipe*>> all;
            for (auto& [name, recipe] : book.sounds) {
                if (!recipe.like.empty()) AddLayers(recipe, book);
                for (auto& layer : recipe.layers) layer.tune = WriteOut(layer.tune, book.phrases);
                for (int variant = 1; variant <= std::max(recipe.variants, 1); variant++)
                    all.emplace_back(recipe.variants ? name + std::to_string(variant) : name, &recipe);
            }
            if (tells && book.sounds.contains(words[2])) TellLayers(book.sounds[words[2]], bodies);
            if (tells) return;
            std::filesystem::create_directories(words[1]);
            MakeAll(all, bodies, words[1]);
        });
    }
    return good ? 0 : 1;
}
