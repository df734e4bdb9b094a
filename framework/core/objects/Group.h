#pragma once

#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace Module {
using namespace Engine;

// Objects under one name, of which chance picks one and keeps to it.
class Group : public Object {
public:
    // Joins the member to the group of this name, which is made when missing.
    static Pin<Group> GetGroup(const std::string& key, const Ref<Object>& member);
    static void ChangeBattleScene();  // a level was left: all groups end

    explicit Group(std::string key) : key(std::move(key)) {}
    const std::string key;

    void AddTar(const Ref<Object>& member);
    Ref<Object> Random();
    void SetSetTar(const Ref<Object>& member) { randomObject = member; }
    void Dispose() { randomObject = nullptr; }

private:
    std::vector<Ref<Object>> members;
    Ref<Object> randomObject;
};

}  // namespace Module
