#pragma once

#include "game/monsters/skills/MonsterSkill.h"

// All that a kind of monster can do, what it wants most first. Its template needn't name it: it is the one at
// Monster/NAME/Skills.asset. Single skills are parts of it: "Monster/ManBody/Skills.asset#MBClaw". A twin is
// "like" another one, and says only what is different.
class SkillList : public Asset {
    LAMPLIT_OBJECT(SkillList, (Asset), like, skills)

public:
    std::string like;  // has all of that list
    std::vector<Json> skills;

    static std::vector<Pin<Skill>> Of(const MonsterModelName& kind);
    std::vector<Pin<Skill>> All();
    Pin<Asset> Part(const std::string& name) override;
    void MakeParts() override { All(); }

private:
    Json Written(const std::string& name, int deep = 0) const;  // with what it took over
    std::map<std::string, Pin<Skill>> made;
};
