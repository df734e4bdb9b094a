#include "engine/loop/Options.h"

#include <cstring>
#include <functional>
#include <stdexcept>
#include <vector>

namespace Engine {

namespace {

struct Option {
    const char *name, *value, *help;
    std::function<void(Options&, const std::string&)> take;
};

double Number(const std::string& text) {
    size_t used = 0;
    double number = -1;
    try {
        number = std::stod(text, &used);
    } catch (const std::exception&) {
    }
    if (used != text.size() || !(number >= 0))
        throw std::runtime_error("\"" + text + "\" is not a number of 0 or more");
    return number;
}

void Resolution(Options& options, const std::string& text) {
    int width = 0, height = 0, used = 0;
    if (std::sscanf(text.c_str(), "%dx%d%n", &width, &height, &used) != 2 || used != int(text.size()) ||
        width < 320 || height < 180 || width > 7680 || height > 4320)
        throw std::runtime_error("\"" + text + "\" is not a resolution like 1280x720");
    options.width = width, options.height = height, options.isSized = true;
}

const std::vector<Option>& All() {
    static const std::vector<Option> all = {
        {"--help", nullptr, "show this and quit", [](Options& o, auto&) { o.help = true; }},
        {"--headless", nullptr, "run without a window", [](Options& o, auto&) { o.headless = true; }},
        {"--script", "FILE", "play the steps in FILE, then quit", [](Options& o, auto& v) { o.script = v; }},
        {"--frames", "N", "a script's frames: about N a second, as uneven as a window's",
         [](Options& o, auto& v) { o.frames = float(Number(v)); }},
        {"--seconds", "N", "quit after N seconds of game",
         [](Options& o, auto& v) { o.seconds = float(Number(v)); }},
        {"--seed", "N", "make chance repeatable", [](Options& o, auto& v) { o.seed = uint64_t(Number(v)); }},
        {"--data", "DIR", "keep progress in DIR", [](Options& o, auto& v) { o.data = v; }},
        {"--resolution", "WxH", "size of the window (1280x720)", Resolution},
        {"--mute", nullptr, "no sound", [](Options& o, auto&) { o.mute = true; }},
        {"--developer", nullptr, "developer aids", [](Options& o, auto&) { o.developer = true; }},
        {"--scene", "NAME", "start in this scene (with --developer)",
         [](Options& o, auto& v) { o.scene = v; }},
        {"--profile", "FILE", "write the time each part of a frame takes, as CSV",
         [](Options& o, auto& v) { o.profile = v; }},
        {"--hear", "FILE", "write what is heard to a .wav, in the game's own time",
         [](Options& o, auto& v) { o.hear = v; }},
    };
    return all;
}

}  // namespace

Options Options::Parse(int count, char** words) {
    Options options;
    for (int i = 1; i < count; i++) {
        const Option* known = nullptr;
        for (auto& option : All())
            if (!std::strcmp(option.name, words[i])) known = &option;
        if (!known)
            throw std::runtime_error(std::string("unknown option ") + words[i] + " (--help lists them)");
        if (known->value && i + 1 == count)
            throw std::runtime_error(std::string(known->name) + " needs a value: " + known->value);
        known->take(options, known->value ? words[++i] : "");
    }
    if (!options.scene.empty() && !options.developer)
        throw std::runtime_error("--scene goes with --developer");
    return options;
}

std::string Options::Help() {
    std::string text = "Options:\n";
    for (auto& option : All()) {
        std::string left =
            std::string("  ") + option.name + (option.value ? std::string(" ") + option.value : "");
        text += left + std::string(left.size() < 22 ? 22 - left.size() : 1, ' ') + option.help + "\n";
    }
    return text;
}

}  // namespace Engine
