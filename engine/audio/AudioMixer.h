#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/asset/Asset.h"
#include "engine/object/Reader.h"

namespace Engine {

// Where sources are routed to be loud or quiet together.
class AudioMixerGroup : public Object {
public:
    const std::string name;
    explicit AudioMixerGroup(std::string name) : name(std::move(name)) {}
    float gain() const { return factor; }
    float gainInPause() const { return pauseFactor; }  // beside the usual one; 0: its sounds are held

private:
    friend class AudioMixer;
    float factor = 1, pauseFactor = 0;
};

// The groups, and the levels that the game may change. A .mixer file:
//   { "parameters": { "MusicVolume": 0 },
//     "groups": { "BGM": { "decibels": -3, "parameter": "MusicVolume" }, "Wind": { "inPause": -8 } } }
class AudioMixer : public Asset {
    LAMPLIT_OBJECT(AudioMixer, (Asset))

public:
    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);

    const std::vector<Pin<AudioMixerGroup>>& groups() const { return all; }
    Pin<AudioMixerGroup> Group(const std::string& name) const;  // absent when there is none

    // In decibels; -80 and below is silence.
    float parameter(const std::string& name) const;
    void parameter(const std::string& name, float decibels);

    struct Route {
        LAMPLIT_DESCRIBE(Route, (), decibels, inPause, parameter)
        float decibels = 0;
        float inPause = -80;    // on top of that, while the game is paused: at -80 its sounds wait
        std::string parameter;  // whose level comes on top
    };

private:
    void Apply();

    std::vector<Pin<AudioMixerGroup>> all;
    std::vector<Route> routes;  // of the group at the same index
    std::map<std::string, float> levels;
};

// Written as the mixer's address and the group's name: "AudioData/Mixer/Mixer.mixer/Environment".
void ReadValue(Reader& reader, const Json& json, Pin<AudioMixerGroup>& group);

}  // namespace Engine
