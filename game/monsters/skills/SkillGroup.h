#pragma once

#include "game/monsters/skills/MonsterSkill.h"

struct SkillGroupInfo : IRandomWeight {
    SkillGroupInfo(Ref<MonsterSkill> skill, float weight) : skill(std::move(skill)), weight(weight) {}
    Ref<MonsterSkill> skill;  // absent once the monster has others
    float weight;
    float randomWeight() const override { return weight; }
};

// Skills of a monster that share one cooldown. Chance picks which of them it is ready for, until the player
// is no longer where that one is wanted.
class SkillGroup : public ISkillGroup {
public:
    explicit SkillGroup(int id) : _id(id) {}
    static Pin<SkillGroup> GetGroup(Monster& monster, int id);  // made when it has none
    static void RefreshMonsterGroup(const Ref<Monster>& monster);

    std::vector<SkillGroupInfo> skills;
    int targetIndex = -1;

    int id() const override { return _id; }
    void RefreshTargetSkill(Monster& monster) override;
    bool isInCd() const;
    void AddSKill(MonsterSkill& skill, float weight);
    bool IsSelect(const MonsterSkill& skill) const;

private:
    const int _id;
};
