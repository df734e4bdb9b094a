#include "framework/kit/AudioDataSO.h"

#include <algorithm>

#include "engine/asset/Assets.h"
#include "engine/math/Random.h"

namespace Module {

AudioDataUnit* AudioDataSO::Find(const std::string& name) {
    auto found = std::find_if(units.begin(), units.end(), [&](auto& unit) { return unit.name == name; });
    return found == units.end() ? nullptr : &*found;
}

// Named like the sound: Sounds/NAME1.ogg, NAME2.ogg and so on, of which chance picks, or a single NAME.ogg.
static void FindRecordings(AudioDataUnit& unit) {
    auto takes = [&](const std::string& variant) {
        std::string path = "Sounds/" + unit.name + variant + ".ogg";
        if (Assets::Find(path).empty()) return false;
        unit.paths.push_back({path});
        return true;
    };
    for (int i = 1; takes(std::to_string(i));) i++;
    if (unit.paths.empty())
        takes("");
    else if (unit.rule == AudioRandomRules::None)
        unit.rule = AudioRandomRules::Random;
}

const AudioDataUnitPath* AudioDataSO::GetAudioPath(AudioDataUnit& unit, bool fromSequenceBegin) {
    if (unit.paths.empty()) FindRecordings(unit);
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
