#include "engine/audio/SoundLog.h"

#include <cmath>
#include <utility>

namespace Engine {

static bool Differs(float a, float b) {
    return std::abs(a - b) > 0.05f * std::max(a, b) + 0.0002f;
}

void SoundLog::Hear(const AudioSource& source, const std::string& clip, double place, const Sound& sound) {
    auto [found, isNew] = lines.try_emplace(&source);
    Line& line = found->second;
    bool begins = isNew || line.clip != clip || place < line.place;
    if (begins && !isNew) out << now << ' ' << line.number << " end\n";
    if (begins) line.number = ++count;
    if (begins || Differs(line.gain, sound.gain) || Differs(line.treble, sound.treble) ||
        Differs(line.reverb, sound.reverb)) {
        out << now << ' ' << line.number << ' ' << clip << ' ' << place << ' ' << sound.gain << ' '
            << sound.direction.x << ' ' << sound.direction.z << ' ' << sound.treble << ' ' << sound.reverb
            << '\n';
        line = {line.number, clip, place, sound.gain, sound.treble, sound.reverb, true};
    }
    line.place = place;
    line.isHeard = true;
}

void SoundLog::EndFrame(float seconds) {
    for (auto line = lines.begin(); line != lines.end();) {
        if (std::exchange(line->second.isHeard, false)) {
            line++;
            continue;
        }
        out << now << ' ' << line->second.number << " end\n";
        line = lines.erase(line);
    }
    now += seconds;
}

}  // namespace Engine
