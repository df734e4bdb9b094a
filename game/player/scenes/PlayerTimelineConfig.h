#pragma once

#include "engine/asset/Asset.h"
#include "game/flow/MonsterTypes.h"

// Templates of the scenes between the player and each kind of monster. An empty one is no scene. On its stage
// the monster `stands` in the middle when it is as tall as the player, a taller one below, a stouter one
// farther from him; it stays on the ground, and he is lifted or leaps as high as that.
struct AssMonsterConfig {
    LAMPLIT_DESCRIBE(AssMonsterConfig, (), monster, killTimeline, noKillTimeline, stands)
    MonsterModelName monster;
    std::string killTimeline, noKillTimeline;
    Vector3 stands;
};

struct ExcuteMonsterConfig {
    LAMPLIT_DESCRIBE(ExcuteMonsterConfig, (), monster, timeline, noKillTimeline, stands)
    MonsterModelName monster;
    std::string timeline, noKillTimeline;
    Vector3 stands;
};

struct GetOutConfig {
    LAMPLIT_DESCRIBE(GetOutConfig, (), monster, timeline)
    MonsterModelName monster;
    std::string timeline;
};

struct DeathConfig {
    LAMPLIT_DESCRIBE(DeathConfig, (), monster, someSkill, skillName, timeline, stands)
    MonsterModelName monster;
    bool someSkill = false;  // only by this one
    std::string skillName;
    std::string timeline;
    Vector3 stands;
};

struct MonserShowConfig {
    LAMPLIT_DESCRIBE(MonserShowConfig, (), monster, timeline)
    MonsterModelName monster;
    std::string timeline;
};

struct EndAnimConfig {
    LAMPLIT_DESCRIBE(EndAnimConfig, (), key, timeline)
    std::string key, timeline;
};

// Which scene plays when. The first entry that fits counts; one without a monster fits all.
class PlayerTimelineConfig : public Asset {
    LAMPLIT_OBJECT(PlayerTimelineConfig, (Asset), assMonsterConfigs, excuteMonsterConfigs, getoutConfigs,
                   deathConfigs, monsterShowConfigs, endAnimConfig, removeSeal, dengLong, deathStory)

public:
    std::vector<AssMonsterConfig> assMonsterConfigs;
    std::vector<ExcuteMonsterConfig> excuteMonsterConfigs;
    std::vector<GetOutConfig> getoutConfigs;
    std::vector<DeathConfig> deathConfigs;
    std::vector<MonserShowConfig> monsterShowConfigs;
    std::vector<EndAnimConfig> endAnimConfig;
    std::string removeSeal, dengLong;
    std::vector<std::string> deathStory;
};
