#pragma once

#include "engine/render/Camera.h"

namespace Module {
using namespace Engine;

// Something that plays once and tells its end.
class IOpeningTimeline {
public:
    virtual ~IOpeningTimeline() = default;
    virtual void Play(std::function<void()> callBack) = 0;
};

// What the menu's scene holds for its screens.
class UISceneCtrl : public Component {
    LAMPLIT_OBJECT(UISceneCtrl, (Component), sceneCamera, timeline, cameraData)

public:
    static inline Ref<UISceneCtrl> Instance;

    Ref<Camera> sceneCamera;
    Ref<IOpeningTimeline> timeline;
    Ref<SceneObject> cameraData;

    void PlayTimeline(std::function<void()> callBack) { timeline->Play(std::move(callBack)); }
    void OnCreated() override { Instance = Ref<UISceneCtrl>(this); }
};

}  // namespace Module
