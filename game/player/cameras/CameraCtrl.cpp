#include "game/player/cameras/CameraCtrl.h"

#include <algorithm>

#include "engine/object/SceneObject.h"

using namespace Engine;

constexpr float usualView = 45;

void CameraCtrl::OnCreated() {
    Instance = Ref<CameraCtrl>(this);
    baseCamera = sceneObject().GetComponent<Camera>();
    for (auto& camera : sceneObject().GetComponentsInChildren<Camera>(true))
        if (camera != baseCamera) stack.push_back(camera);
    Order();
}

void CameraCtrl::Order() {
    std::erase(stack, nullptr);
    int order = baseCamera->order;
    for (auto& camera : stack) {
        camera->overlay = true;
        camera->order = ++order;
    }
}

void CameraCtrl::AddCamera(const Ref<Camera>& camera, int index) {
    if (!Instance || !camera) return;
    RemoveCamera(camera);
    auto& stack = Instance->stack;
    stack.insert(stack.begin() + std::clamp(index, 0, int(stack.size())), camera);
    Instance->Order();
}

void CameraCtrl::RemoveCamera(const Ref<Camera>& camera) {
    if (Instance) std::erase(Instance->stack, camera);
}

void CameraCtrl::Reset() {
    if (!Instance) return;
    Instance->transform().rotation(Quaternion());
    Instance->baseCamera->fieldOfView = usualView;
}

void CameraCtrl::HideMainCamera() {
    if (Instance) Instance->sceneObject().SetActive(false);
}

void CameraCtrl::ShowMainCamera() {
    if (Instance) Instance->sceneObject().SetActive(true);
}

void CameraCtrl::SetBaseCameraRotate(const Transform& follow) {
    if (!Instance) return;
    Instance->transform().position(follow.position());
    Instance->transform().rotation(follow.rotation());
}
