#pragma once

#include "engine/render/Camera.h"

// Stands on the camera that sees the world, and orders those that draw over its picture: the player's hands,
// and what a scene brings along.
//     CameraCtrl::AddCamera(sceneCamera, 0);
class CameraCtrl : public Engine::Component {
    LAMPLIT_OBJECT(CameraCtrl, (Engine::Component))

public:
    static inline Engine::Ref<CameraCtrl> Instance;  // absent while there is no world to see
    Engine::Ref<Engine::Camera> baseCamera;

    static void AddCamera(const Engine::Ref<Engine::Camera>& camera, int index);
    static void RemoveCamera(const Engine::Ref<Engine::Camera>& camera);
    static void Reset();
    static void HideMainCamera();
    static void ShowMainCamera();
    static void SetBaseCameraRotate(const Engine::Transform& follow);

    void OnCreated() override;

private:
    void Order();
    std::vector<Engine::Ref<Engine::Camera>> stack;  // the first is drawn first
};
