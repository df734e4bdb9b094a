#pragma once

#include <algorithm>
#include <vector>

#include "engine/object/Log.h"
#include "engine/object/Object.h"

namespace Engine {

// Live components in the order in which they were enabled. They may come and go while they are called: who
// leaves is called no more, who comes waits for the next round.
template <class T>
class Roster {
public:
    void Enter(T& one) { members.push_back(&one); }
    void Leave(T& one) { std::replace(members.begin(), members.end(), &one, static_cast<T*>(nullptr)); }
    void Clear() { members.clear(); }

    template <class Call>
    void Each(Call call) {
        for (size_t i = 0, count = members.size(); i < count && i < members.size(); i++) {
            if (!members[i]) continue;
            Pin<T> one(members[i]);
            try {
                call(*one);
            } catch (const std::exception& failure) {
                Log::Error(one->sceneObject().Path(), " (", one->ClassName(), "): ", failure.what());
            }
        }
        std::erase(members, nullptr);
    }

private:
    std::vector<T*> members;
};

}  // namespace Engine
