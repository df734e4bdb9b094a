#pragma once

#include "engine/render/ParticleSystem.h"
#include "game/flow/BattleTypes.h"

// A sign in the world: a lit paper on a long thread. The player's own is gone when he walks into it, that of
// the story only pauses, and is drawn up while an elite or a boss fights: it would hang before his eyes.
class MapSceneSignTriggerHide : public Component {
    LAMPLIT_OBJECT(MapSceneSignTriggerHide, (Component), Obj_Effect, isMainSign)

public:
    Ref<SceneObject> Obj_Effect;  // what is seen of it
    bool isMainSign = false;
    int signIndex = 0;

    void OnCreated() override;
    void OnEnabled() override { Emit(true); }
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void Emit(bool on);
    std::vector<Ref<ParticleSystem>> sparks;
};
