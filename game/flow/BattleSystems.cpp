#include "game/flow/BattleSystems.h"

std::map<std::string, BattleSystems::Entry>& BattleSystems::known() {
    static std::map<std::string, Entry> systems;
    return systems;
}

bool BattleSystems::Has(const std::string& name, const std::string& step) {
    auto found = known().find(name);
    return found != known().end() && (step.empty() || found->second.steps.contains(step));
}

Pin<BattleSystem> BattleSystems::Create(const std::string& name) {
    auto found = known().find(name);
    return found == known().end() ? nullptr : found->second.create();
}

Pin<RunTimeAction> BattleSystems::Step(BattleSystem& system, const std::string& name) {
    auto& steps = known()[system.ClassName()].steps;
    auto found = steps.find(name);
    return found == steps.end() ? nullptr : *found->second(system);
}

void BattleSystems::DropSteps(BattleSystem& system) {
    for (auto& [name, step] : known()[system.ClassName()].steps) *step(system) = nullptr;
}
