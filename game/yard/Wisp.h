#pragma once

#include "engine/object/SceneObject.h"
#include "engine/time/Method.h"
#include "framework/core/IPoolObject.h"
#include "framework/core/LineTrack.h"

namespace Yard {

using namespace Engine;
using namespace Module;

// A light that flies over to somebody, who may walk on meanwhile, and goes back to its pool there.
class Wisp : public Component, public IPoolObject {
    LAMPLIT_OBJECT(Wisp, (Component), seconds, rise, swerve)

public:
    float seconds = 3;
    float rise = 1, swerve = 0;  // metres off the straight way, halfway along: up, and to the right
    void Fly(const Vector3& from, const Ref<Transform>& to);
    void OnFrame() override;

private:
    Pin<LineTrack> track;
    Ref<Transform> target;
};

// Sends one wisp after another.
class WispLamp : public Component {
    LAMPLIT_OBJECT(WispLamp, (Component), wisp, to, pause)

public:
    std::string wisp = "Effect/Prefabs/Wisp.prefab";
    Ref<Transform> to;
    float pause = 1.6f;  // seconds
    void OnStart() override;
    void OnDestroyed() override;

private:
    Method Send();
    int sent = 0;
};

}  // namespace Yard
