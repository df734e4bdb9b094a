/*
 * Finds which enabled ears a noise reaches. Ears enter one shared list when they are enabled and
 * leave it when they are disabled. Both searches walk that list with the same test of distance,
 * predicate and free line, and differ only in whose layers stop the noise. The caller gets the
 * ears back and passes the noise on to them through Sensor.
 */
#include "framework/kit/AgentHear.h"

#include "engine/object/Layers.h"
#include "engine/object/Transform.h"
#include "engine/physics/Physics.h"

namespace Module {

static std::vector<Ref<AgentHear>> agentHears;  // all that are awake

// Sound finds its way around a jar.
AgentHear::AgentHear() : AgentSensor(Layers::Mask({"Default", "Ground", "Wall", "Door"})) {}

void AgentHear::OnEnabled() {
    agentHears.push_back(*this);
}
void AgentHear::OnDisabled() {
    std::erase(agentHears, Ref(*this));
}

// `mask` says what stops the noise on its way to an ear.
template <class MaskOf>
static std::vector<Ref<AgentHear>> InReach(const Vector3& from, float radius,
                                           const AgentHear::Predicate& predicate, const MaskOf& mask) {
    std::vector<Ref<AgentHear>> reached;
    for (auto& ear : agentHears) {
        if (!ear) continue;  // its agent is going
        Vector3 way = ear->transform().position() - from;
        float distance = way.Length();
        // The two ranges add up: an ear with hearRange 3 catches a noise of radius 5 up to a
        // distance of 8. This runs before the ray, so an ear that is too far or turned down costs
        // no ray cast.
        if (distance > ear->hearRange + radius || (predicate && !predicate(*ear))) continue;
        RaycastHit hit;
        if (!Physics::Raycast({from, way.Normalized()}, distance, hit, mask(*ear), Triggers::Pass))
            reached.push_back(ear);
    }
    return reached;
}

std::vector<Ref<AgentHear>> AgentHear::TrySensor(const Vector3& fromPoint, float radius,
                                                 const Predicate& predicate) {
    return InReach(fromPoint, radius, predicate, [](auto& ear) { return ear.layerMask; });
}
std::vector<Ref<AgentHear>> AgentHear::TrySensor(const Vector3& fromPoint, float radius, unsigned obstaleMask,
                                                 const Predicate& predicate) {
    return InReach(fromPoint, radius, predicate, [=](auto&) { return obstaleMask; });
}

}  // namespace Module
