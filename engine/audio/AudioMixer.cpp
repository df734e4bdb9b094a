#include "engine/audio/AudioMixer.h"

#include <cmath>

#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"
#include "engine/object/Log.h"

namespace Engine {

namespace {
struct MixerFile {
    LAMPLIT_DESCRIBE(MixerFile, (), parameters, groups)
    std::map<std::string, float> parameters;
    std::map<std::string, AudioMixer::Route> groups;
};
}  // namespace

Pin<Asset> AudioMixer::Load(const std::string& address, const std::filesystem::path& path) {
    auto text = std::make_shared<const std::string>(Assets::ReadText(path));
    MixerFile file;
    Reader reader(address, text);
    ReadValue(reader, ParseAuthored(*text), file);
    auto mixer = New<AudioMixer>();
    mixer->levels = file.parameters;
    for (auto& [name, route] : file.groups) {
        if (!route.parameter.empty() && !file.parameters.count(route.parameter))
            reader.Fault("group \"" + name + "\": there is no parameter \"" + route.parameter + "\"");
        mixer->all.push_back(New<AudioMixerGroup>(name));
        mixer->routes.push_back(route);
    }
    mixer->Apply();
    return mixer;
}

Pin<AudioMixerGroup> AudioMixer::Group(const std::string& name) const {
    for (auto& group : all)
        if (group->name == name) return group;
    return {};
}

float AudioMixer::parameter(const std::string& name) const {
    auto found = levels.find(name);
    return found == levels.end() ? 0 : found->second;
}

void AudioMixer::parameter(const std::string& name, float decibels) {
    auto found = levels.find(name);
    if (found == levels.end()) return Log::Error(address, ": there is no parameter ", name);
    found->second = decibels;
    Apply();
}

static float Factor(float decibels) {
    return std::pow(10.0f, decibels / 20);
}

void AudioMixer::Apply() {
    for (size_t i = 0; i < all.size(); i++) {
        float level = parameter(routes[i].parameter);
        all[i]->factor = level <= -80 ? 0 : Factor(routes[i].decibels + level);
        all[i]->pauseFactor = routes[i].inPause <= -80 ? 0 : Factor(routes[i].inPause);
    }
}

void ReadValue(Reader& reader, const Json& json, Pin<AudioMixerGroup>& group) {
    if (!json.is_string()) return reader.Fault("expected a mixer's address and its group's name");
    std::string name = json;
    size_t slash = name.rfind('/');
    auto mixer = Assets::Get<AudioMixer>(name.substr(0, slash));
    group = mixer && slash != name.npos ? mixer->Group(name.substr(slash + 1)) : nullptr;
    if (!group) reader.Fault("there is no mixer group \"" + name + "\"");
}

}  // namespace Engine
