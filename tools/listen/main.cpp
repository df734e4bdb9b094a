// Judges what `lamplit --hear NIGHT.wav` has recorded.
//   listen BUNDLES NIGHT.wav BOOK.json…   the books are those of content/sounds
#include <sndfile.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Ear.h"
#include "Filter.h"
#include "Recipe.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"
#include "engine/object/Log.h"

using namespace Engine;

namespace {

constexpr int bands = 13;            // half octaves from 100 hertz up
constexpr double hop = 0.05;         // seconds
constexpr size_t moment = 5;         // hops
constexpr double clear = 6;          // decibels by which something is heard beside everything else
constexpr float leastHeard = 0.02f;  // whoever is softer than this is too far away to matter
using Spectrum = std::array<double, bands>;

// Read fills both ears together, so they have the same length.
struct Recording {
    std::vector<float> left, right;
    int rate = samplesPerSecond;
    double seconds() const { return double(left.size()) / rate; }
};

// A stretch of a sound with one loudness.
struct Stretch {
    // Start and end are seconds of the night; place is the second of the clip that is heard at
    // start. Gain and treble scale amplitude, so Add squares them.
    double start, end, place;
    float gain, treble;
};
// One playing of a clip, cut anew whenever the list names it again. ReadEvents gives it a stretch
// as soon as it is made; start() and end() need that, as they look at the first and last without
// asking.
struct Event {
    std::string name;
    std::vector<Stretch> stretches;
    double start() const { return stretches.front().start; }
    double end() const { return stretches.back().end; }
    bool isLoop() const { return name.starts_with("BGM_"); }
    float loudest() const {
        float most = 0;
        for (auto& stretch : stretches) most = std::max(most, stretch.gain);
        return most;
    }
};

Recording Read(const std::filesystem::path& path) {
    SF_INFO info{};
    SNDFILE* file = sf_open(path.c_str(), SFM_READ, &info);
    if (!file) throw std::runtime_error(path.string() + ": " + sf_strerror(nullptr));
    Recording sound;
    sound.rate = info.samplerate;
    std::vector<float> part(size_t(4096 * info.channels));
    // 0.7071 squared is a half, so both ears together carry the power of the one channel.
    float share = info.channels == 1 ? 0.7071f : 1;  // what each ear gets of a sound in the middle
    while (auto got = sf_readf_float(file, part.data(), 4096))
        for (sf_count_t i = 0; i < got; i++) {
            sound.left.push_back(share * part[size_t(i * info.channels)]);
            // The last channel of the frame: index 1 of two, or the same sample again if there is
            // one.
            sound.right.push_back(share * part[size_t((i + 1) * info.channels - 1)]);
        }
    sf_close(file);
    return sound;
}

float Centre(int band) {
    return 100 * std::exp2(float(band) / 2);
}

// The power in each band, hop by hop, of both ears together.
std::vector<Spectrum> SpectrumOf(const Recording& sound) {
    // One more than the whole hops, for what is left at the end. It also gives an empty sound one
    // silent row, and Add divides by the number of rows.
    std::vector<Spectrum> powers(size_t(sound.seconds() / hop) + 1);
    bool mono = sound.left == sound.right;
    for (int band = 0; band < bands; band++)
        for (auto* side : {&sound.left, &sound.right}) {
            if (mono && side == &sound.right) break;
            Filter first, second;
            // A resonance of 2.9 makes a band about half an octave wide, as far as the next
            // centre. Two in a row fall off more steeply, so that neighbours leak less into each
            // other.
            first.Set(Centre(band), 2.9f);
            second.Set(Centre(band), 2.9f);
            for (size_t i = 0; i < side->size(); i++) {
                float x = second.Band(first.Band((*side)[i]));
                powers[size_t(double(i) / sound.rate / hop)][size_t(band)] += double(x * x) * (mono ? 2 : 1);
            }
        }
    return powers;
}

// A line holds the time, the number of a voice and a clip, then place, gain, right, ahead and
// treble; or "end" instead of the clip. Lines of voice 7 at 1.0 and 2.0 and its end at 3.0 make
// one event with the stretches 1 to 2 and 2 to 3.
std::vector<Event> ReadEvents(const std::filesystem::path& path) {
    std::ifstream file(path);
    std::vector<Event> events;
    // From the number of a voice to its index in events; an index holds good while the vector
    // grows.
    std::map<int, size_t> open;
    double now = 0;
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line);
        int number;
        std::string clip;
        words >> now >> number >> clip;
        // Whatever the line says, it ends what this voice did until now; a new stretch has no
        // length until the next such line.
        if (auto found = open.find(number); found != open.end())
            events[found->second].stretches.back().end = now;
        if (clip == "end") {
            open.erase(number);
            continue;
        }
        Stretch stretch{now, now, 0, 0, 1};
        float right, ahead;
        words >> stretch.place >> stretch.gain >> right >> ahead >> stretch.treble;
        auto [found, isNew] = open.try_emplace(number, events.size());
        std::string name = std::filesystem::path(clip).stem();
        // A loop that has come round goes on.
        auto before = std::find_if(events.rbegin(), events.rend(), [&](auto& event) {
            return event.name == name && stretch.place < hop && std::abs(event.end() - now) < 1e-3 &&
                   event.isLoop();
        });
        // The event found takes the place of the index entered above, so a loop that ends at 60.0
        // as voice 3 and begins at 60.0 as voice 9 stays one event. The search runs backwards:
        // with three events, the newest is 3 steps from rend, hence index 2.
        if (isNew && before != events.rend())
            found->second = size_t(events.rend() - before) - 1;
        else if (isNew)
            events.push_back({name, {}});
        events[found->second].stretches.push_back(stretch);
    }
    // Voices without an end last until the time of the last line.
    for (auto& [number, event] : open) events[event].stretches.back().end = now;
    return events;
}

