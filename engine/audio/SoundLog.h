#pragma once

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/audio/Sound.h"

namespace Engine {

class AudioSource;

// Private to this room: what sounded when, beside a recording of it, for tools that judge a mix. A line each
// time that a sound begins, changes or ends:
//   seconds  number  name  place in the sound  gain  right  ahead  treble  reverb
class SoundLog {
public:
    explicit SoundLog(const std::filesystem::path& file) : out(file) {}
    void Hear(const AudioSource& source, const std::string& clip, double place, const Sound& sound);
    void EndFrame(float seconds);

private:
    struct Line {
        int number;
        std::string clip;
        double place;
        float gain, treble, reverb;
        bool isHeard;
    };
    std::ofstream out;
    std::map<const AudioSource*, Line> lines;
    double now = 0;
    int count = 0;
};

}  // namespace Engine
