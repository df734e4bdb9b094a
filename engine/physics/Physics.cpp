#include "engine/physics/Physics.h"

namespace Engine {

void Physics::Update(float) {}
void Physics::Clear() {}
void AddPhysicsClasses() {}

}  // namespace Engine
