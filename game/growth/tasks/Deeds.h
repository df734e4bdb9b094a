#pragma once

#include "game/growth/tasks/Goal.h"
#include "game/monsters/AttackMonster.h"

// Rules that achievements and daily tasks are made of.

// Counts what `worth` says of each of these events.
template <class Source, class Worth>
auto Each(Source& event, Worth worth) {
    return [&event, worth](Goal& goal) {
        goal.Follow(event, [&goal, worth](auto&... args) {
            if (int n = int(worth(args...))) goal.TryAddCount(n);
        });
    };
}

struct Kill {
    const Monster& monster;
    const Ref<MonsterPart>& part;  // that was struck; absent when it was none
    DeadType type;
    const Damage& damage;

    bool isSilent() const { return type == DeadType::AssDead || type == DeadType::AssNoDead; }
    bool isTakedown() const { return type == DeadType::AssDead || type == DeadType::ExcDead; }
    bool isHeadShot() const { return type == DeadType::Shot && part && part.As<HeadPart>(); }
    bool isBy(WeaponType weapon) const { return !isTakedown() && damage.weapon == weapon; }
};

// Counts the kills that `fits`.
template <class Fits>
auto Kills(Fits fits) {
    return Each(Monster::OnMonsterDead, [fits](auto& monster, auto& part, DeadType type, auto& damage) {
        return monster && !monster->isAlive() && fits(Kill{*monster, part, type, damage});
    });
}
