/*
 * Blends one air into another and finds the atmosphere that counts at the moment. Enabling and
 * disabling keep a list in the order of enabling, which current() searches from its end.
 */
#include "engine/render/Atmosphere.h"

#include "engine/math/Quaternion.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"

namespace Engine {

Air Air::Between(const Air& from, const Air& to, float t) {
    Air air;
    // The fields are listed by hand, here and below: a new one in Air must be added too, or a
    // blend leaves it at its default.
    for (auto field : {&Air::above, &Air::below, &Air::fogLow, &Air::fogHigh})
        air.*field = Color::Lerp(from.*field, to.*field, t);
    for (auto field : {&Air::aboveStrength, &Air::belowStrength, &Air::fogEverywhere, &Air::fogOnGround,
                       &Air::fogFalloff, &Air::ground, &Air::fogStrength})
        air.*field = from.*field + (to.*field - from.*field) * t;
    return air;
}

static std::vector<Atmosphere*> stack;

void Atmosphere::OnEnabled() {
    stack.push_back(this);
}
void Atmosphere::OnDisabled() {
    std::erase(stack, this);
}

Atmosphere& Atmosphere::current() {
    static Pin<Atmosphere> usual = New<Atmosphere>();
    Atmosphere* found = nullptr;
    for (size_t i = stack.size(); i-- > 0;) {
        if (stack[i]->sceneObject().GetComponent<Camera>()) continue;
        if (stack[i]->sceneObject().scene() == &World::activeScene()) return *stack[i];
        if (!found) found = stack[i];
    }
    return found ? *found : *usual;
}

Vector3 Atmosphere::towardsMoon(float lift) const {
    // A turn around x is negative upwards: a height of 14 with a lift of 10 gives -24 degrees.
    return Quaternion::Euler(-(moonAngles.y + lift), moonAngles.x, 0) * Vector3::forward;
}

}  // namespace Engine