std::string Family(std::string name) {
    while (!name.empty() && std::isdigit(name.back())) name.pop_back();
    return name;
}

// Rebuilds the night from the clips and the list of events beside the recording; of the wav itself
// it takes the name alone. The constructor sums the power of all events in "all", hop by hop, so
// the rest beside one event is "all" less its own part. Clips are read when first asked for and
// then kept.
class Night {
public:
    Night(const std::filesystem::path& bundles, const std::filesystem::path& wav,
          const std::map<std::string, Role>& roles)
        : bundles(bundles),
          roles(roles),
          events(ReadEvents(std::filesystem::path(wav).replace_extension(".sounds"))) {
        for (auto& event : events)
            for (size_t i = 0; i < event.stretches.size(); i++) Add(event, i, all);
    }

    void TellMusic() const {
        std::puts("music");
        for (auto& event : events)
            if (event.name.starts_with("BGM_") && event.end() - event.start() > 0.5)
                std::printf("  %7.1f %7.1f  from its second %5.1f  %s\n", event.start(), event.end(),
                            event.stretches.front().place, event.name.c_str());
    }

    // Each blow of the player beside the loudest step within a third of a second.
    void TellBlows() {
        std::vector<double> over;
        for (auto& blow : events) {
            if (RoleOf(blow) != Role::Blow) continue;
            // Stands for no step nearby; such a blow is left out.
            double step = -100;
            for (auto& other : events)
                if (RoleOf(other) == Role::Step && std::abs(other.start() - blow.start()) < 0.33)
                    step = std::max(step, LoudnessOf(other));
            if (step > -100) over.push_back(LoudnessOf(blow) - step);
        }
        Tell("blows over the steps beside them", over);
    }

