// Attacks a player's progress from outside, and tells what was lost.
//   attack kills [EVERY]     the game is killed before each change on the disk (or before each EVERYth)
//   attack damages [EVERY]   each file that a session leaves is damaged in every way
//   attack full [EVERY]      the disk is full for a while, from each change on (or from each EVERYth)
//   attack disks             the disk takes nothing at all, or is slow
// Nothing may be lost but what came after the last save.
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>
#include <set>
#include <thread>

#include <nlohmann/json.hpp>

#include "Checkout.h"
#include "Killer.h"

using nlohmann::json;
namespace fs = std::filesystem;

namespace {

const fs::path scripts = InCheckout("tests/attack");
fs::path room;  // where the games of this attack live

// What the player would miss. Time goes on in pills that were taken, chance draws an artifact's entries in
// each run anew, and what lay about is cleared away.
json Progress(const json& state) {
    json progress;
    for (auto* part : {"bag", "talents", "growth", "props", "node"})
        if (state.contains(part)) progress[part] = state[part];
    if (progress.contains("growth")) {
        for (auto& [pill, seconds] : progress["growth"]["pills"].items()) seconds = "taken";
        for (auto& [artifact, entries] : progress["growth"]["entries"].items()) entries = "drawn";
        progress["growth"].erase("found");  // noted at once, before the level keeps the thing itself
    }
    json props = std::exchange(progress["props"], {});
    for (auto& [prop, station] : props.items())
        if (station.value("class", "").find("Door") != std::string::npos) progress["props"][prop] = station;
    return progress;
}

struct Session {
    std::vector<json> told;  // the progress after each of its saves
    std::string log;         // everything else that it said
    Life life;
};

Session Play(const fs::path& folder, const std::string& script, int killBefore = 0, FullDisk full = {}) {
    Session session;
    fs::path output = folder.string() + ".txt";
    session.life = Live({InBuild("app/lamplit"), "--headless", "--developer", "--seed", "1", "--script",
                         scripts / script, "--data", folder},
                        folder, output, killBefore, full);
    std::ifstream lines(output);
    for (std::string line; std::getline(lines, line);) {
        auto state = line.starts_with("{") ? json::parse(line, nullptr, false) : json();
        if (state.is_object())
            session.told.push_back(Progress(state));
        else
            session.log += line + "\n";
    }
    fs::remove(output);
    return session;
}

void Copy(const fs::path& from, const fs::path& to) {
    fs::remove_all(to);
    fs::create_directories(to);
    if (fs::exists(from)) fs::copy(from, to, fs::copy_options::recursive);
}

// A session that an attack begins from, and what it tells when nobody disturbs it.
struct Story {
    std::string name, script;
    fs::path before;  // the folder as the session finds it
    Session whole;
};

// Everything that a state holds, by its path.
std::map<std::string, json> Flat(const json& state) {
    std::map<std::string, json> all;
    json flat = state.flatten();
    for (auto& [path, value] : flat.items()) all[path] = value;
    return all;
}

// What is found differently than it was in each of these states.
std::string Strange(const json& found, const std::vector<const json*>& states) {
    auto now = Flat(found);
    std::set<std::string> paths;
    std::vector<std::map<std::string, json>> before;
    for (auto* state : states) before.push_back(Flat(*state));
    for (auto& [path, value] : now) paths.insert(path);
    for (auto& state : before)
        for (auto& [path, value] : state) paths.insert(path);
    std::string strange;
    for (auto& path : paths)
        if (std::none_of(before.begin(), before.end(), [&](auto& state) { return state[path] == now[path]; }))
            strange += "  " + path + ": " + before.back()[path].dump() + " became " + now[path].dump() + "\n";
    return strange;
}

// The game starts again in the folder. Says what is wrong there, if anything is.
std::string Fault(const fs::path& folder, const Story& story, size_t saves, bool isDamaged = false) {
    auto& all = story.whole.told;
    // Before the first save of a first session there may be no level to go on with.
    bool hasLevel = saves > 0 || story.name != "first";
    auto found = Play(folder, hasLevel ? "goes_on.play" : "starts.play");
    if (found.life.result || found.told.empty()) return "it doesn't start:\n" + found.log;
    if (!hasLevel) return {};
    auto& progress = found.told.back();
    // After a kill, all is as it was at the last save, or at the one that was under way. Of a damaged file,
    // the last version or the one before it counts.
    size_t last = std::max(saves, size_t(1)) - 1;
    std::vector<const json*> states{&all[last]};
    if (last + 1 < all.size()) states.push_back(&all[last + 1]);
    if (!isDamaged) {
        if (std::any_of(states.begin(), states.end(), [&](auto* state) { return *state == progress; }))
            return {};
        states.resize(1);
    } else if (last > 0) {
        states.insert(states.begin(), &all[last - 1]);
    }
    auto strange = Strange(progress, states);
    if (strange.empty()) return {};
    return "\n" + strange + found.log;
}

// Runs the numbered attacks on all cores. Each says what it found wrong, or nothing.
int Attack(int count, const std::function<std::string(int, const fs::path&)>& attack) {
    int workers = int(std::max(1u, std::thread::hardware_concurrency())), faults = 0;
    for (int worker = 0; worker < workers; worker++) {
        std::cout.flush();
        if (fork()) continue;
        int mine = 0;
        for (int i = worker; i < count; i += workers) {
            auto folder = room / ("game" + std::to_string(worker));
            if (auto fault = attack(i, folder); !fault.empty()) {
                std::cout << fault + "\n" << std::flush;
                mine++;
            }
        }
        _exit(std::min(mine, 255));
    }
    for (int status = 0; wait(&status) > 0;) faults += WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    return faults;
}

// The very first session, and one that goes on where it ended.
std::vector<Story> Stories() {
    std::vector<Story> stories;
    fs::path folder = room / "story", empty = room / "empty";
    fs::create_directories(empty);
    for (std::string name : {"first", "later"}) {
        fs::path before = stories.empty() ? empty : room / "after_first";
        Copy(before, folder);
        stories.push_back({name, name + ".play", before, Play(folder, name + ".play")});
        auto& whole = stories.back().whole;
        if (whole.life.result || whole.told.size() < 5)
            throw std::runtime_error("the " + name + " session fails by itself:\n" + whole.log);
        Copy(folder, room / ("after_" + name));
        std::cout << "The " << name << " session saves " << whole.told.size() << " times, in "
                  << whole.life.changes << " changes on the disk.\n";
    }
    return stories;
}

int Kills(int every) {
    int faults = 0, lives = 0;
    for (auto& story : Stories()) {
        int first = every > 1 ? every / 2 : 1;
        int count = (story.whole.life.changes - first) / every + 1;
        lives += count;
        faults += Attack(count, [&](int i, const fs::path& folder) -> std::string {
            Copy(story.before, folder);
            int change = first + i * every;
            auto session = Play(folder, story.script, change);
            auto fault = Fault(folder, story, session.told.size());
            return fault.empty() ? ""
                                 : "Killed before change " + std::to_string(change) + " of the " +
                                       story.name + " session: " + fault;
        });
    }
    std::cout << lives << " kills, " << faults << " of them lost something.\n";
    return faults;
}

// Whoever plays on while the disk is full has lost nothing once there is room again.
int Full(int every) {
    constexpr int changes = 14, end = 60;  // those of its end, when there must be room again
    int faults = 0, lives = 0;
    for (auto& story : Stories()) {
        int first = every > 1 ? every / 2 : 1;
        int count = (story.whole.life.changes - end - first) / every + 1;
        lives += count;
        faults += Attack(count, [&](int i, const fs::path& folder) -> std::string {
            Copy(story.before, folder);
            int change = first + i * every;
            auto session = Play(folder, story.script, 0, {change, changes});
            // Where the game can't even begin to keep something, it says so and keeps nothing.
            if (session.log.find("what is reached now will be lost") != std::string::npos) return {};
            Story played = story;  // its frames differ, and so does what chance gave
            played.whole = session;
            auto fault = session.life.result ? "it fails:\n" + session.log
                                             : Fault(folder, played, session.told.size());
            return fault.empty() ? ""
                                 : "Full from change " + std::to_string(change) + " of the " + story.name +
                                       " session on: " + fault;
        });
    }
    std::cout << lives << " full disks, " << faults << " of them cost something.\n";
    return faults;
}

// A disk that takes nothing harms nothing that lies on it; a slow one loses nothing.
int Disks(int) {
    auto stories = Stories();
    auto &first = stories.front(), &later = stories.back();
    return Attack(2, [&](int i, const fs::path& folder) -> std::string {
        Copy(later.before, folder);
        FullDisk disk = i ? FullDisk{0, 0, 100} : FullDisk{1, 1 << 30, 0};
        auto session = Play(folder, later.script, 0, disk);
        if (session.life.result) return "It fails on such a disk:\n" + session.log;
        Story played = i ? later : first;
        if (i) played.whole = session;
        auto fault = Fault(folder, played, played.whole.told.size());
        return fault.empty() ? "" : (i ? "A slow disk: " : "One that takes nothing: ") + fault;
    });
}

std::string Content(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

struct Damage {
    std::string name;
    std::function<void(const fs::path&)> apply;
};

std::vector<Damage> DamagesOf(const fs::path& file) {
    auto change = [](auto alter) {
        return [alter](const fs::path& path) {
            auto content = Content(path);
            alter(content);
            std::ofstream(path, std::ios::binary) << content;
        };
    };
    std::vector<Damage> all{
        {"gone", [](const fs::path& path) { fs::remove(path); }},
        {"a folder", [](const fs::path& path) { fs::remove(path), fs::create_directory(path); }},
        {"empty", change([](std::string& content) { content.clear(); })},
        {"another's text",
         change([](std::string& content) { content = "a text that somebody else wrote here\n"; })},
        {"zeros", change([](std::string& content) { std::fill(content.begin(), content.end(), '\0'); })},
        // So many that they could pass for a journal whose pages are empty.
        {"as many zeros",
         change([](std::string& content) { content.assign(32 + content.size() / 24 * 24, '\0'); })},
        {"twice as long", change([](std::string& content) { content += content; })},
    };
    auto size = fs::file_size(file);
    for (int part = 1; part < 8; part++) {
        auto at = size * part / 8;
        all.push_back({"cut after byte " + std::to_string(at), change([at](std::string& content) {
                           content.resize(std::min<size_t>(at, content.size()));
                       })});
    }
    // The head, where each format tells about itself, byte by byte; then here and there.
    for (size_t at = 0; at < size; at += at < 32 ? 4 : std::max<size_t>(size / 24, 1))
        all.push_back({"another byte " + std::to_string(at), change([at](std::string& content) {
                           if (at < content.size()) content[at] ^= 0x10;
                       })});
    return all;
}

// What a session leaves: ended cleanly, or killed while it played.
struct Remains {
    std::string name;
    const Story* story;
    fs::path folder;
    size_t saves;
};

int Damages(int every) {
    auto stories = Stories();
    std::vector<Remains> remains;
    for (auto& story : stories) {
        auto folder = room / ("killed_" + story.name);
        Copy(story.before, folder);
        // The last tenth of its changes are those of its end.
        auto killed = Play(folder, story.script, story.whole.life.changes * 9 / 10);
        remains.push_back({"killed " + story.name, &story, folder, killed.told.size()});
        remains.push_back(
            {"ended " + story.name, &story, room / ("after_" + story.name), story.whole.told.size()});
    }
    struct Case {
        const Remains* remains;
        fs::path file;
        Damage damage;
    };
    std::vector<Case> cases;
    for (auto& one : remains)
        for (auto& entry : fs::recursive_directory_iterator(one.folder))
            if (entry.is_regular_file())
                for (auto& damage : DamagesOf(entry.path()))
                    cases.push_back({&one, fs::relative(entry.path(), one.folder), damage});
    int count = int(cases.size()) / every;
    int faults = Attack(count, [&](int i, const fs::path& folder) -> std::string {
        auto& one = cases[size_t(i) * size_t(every)];
        Copy(one.remains->folder, folder);
        one.damage.apply(folder / one.file);
        auto fault = Fault(folder, *one.remains->story, one.remains->saves, true);
        return fault.empty() ? ""
                             : "After the " + one.remains->name + " session, " + one.file.string() + " is " +
                                   one.damage.name + ": " + fault;
    });
    std::cout << count << " damages, " << faults << " of them lost something.\n";
    return faults;
}

}  // namespace

int main(int count, char** words) {
    std::string kind = count > 1 ? words[1] : "";
    int every = count > 2 ? std::max(1, std::atoi(words[2])) : 1;
    const std::map<std::string, int (*)(int)> kinds{
        {"kills", Kills}, {"damages", Damages}, {"full", Full}, {"disks", Disks}};
    if (!kinds.contains(kind)) {
        std::cerr << "attack kills|damages|full|disks [EVERY]\n";
        return 2;
    }
    room = fs::temp_directory_path() / ("lamplit-attack-" + std::to_string(getpid()));
    int faults = 1;
    try {
        faults = kinds.at(kind)(every);
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << "\n";
    }
    fs::remove_all(room);
    return faults ? 1 : 0;
}
