#pragma once

#include "engine/object/Component.h"
#include "framework/core/ObjectPool.h"

namespace Module {

// Root of an effect's template. It goes back to its pool when its time is over.
class TimeEffect : public Component, public IPoolObject {
    LAMPLIT_OBJECT(TimeEffect, (Component), duation)

public:
    float duation = 1;  // seconds; -1: it is taken back by whoever asked for it

    void OnGetObjectFromPool() override { runTime = 0; }
    void OnFrame() override;

private:
    float runTime = 0;
};

// Lets an effect of Effect/Prefabs be seen: EffectPlay::Play("Hit_qiangti", point, normal).
class EffectPlay {
public:
    static std::string GetPath(const std::string& name) { return "Effect/Prefabs/" + name + ".prefab"; }
    // Its front turned to where `forward` points.
    static void Play(const std::string& name, const Vector3& position, const Vector3& forward,
                     float scale = 1);
};

}  // namespace Module
