#include "game/props/map/MapSigns.h"

#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/flow/IMonster.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/things/SimpleProps.h"

void MapSceneSignTriggerHide::OnCreated() {
    if (Obj_Effect) sparks = Obj_Effect->GetComponentsInChildren<ParticleSystem>(true);
}

void MapSceneSignTriggerHide::Emit(bool on) {
    for (auto& one : sparks) one->emitting = on;
}

void MapSceneSignTriggerHide::OnFrame() {
    constexpr float height = 14, speed = 12;  // metres, in a second
    if (!isMainSign || !Obj_Effect) return;
    Vector3 place = Obj_Effect->transform().localPosition();
    float y = MoveTowards(place.y, IMonsterCtrl::isGreatFight() ? height : 0, speed * Time::deltaTime());
    if (y != place.y) Obj_Effect->transform().localPosition({place.x, y, place.z});
}

void MapSceneSignTriggerHide::OnTriggerEnter(Collider& other) {
    if (!NormalTrigger::IsPlayer(other)) return;
    Emit(false);
    auto map = MapCtrl::Instance();
    if (map && !isMainSign) map->CancelCurrentTriggerSignEffect(signIndex);
}

void MapSceneSignTriggerHide::OnTriggerExit(Collider& other) {
    if (NormalTrigger::IsPlayer(other)) Emit(true);
}
