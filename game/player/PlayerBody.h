#pragma once

#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/time/Method.h"
#include "engine/time/Tween.h"
#include "game/player/PlayerLife.h"
#include "game/player/body/Gait.h"
#include "game/player/body/PlayerPart.h"

class GameCameraCtrl;
class PlayerDodge;
class PlayerPush;
class Weapon;

// The player's body and eyes: it stands somewhere, walks, runs, crouches and looks around, as the battle
// screen asks. What it does besides is the business of Player.
class PlayerBody : public Component, public PlayerLife, public IBattlePlayer, public ITarget {
    LAMPLIT_OBJECT(PlayerBody, (Component, PlayerLife), evCamera, effectCamera, cameraRoot, standSensors,
                   crouchSensors, moveSmoothTime, rotateSmoothTime)

public:
    Ref<PlayerDodge> dodge;  // leaps out of a blow's way
    Ref<PlayerPush> push;    // is moved by others

    Ref<Camera> evCamera, effectCamera;  // of the world, and of what is close before the eyes
    Ref<GameCameraCtrl> cameraCtrl;      // carries them
    Ref<Transform> cameraFllowTrans;     // and follows this: a point of the weapon, or of the body in scenes
    Ref<Transform> cameraRoot;           // the height of the eyes, and their turn up and down
    Ref<CharacterController> characterController;
    Ref<SceneObject> standSensors, crouchSensors;  // what monsters see of it: one is active
    std::vector<Ref<PlayerSensorPoint>> standSensorPoints, crouchSensorPoints;  // below them
    std::vector<Ref<PlayerPart>> PlayerParts;  // what they hit: the body, then decoys
    Ref<Weapon> currentWeapon;                 // in its hands, and sways with it

    bool isMoving = false, isRotate = false;
    bool isSquat = false, IsRun = false, canStand = true;
    bool inTimeline = false;  // a scene has it: nothing else takes effect
    float moveMul = 1;
    float moveSmoothTime = 0.1f, rotateSmoothTime = 0.2f;

    bool InScene() const;
    float currentSpeed() const { return Vector2{gone.x, gone.z}.Length(); }
    float AlarmTimeAdd() const { return isSquat ? crouchAlarmTime : 0; }
    const std::vector<Ref<PlayerSensorPoint>>& CheckPoins() const {
        return isSquat ? crouchSensorPoints : standSensorPoints;
    }
    Vector3 chasePoint() const { return transform().position(); }  // where monsters go
    Vector3 CenterPostion() const { return transform().position() + characterController->center; }
    float AsideOfLook(const Vector3& place) const;  // degrees from where he looks
    bool HasBehind(const Vector3& place) const { return AsideOfLook(place) > 90; }
    Vector2 stickWay() const { return moveInput ? stick : Vector2(); }
    Vector2 wantedWay() const;                              // where the stick points, or the body still goes
    const Vector3& lastFooting() const { return footing; }  // where it stood last, alive
    Ref<Gait> gait() const { return sceneObject().GetComponent<Gait>(); }

    void PutAt(const Transform& place);
    void Squat(bool down);
    void Turn(Vector2 degrees);  // right and up
    void LevelView();
    void DoEvCamFov(float target, float seconds);
    void OpenPlayerCamera();  // closed while a screen covers the world
    void ClosePlayerCamera();

    void StartMove(EInputType) override;
    void Movement(Vector2 direction, EInputType) override { stick = direction; }
    void StopMove() override;
    void StartRun() override;
    void StopRun() override;
    void StartRotate() override { rotateInput = true; }
    void Rotate(Vector2 pixels) override;
    void StopRotate() override { rotateInput = false; }

    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return CenterPostion(); }
    bool isVisiable() const override { return true; }

    void OnCreated() override;
    void OnAfterFrame() override;

protected:
    bool NotRun() const;
    void MakeNoise();  // for monsters' ears
    void Walk(float seconds);
    void Look(float seconds);
    void UpdateGyro(float seconds);

private:
    bool NotMove() const;
    float MoveSpeed() const;
    Gait::Pace StepPace() const;
    void Tread(bool wasGrounded, float seconds);

    Ref<Tween> fovTween;
    bool moveInput = false, rotateInput = false;  // a finger is on it
    Vector2 stick, draggedLook;
    Vector2 currentMoveInput, moveValocity, currentRotateInput, rotateValocity;
    float speed = 0, speedChange = 0, falling = 0;
    Vector3 moveDir, gone;  // metres a second: wanted over the ground, and truly done
    Vector3 footing;
};
