#pragma once

#include "engine/object/Callback.h"
#include "framework/kit/AgentSensor.h"
#include "framework/kit/EyeSight.h"

namespace Module {

// The eye of whoever is above it and can see (ISee). It sees those of its owner's targets that stand in one
// of its sights with nothing in between, and tells who comes into view and who leaves it.
class AgentSee : public AgentSensor, public IEyeSight {
    LAMPLIT_OBJECT(AgentSee, (AgentSensor), isLog)

public:
    AgentSee();

    Ref<ISee> owner;
    std::vector<Ref<ISensorTarget>> onViewTarget;  // as they came into view
    Event<const Ref<ISensorTarget>&> onFousTarget, onLoseTarget;
    Event<const Ref<ISensorTarget>&> onSenserTarget;  // each time that it is seen
    bool isLog = false;                               // shows where it looks, and what it sees

    void OnUpdate();  // by the owner, each frame; it looks every fifth time
    bool SeeTarget(const Ref<ISensorTarget>& target) const;
    void AddToTarget(const Ref<ISensorTarget>& target);
    void RemoveFromTarget(const Ref<ISensorTarget>& target);

    // Said to be blind, it is so as long as one of its sights is.
    using IEyeSight::isBlind;
    bool isBlind() const override;
    Vector3 center() const override { return transform().position() + offset; }
    using IEyeSight::ContainPoint;
    bool ContainPoint(int index, const Vector3& point) const;  // in this one of its sights

    void OnCreated() override;

private:
    int triggerCount = 0;
};

}  // namespace Module
