#include "engine/navigation/Navigation.h"

namespace Engine {

void Navigation::Update(float) {}
void Navigation::Clear() {}
void AddNavigationClasses() {}

}  // namespace Engine
