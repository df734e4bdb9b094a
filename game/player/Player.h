#pragma once

#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "game/screens/IBattlePlayer.h"

// The player: a body that walks, runs, crouches and dodges, and eyes that look where a finger drags them.
// Everything reaches it through the battle screen.
class Player : public Component, public IBattlePlayer {
    LAMPLIT_OBJECT(Player, (Component), cameraRoot, evCamera, standHeight, squatHeight, rotateSpeed,
                   moveSmoothTime, dodgeTime, dodgeSpeed, walkAudioTime, runAudioTime, squatWalkAudioTime,
                   walkAudio)

public:
    static Ref<Player> player;  // absent outside levels

    Ref<Transform> cameraRoot;
    Ref<Camera> evCamera;
    float standHeight = 1.72f, squatHeight = 0.8f;  // of the eyes
    float rotateSpeed = 0.16f;                      // degrees for each pixel
    float moveSmoothTime = 0.1f;                    // seconds
    float dodgeTime = 0.25f, dodgeSpeed = 9;        // metres a second
    float walkAudioTime = 0.55f, runAudioTime = 0.34f, squatWalkAudioTime = 0.9f;
    std::vector<std::string> walkAudio;  // sounds of the feet

    bool canStand() const;

    Condition condition() const override;
    void Listen(Callback<PlayerStation> added, Callback<PlayerStation> removed) override;
    bool ContainStation(PlayerStation flag) const { return Has(station, flag); }
    void AddStation(PlayerStation flag);
    void RemoveStation(PlayerStation flag);

    void StartMove(EInputType) override;
    void Movement(Vector2 direction, EInputType) override;
    void StopMove() override;
    void StartRun() override;
    void StopRun() override;
    void StartRotate() override {}
    void Rotate(Vector2 pixels) override;
    void StopRotate() override {}
    void AttackBtnDown() override {}
    void AttackBtnUp() override {}
    void StandOrSquat() override;
    void Dodge() override;
    void WeaponQuickChange() override {}
    void UsePill() override {}
    void ExitHideProp() override {}

    void OnCreated() override;
    void OnFrame() override;

private:
    float MoveSpeed() const;
    void Footstep();
    void SetFieldOfView(float degrees);

    Ref<CharacterController> body;
    Vector2 direction;  // of the stick, while it is held
    Vector2 currentMoveInput, moveVelocity;
    Vector3 dodgeDir;
    float dodgeLeft = 0, stepTime = 0;
    bool moveInput = false;
    size_t audioIndex = 0;
    PlayerStation station{};
    Condition state;
    float moveSpeed = 2.6f, crouchMovek = 0.5f, runMoveK = 1.7f;
    Event<PlayerStation> onAdd, onRemove;
};
