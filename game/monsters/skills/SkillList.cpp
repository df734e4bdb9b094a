#include "game/monsters/skills/SkillList.h"

#include "engine/asset/Assets.h"

Json SkillList::Written(const std::string& name) const {
    auto found = skills.find(name);
    if (found == skills.end()) return {};
    Json own = found->second, whole = Json::object();
    if (std::string other = own.value("like", ""); !other.empty()) {
        own.erase("like");
        size_t hash = other.find('#');
        if (hash == other.npos)
            whole = Written(other);
        else if (auto list = Assets::Get<SkillList>(other.substr(0, hash)))
            whole = list->Written(other.substr(hash + 1));
    }
    whole.update(own);
    return whole;
}

Pin<Asset> SkillList::Part(const std::string& name) {
    if (auto found = made.find(name); found != made.end()) return found->second;
    Json written = Written(name);
    const ClassInfo* info = Classes::Find(name);
    auto skill = written.is_object() && info && info->create ? info->create().As<Skill>() : Pin<Skill>();
    if (!skill) return {};
    Reader reader(address + "#" + name);
    info->read(reader, written, *skill);
    skill->address = address + "#" + name;
    return made[name] = skill;
}
