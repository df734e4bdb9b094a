/*
 * Keeps one entity for each monster name, so repeated requests share its preview model, until the
 * run ends.
 */
#include "game/growth/atlas/MonsterEntity.h"

#include "framework/core/run/EndOfRun.h"

Ref<MonsterEntity> MonsterEntity::GetEntity(const MonsterModelName& name) {
    static std::vector<Pin<MonsterEntity>> made;
    if (made.empty()) EndOfRun::Add([] { made.clear(); });
    for (auto& one : made)
        if (one->name == name) return one;
    made.push_back(New<MonsterEntity>(name));
    return made.back();
}