    // Each warning in the band and the quarter of a second where it is heard best, beside all that sounds
    // then.
    void TellWarnings() {
        std::map<std::string, std::vector<double>> over;
        std::map<std::string, double> louder;  // what those are lost in
        std::vector<double> every;
        for (auto& event : events) {
            // Who is struck out of it falls silent: nothing comes.
            bool isBroken = event.end() - event.start() < 0.5;
            if (RoleOf(event) != Role::Warning || event.loudest() < leastHeard || isBroken) continue;
            // As long as "all", which already holds this event, so both can be read with the same
            // index.
            std::vector<Spectrum> own(all.size());
            for (size_t i = 0; i < event.stretches.size(); i++) Add(event, i, own);
            double best = -100;
            size_t where = 0;
            for (size_t band = 0; band < bands; band++) {
                // Tries each start from the first hop of the event on. If no whole moment fits
                // before the night ends, best stays at -100 and the warning counts as unheard.
                for (auto at = size_t(event.start() / hop); at + moment < own.size(); at++) {
                    // The small numbers keep the logarithm finite. Where the event is silent and
                    // so is the rest, the ratio is 1e-12 to 1e-9, or -30 decibels. Four times the
                    // power of the rest gives 6.02, just enough to be clear.
                    double mine = 1e-12, rest = 1e-9;
                    for (auto i = at; i < at + moment; i++)
                        mine += own[i][band], rest += std::max(all[i][band] - own[i][band], 0.0);
                    double by = 10 * std::log10(mine / rest);
                    if (by > best) best = by, where = band;
                }
            }
            if (best < clear) AddLouder(event, where, louder);
            over[Family(event.name)].push_back(best);
            every.push_back(best);
        }
        Tell("warnings over everything else in their band", every);
        for (auto& [name, values] : over) Tell("  " + name, values);
        std::vector<std::pair<double, std::string>> order;
        for (auto& [name, times] : louder) order.emplace_back(times, name);
        // Sorted from behind, so the greatest sums come first.
        std::sort(order.rbegin(), order.rend());
        order.resize(std::min<size_t>(order.size(), 8));
        std::printf("  lost in");
        for (auto& [times, name] : order) std::printf("  %s %.0f", name.c_str(), times);
        std::puts("");
    }

private:
    struct Clip {
        std::vector<Spectrum> spectrum;
        float loudness;
    };
    // Reads and measures a clip once. A map leaves its entries where they are when others are
    // added, so the reference stays good.
    const Clip& Get(const std::string& name) {
        auto [found, isNew] = clips.try_emplace(name);
        if (isNew) {
            auto sound = Read(bundles / "Sounds" / (name + ".ogg"));
            found->second = {SpectrumOf(sound), Loudness(sound.left, sound.right, sound.rate)};
        }
        return found->second;
    }
    Role RoleOf(const Event& event) const {
        auto role = roles.find(Family(event.name));
        return role == roles.end() ? Role::None : role->second;
    }
    double LoudnessOf(const Event& event) {
        // The clip at full gain, moved by the gain in decibels: a gain of 0.5 takes off 6. The
        // floor of 1e-5 stands for -100 and keeps a gain of 0 finite.
        return Get(event.name).loudness + 20 * std::log10(std::max(event.loudest(), 1e-5f));
    }
    void Add(const Event& event, size_t index, std::vector<Spectrum>& to) {
        auto& spectrum = Get(event.name).spectrum;
        auto& [start, end, place, gain, treble] = event.stretches[index];
        // Goes in whole hops, so a stretch of 0.12 seconds fills three. The remainder below starts
        // the clip again when it is shorter than the stretch, as with loops.
        for (double time = start; time < end; time += hop) {
            auto at = size_t(time / hop), from = size_t((place + time - start) / hop);
            if (at >= to.size()) to.resize(at + 1);
            // The spectrum holds power, hence the squares. Treble touches the bands from 9 on:
            // band 8 lies at 1600 hertz, band 9 at 2263.
            for (size_t band = 0; band < bands; band++)
                to[at][band] += spectrum[from % spectrum.size()][band] * gain * gain *
                                (Centre(int(band)) > 2000 ? treble * treble : 1);
        }
    }
    // Each that sounds meanwhile, by its share of the band.
    void AddLouder(const Event& event, size_t band, std::map<std::string, double>& louder) {
        // The shares of one warning add up to 1 at most. If rain holds three quarters of the power
        // in the band and music one quarter, they gain 0.75 and 0.25, so the printed numbers are
        // warnings lost, split among their causes.
        std::map<std::string, double> shares;
        double sum = 1e-9;
        for (auto& other : events) {
            if (&other == &event || other.end() < event.start() || other.start() > event.end()) continue;
            std::vector<Spectrum> its(all.size());
            for (size_t i = 0; i < other.stretches.size(); i++)
                if (other.stretches[i].end > event.start() && other.stretches[i].start < event.end())
                    Add(other, i, its);
            for (auto at = size_t(event.start() / hop); at < its.size() && double(at) * hop <= event.end();
                 at++)
                shares[Family(other.name)] += its[at][band], sum += its[at][band];
        }
        for (auto& [name, power] : shares) louder[name] += power / sum;
    }
    // Takes a copy, as it sorts. Of an even count the median is the upper of the middle two.
    static void Tell(const std::string& what, std::vector<double> over) {
        if (over.empty()) return;
        std::sort(over.begin(), over.end());
        auto heard = std::count_if(over.begin(), over.end(), [](double by) { return by >= clear; });
        std::printf("%-46s %4zu times, %3.0f of 100 by %.0f dB and more, median %.0f\n", what.c_str(),
                    over.size(), 100.0 * double(heard) / double(over.size()), clear, over[over.size() / 2]);
    }

