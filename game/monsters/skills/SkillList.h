#pragma once

#include "game/monsters/skills/MonsterSkill.h"

// All that one kind of monster can do, each by the name of its class. Monsters name them as parts of it:
// "Monster/ManBody/Skills.asset#MBClaw". A twin is "like" another one, and says only what is different.
class SkillList : public Asset {
    LAMPLIT_OBJECT(SkillList, (Asset), skills)

public:
    std::map<std::string, Json> skills;
    Pin<Asset> Part(const std::string& name) override;
    Json Written(const std::string& name) const;  // with what it took over

private:
    std::map<std::string, Pin<Asset>> made;
};
