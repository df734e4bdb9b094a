/*
 * Keeps named groups in one list that lives across callers, so that everyone who uses a key shares
 * the same members and the same random pick. Joining makes the group on first use.
 */
#include "framework/core/objects/Group.h"

#include <algorithm>

#include "framework/core/values/RandomHelper.h"

namespace Module {

static std::vector<Pin<Group>> groupList;

Pin<Group> Group::GetGroup(const std::string& key, const Ref<Object>& member) {
    auto found =
        std::find_if(groupList.begin(), groupList.end(), [&](auto& group) { return group->key == key; });
    auto group = found == groupList.end() ? groupList.emplace_back(New<Group>(key)) : *found;
    group->AddTar(member);
    return group;
}

void Group::AddTar(const Ref<Object>& member) {
    if (std::find(members.begin(), members.end(), member) == members.end()) members.push_back(member);
}

Ref<Object> Group::Random() {
    // Drawn only while there is no pick, so later joiners don't change it; after Dispose the next
    // call draws again.
    if (!randomObject) randomObject = RandomHelper::Random(members);
    return randomObject;
}

void Group::ChangeBattleScene() {
    for (auto& group : groupList) group->Dispose();
    groupList.clear();
}

}  // namespace Module
