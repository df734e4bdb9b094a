#include "engine/ui/Canvases.h"

namespace Engine {

void Canvases::DispatchTouches() {}
void Canvases::LayOut() {}
void Canvases::Clear() {}
std::vector<Ref<SceneObject>> Canvases::HitTest(Vector2) { return {}; }
Ref<SceneObject> Canvases::FindVisible(const std::string&) { return {}; }
Vector2 Canvases::CenterOf(const SceneObject&) { return {}; }
void AddUiClasses() {}

}  // namespace Engine
