#pragma once

#include "engine/render/Camera.h"
#include "engine/time/Method.h"
#include "engine/time/Tween.h"

class Player;
class Weapon;

// The rig that holds the player's eyes: once everything of the frame has moved, it goes to where the player
// wants to be looked from, a weapon's point or the body's in scenes.
class GameCameraCtrl : public Engine::Component {
    LAMPLIT_OBJECT(GameCameraCtrl, (Engine::Component), evCamera, effectCamera, fallValue, smoothTime)

public:
    // When the player has moved, before what the screen lays over the world.
    static constexpr int stepOrder = 5;

    Engine::Ref<Player> player;                // above it in the template
    Engine::Ref<Engine::Camera> evCamera;      // the world
    Engine::Ref<Engine::Camera> effectCamera;  // what is right before the eyes; stays when they close

    void OpenCamera() { evCamera->enabled(true); }
    void CloseCamera() { evCamera->enabled(false); }
    float fallValue = 10;  // degrees a second by which a recoil goes down again
    float smoothTime = 0.01f;
    void Glide(float seconds);                // from where the eyes are to where they are wanted
    void OnFire(Engine::Ref<Weapon> weapon);  // throws the view up by its recoilForce
    void Knock(const Engine::Vector3& from, float degrees);  // the head gives way to a blow from there

    Engine::Method OnHit(float duration);                        // the battle stands still for a moment
    Engine::Method ShakeCamera(float duration, float strength);  // one at a time

    void OnCreated() override;
    void OnAfterFrame() override;
    void OnDestroyed() override;

private:
    float Recoil();
    Engine::Vector3 evCameraPos, shakePos;
    bool isShake = false;
    float value = 0, targetValue = 0, yVelocity = 0;  // of the recoil, in degrees
    Engine::Vector3 knocked;
    Engine::Ref<Engine::Tween> knock;

    Engine::Vector3 glideFrom;
    Engine::Quaternion glideTurn;
    float glideTime = 0, glided = 0;
};
