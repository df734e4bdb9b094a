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
    // Not the same one twice: steps and blows would sound like a machine.
    static Dice dice(1);
    if (unit.rule == AudioRandomRules::Random)
        index = unit.rulePtr = count < 2 ? 0 : (unit.rulePtr + int(dice.Roll(1, float(count)))) % count;
    if (unit.rule == AudioRandomRules::Sequence) {
        index = fromSequenceBegin ? 0 : unit.rulePtr % count;
        unit.rulePtr = index + 1;
    }
    return &unit.paths[size_t(index)];
}

}  // namespace Module
