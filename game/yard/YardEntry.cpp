/*
 * Sets up the GamePlay object that drives the framework in the yard, unless there is one already.
 */
#include "game/yard/YardEntry.h"

#include "framework/core/SystemUpdate.h"
#include "game/yard/YardTravel.h"

namespace Yard {

void YardEntry::Begin() {
    if (World::Find("GamePlay")) return;
    // Created inactive, so that nothing starts before both components and dontDestroy are in
    // place.
    auto& object = SceneObject::Create("GamePlay", nullptr, false);
    SceneObject::Create("PoolRoot", &object);
    object.AddComponent<YardEntry>().dontDestroy.push_back(object);
    object.AddComponent<YardTravel>();
    object.SetActive(true);
}

void YardEntry::OnFrame() {
    GameEntry::OnFrame();
    SystemUpdate::Update();
}

}  // namespace Yard
