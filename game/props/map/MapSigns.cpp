#include "game/props/map/MapSigns.h"

#include "engine/physics/Collider.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/things/SimpleProps.h"

void MapSceneSignTriggerHide::OnCreated() {
    if (Obj_Effect) sparks = Obj_Effect->GetComponentsInChildren<ParticleSystem>(true);
}

void MapSceneSignTriggerHide::Emit(bool on) {
    for (auto& one : sparks) one->emitting = on;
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
