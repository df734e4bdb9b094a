#include "game/monsters/skills/SkillGroup.h"

#include <algorithm>

Pin<SkillGroup> SkillGroup::GetGroup(Monster& monster, int id) {
    for (auto& group : monster.skillGroup)
        if (group->id() == id) return group.As<SkillGroup>();
    auto group = New<SkillGroup>(id);
    monster.skillGroup.push_back(group);
    return group;
}

void SkillGroup::RefreshMonsterGroup(const Ref<Monster>& monster) {
    if (!monster) return;
    for (auto& group : monster->skillGroup) group->RefreshTargetSkill(*monster);
}

static bool IsWanted(const SkillGroupInfo& member) {
    return member.skill && member.skill->isWanted();
}

void SkillGroup::RefreshTargetSkill(Monster& monster) {
    if (targetIndex >= 0 && IsWanted(skills[size_t(targetIndex)])) return;
    targetIndex = RandomHelper::RandomWeight(skills, IsWanted);
    if (targetIndex >= 0)
        monster.LogFormat("随机技能,随到了{0}", {skills[size_t(targetIndex)].skill->name()});
}

bool SkillGroup::isInCd() const {
    return std::any_of(skills.begin(), skills.end(), [](auto& member) {
        return member.skill && member.skill->station() == SkillStation::CD;
    });
}

void SkillGroup::AddSKill(MonsterSkill& skill, float weight) {
    auto same = [&](auto& member) { return member.skill == Ref<MonsterSkill>(skill); };
    if (std::none_of(skills.begin(), skills.end(), same)) skills.emplace_back(skill, weight);
}

bool SkillGroup::IsSelect(const MonsterSkill& skill) const {
    return targetIndex >= 0 && skills[size_t(targetIndex)].skill &&
           skills[size_t(targetIndex)].skill->dbId == skill.dbId;
}
