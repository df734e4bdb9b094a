#include "game/monsters/skills/SkillList.h"

#include <ranges>

#include "engine/asset/Assets.h"

static std::string NameOf(const Json& skill) {
    return skill.is_object() ? skill.value("name", skill.value("class", "")) : "";
}

std::vector<Pin<Skill>> SkillList::Of(const MonsterModelName& kind) {
    std::string address = "Monster/" + kind.name + "/Skills.asset";
    if (Assets::Find(address).empty()) return {};
    auto list = Assets::Get<SkillList>(address);
    return list ? list->All() : std::vector<Pin<Skill>>();
}

std::vector<Pin<Skill>> SkillList::All() {
    // Those of the list that it is like come before its own.
    std::vector<Pin<SkillList>> lists;
    for (Pin<SkillList> next(this); next;
         next = next->like.empty() ? Pin<SkillList>() : Assets::Get<SkillList>(next->like)) {
        if (std::ranges::find(lists, next) != lists.end()) {
            Log::Error(address, " is like itself");
            break;
        }
        lists.push_back(next);
    }
    std::vector<Pin<Skill>> all;
    for (auto& list : std::views::reverse(lists))
        for (auto& written : list->skills)
            if (auto skill = Assets::Get<Skill>(list->address + "#" + NameOf(written))) all.push_back(skill);
    return all;
}

Json SkillList::Written(const std::string& name, int deep) const {
    if (deep > 20) throw std::runtime_error("it is like itself");
    for (Json own : skills) {
        if (NameOf(own) != name) continue;
        std::string other = own.value("like", "");
        own.erase("name");
        own.erase("like");
        size_t hash = other.find('#');
        auto list = hash == other.npos ? Pin<SkillList>() : Assets::Get<SkillList>(other.substr(0, hash));
        Json whole = list ? list->Written(other.substr(hash + 1), deep + 1) : Json::object();
        if (!other.empty() && whole.empty()) throw std::runtime_error("there is no skill " + other);
        whole.update(own);
        return whole;
    }
    return Json::object();
}

Pin<Asset> SkillList::Part(const std::string& name) {
    if (auto found = made.find(name); found != made.end()) return found->second;
    Json written = Written(name);
    if (written.empty()) return {};
    std::string kind = written.value("class", "");
    const ClassInfo* info = Classes::Find(kind);
    auto skill = info && info->create ? info->create().As<Skill>() : Pin<Skill>();
    if (!skill) throw std::runtime_error("there is no class of skills \"" + kind + "\"");
    written.erase("class");
    written["skillName"] = name;
    Reader reader(address + "#" + name);
    info->Read(reader, written, *skill);
    skill->address = address + "#" + name;
    return made[name] = skill;
}
