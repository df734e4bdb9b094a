#include "framework/kit/AudioDataSO.h"

#include <algorithm>

#include "engine/math/Random.h"

namespace Module {

AudioDataUnit* AudioDataSO::Find(const std::string& name) {
    auto found = std::find_if(units.begin(), units.end(), [&](auto& unit) { return unit.name == name; });
    return found == units.end() ? nullptr : &*found;
}

const AudioDataUnitPath* AudioDataSO::GetAudioPath(AudioDataUnit& unit, bool fromSequenceBegin) {
    int count = int(unit.paths.size()), index = 0;
    if (!count) return nullptr;
    if (unit.rule == AudioRandomRules::Random) index = Random::Range(0, count);
    if (unit.rule == AudioRandomRules::Sequence) {
        index = fromSequenceBegin ? 0 : unit.rulePtr % count;
        unit.rulePtr = index + 1;
    }
    return &unit.paths[size_t(index)];
}

}  // namespace Module