    std::filesystem::path bundles;
    std::map<std::string, Role> roles;
    std::vector<Event> events;
    std::map<std::string, Clip> clips;
    std::vector<Spectrum> all;
};

// Of everything but the silences, as broadcasters do.
float Programme(const std::vector<double>& tenths) {
    // Blocks of 0.4 seconds, a new one each tenth. Fewer than four tenths make none; the mean is
    // then 0, which Lufs turns into its floor.
    std::vector<double> blocks;
    for (size_t i = 0; i + 3 < tenths.size(); i++)
        blocks.push_back((tenths[i] + tenths[i + 1] + tenths[i + 2] + tenths[i + 3]) / 4);
    auto mean = [&](float over) {
        double sum = 0, count = 0;
        for (double block : blocks)
            if (Lufs(block) > over) sum += block, count++;
        return count > 0 ? sum / count : 0;
    };
    // Two passes: the mean of the blocks over -70 sets the second threshold, 10 below it. If the
    // first gives -20, the blocks over -30 count.
    return Lufs(mean(Lufs(mean(-70)) - 10));
}

void TellWhole(const Recording& night) {
    float peak = 0;
    size_t over = 0;
    const size_t tenth = size_t(night.rate) / 10;
    for (size_t from = 0; from < night.left.size(); from += tenth) {
        float most = 0;
        for (size_t i = from; i < std::min(from + tenth, night.left.size()); i++)
            most = std::max({most, std::abs(night.left[i]), std::abs(night.right[i])});
        peak = std::max(peak, most);
        // 0.891 is -1 dBFS. A tenth counts once, however many of its samples are over.
        over += most > 0.891f;
    }
    auto tenths = Tenths(night.left, night.right, night.rate);
    auto loudest = size_t(std::max_element(tenths.begin(), tenths.end()) - tenths.begin());
    std::printf("loudness  %.1f LUFS over %.0f s (-23 to -16), loudest at %.1f s\n",
                double(Programme(tenths)), night.seconds(), double(loudest) / 10);
    std::printf("peaks     %.1f dBFS (below -1), %zu tenths of a second over that\n",
                20 * std::log10(double(std::max(peak, 1e-6f))), over);
}

}  // namespace

int main(int count, char** words) {
    if (count < 3) {
        std::fprintf(stderr, "listen BUNDLES NIGHT.wav BOOK.json...\n");
        return 2;
    }
    return Guarded("listen",
                   [&] {
                       // Names that have none of the three roles are not entered, and RoleOf
                       // answers None for them. When two books share a name, the later one wins.
                       std::map<std::string, Role> roles;
                       for (int i = 3; i < count; i++) {
                           Json sounds = ReadAuthored(words[i]).value("sounds", Json::object());
                           for (auto& [name, recipe] : sounds.items())
                               for (Role role : {Role::Step, Role::Blow, Role::Warning})
                                   if (recipe.value("role", "") == EnumName(role)) roles[name] = role;
                       }
                       TellWhole(Read(words[2]));
                       Night night(words[1], words[2], roles);
                       night.TellBlows();
                       night.TellWarnings();
                       night.TellMusic();
                   })
               ? 0
               : 1;
}
