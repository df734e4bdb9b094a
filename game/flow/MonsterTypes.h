#pragma once

#include <string>

#include "engine/object/Reader.h"
#include "framework/core/values/Flags.h"
#include "game/flow/BattleTypes.h"

// Words for monsters that the whole game uses. Their numbers are stored.

// Gone: an event of the level took it away, and it never comes back.
LAMPLIT_DEFINE_ENUM(InitStation, Unload, Creat, Born, PreDead, Dead, DeadDestroy, Gone)

LAMPLIT_DEFINE_ENUM(FightState, Normal, Alert, Fight)  // what it knows of the player

LAMPLIT_DEFINE_ENUM(MonsterIdleStatus, Normal, Sleep, MoBai)  // MoBai: it kneels in worship

LAMPLIT_DEFINE_ENUM(MonsterType, Normal, Elite, Boss)

LAMPLIT_DEFINE_ENUM(DeadType, AssDead, AssNoDead, ExcDead, ExcNoDead, Shot, FromMonster)

// What kind of scene plays, as "MonsterTimeLine" and "MonsterEndTimeLine" tell.
LAMPLIT_DEFINE_ENUM(TimeLineType, Ass, Exc, Story, KillPlayer, AssAbsorb, GetOut, Rivive)

LAMPLIT_DEFINE_ENUM(SensorMonsterType, Shot, Walk, Attention, MonsterAttention)  // kinds of noise

LAMPLIT_DEFINE_ENUM(MonsterPartType, Head, Body, Arm, Leg)

LAMPLIT_DEFINE_ENUM(MonsterDir, Mid, Left, Right)

// What a monster is in the middle of. Flags: several may hold at once.
LAMPLIT_DEFINE_FLAGS(MonsterStation, Alarm, Attack, Wait,
                     Rip,  // its guard is broken
                     TimeLine, Roar, CheckLook, HitParalysis,
                     Paraller,  // on its round
                     ResetToBorn, WakeUp, IsSeePlayHide, Blocking, Dodge, Born, Vertigo, TransformBody)

// A kind of monster is its folder, and known by its name: Monster/NAME/NAME.prefab.
struct MonsterModelName {
    std::string name;
    auto operator<=>(const MonsterModelName&) const = default;
};
void ReadValue(Reader& reader, const Json& json, MonsterModelName& kind);  // one without a folder is a fault
