#include "engine/render/Atmosphere.h"

#include "engine/math/Quaternion.h"

namespace Engine {

static std::vector<Atmosphere*> stack;

void Atmosphere::OnEnabled() { stack.push_back(this); }
void Atmosphere::OnDisabled() { std::erase(stack, this); }

const Atmosphere& Atmosphere::current() {
    static Pin<Atmosphere> usual = New<Atmosphere>();
    return stack.empty() ? *usual : *stack.back();
}

Vector3 Atmosphere::towardsMoon(float lift) const { return Quaternion::Euler(-(moonAngles.y + lift), moonAngles.x, 0) * Vector3::forward; }

}  // namespace Engine
