#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "framework/core/objects/Targets.h"

namespace Module {

// What eyes may look for.
class ISensorTarget : public virtual ITarget {
public:
    virtual bool isSenserable() const = 0;  // there is something to perceive just now
};

// Whoever has an eye.
class ISee {
public:
    virtual ~ISee() = default;
    virtual const std::vector<Ref<ISensorTarget>>& seeTargetList() const = 0;  // what the eye looks for
    virtual bool canSee() const = 0;
};

// An eye or an ear.
class AgentSensor : public Component {
    LAMPLIT_OBJECT(AgentSensor, (Component), layerMask)

public:
    unsigned layerMask;  // what it can't be reached through

protected:
    explicit AgentSensor(unsigned layerMask) : layerMask(layerMask) {}
};

// A point of a body by which it can be seen.
class AgentSensorPoint : public Component, public ISensorTarget {
    LAMPLIT_OBJECT(AgentSensorPoint, (Component))

public:
    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return transform().position(); }
    bool isVisiable() const override { return false; }
};

}  // namespace Module
