#pragma once

#include <set>

#include "engine/object/World.h"
#include "game/autoplay/ScriptedPlayer.h"
#include "game/flow/TaskNode.h"

namespace Autoplay {

template <class T>
std::vector<Ref<T>> Everywhere() {
    std::vector<Ref<T>> found;
    for (auto& scene : World::scenes())
        for (auto& root : scene->roots())
            for (auto& one : root->GetComponentsInChildren<T>(true)) found.push_back(one);
    return found;
}

// Goes from this stretch of a level to its last one, and looks at something in each. No monster stirs
// meanwhile. The step fails when it found faults, and names them.
class StretchVisitor : public ScriptedPlayer {
protected:
    static constexpr int sides = 8;

    Step Play();
    virtual void Arrive() = 0;
    virtual bool Visit() = 0;  // until it is true
    void Stand(const Vector3& ground, const Vector3& way) const;
    Ref<IMonster> Hunter() const override { return {}; }

    std::set<std::string> faults;

private:
    Ref<TaskNode> stretch;
    double begins = 0;
    bool leaves = false;  // the stretch, once
    bool isOver = false;
};

}  // namespace Autoplay
