#pragma once

#include <functional>

#include "engine/object/Callback.h"
#include "framework/core/values/Value.h"
#include "framework/kit/AgentSensor.h"

namespace Module {

// An ear. Whoever makes a noise asks which ears it reaches, and tells those that shall hear it:
//     for (auto& ear : AgentHear::TrySensor(point, loudness)) ear->Sensor(point, {"Check"});
class AgentHear : public AgentSensor {
    LAMPLIT_OBJECT(AgentHear, (AgentSensor), hearRange)

public:
    AgentHear();

    float hearRange = 0;                              // how far it hears the faintest noise
    Event<const Vector3&, const Args&> onHearTarget;  // from where, and what

    // Those in reach of a noise that carries this far, with nothing in between that stops it.
    using Predicate = std::function<bool(const AgentHear&)>;
    static std::vector<Ref<AgentHear>> TrySensor(const Vector3& fromPoint, float radius,
                                                 const Predicate& predicate = {});
    // Stopped by these layers, whatever the ears say.
    static std::vector<Ref<AgentHear>> TrySensor(const Vector3& fromPoint, float radius, unsigned obstaleMask,
                                                 const Predicate& predicate);

    void Sensor(const Vector3& fromPoint, const Args& args) { onHearTarget(fromPoint, args); }

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Module
