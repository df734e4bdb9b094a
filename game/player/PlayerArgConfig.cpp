#include "game/player/PlayerArgConfig.h"

static const PlayerStationConfig* Find(const std::vector<PlayerStationConfig>& rules, PlayerStation station) {
    auto rule = std::find_if(rules.begin(), rules.end(), [=](auto& one) { return one.inStation == station; });
    return rule == rules.end() ? nullptr : &*rule;
}

const PlayerStationConfig* PlayerArgConfig::GetRejectStation(PlayerStation station) const {
    auto* rule = Find(rejectStationConfig, station);
    return rule && !rule->outStations.empty() ? rule : nullptr;
}

const PlayerStationConfig* PlayerArgConfig::GetBaseStation(PlayerStation station) const {
    return Find(baseStationConfig, station);
}
