#pragma once

#include "engine/asset/Asset.h"

namespace Module {
using namespace Engine;

LAMPLIT_DEFINE_ENUM(AudioRandomRules, None, Random, Sequence)  // None: always the first

// One recording of a sound.
struct AudioDataUnitPath {
    LAMPLIT_DESCRIBE(AudioDataUnitPath, (), path, lowpassRange)
    std::string path;
    Vector2 lowpassRange{500, 22000};  // cutoff in hertz: fully muffled, fully open
};

// A sound under the name by which the game asks for it.
struct AudioDataUnit {
    LAMPLIT_DESCRIBE(AudioDataUnit, (), name, rule, paths, isBGM, mixerName, autoRelease)
    std::string name;
    AudioRandomRules rule = AudioRandomRules::None;
    std::vector<AudioDataUnitPath> paths;
    bool isBGM = false;
    std::string mixerName;     // "BGM", "Sound", "Environment" or "Vocal"
    bool autoRelease = false;  // not kept in memory once it has been heard
    int rulePtr = 0;           // the next one in the sequence, or the last by chance
};

// All sounds of the game.
class AudioDataSO : public Asset {
    LAMPLIT_OBJECT(AudioDataSO, (Asset), units)

public:
    std::vector<AudioDataUnit> units;

    AudioDataUnit* Find(const std::string& name);
    // By the unit's rule; none when it has no recording.
    static const AudioDataUnitPath* GetAudioPath(AudioDataUnit& unit, bool fromSequenceBegin = false);
};

}  // namespace Module
