#pragma once

#include <map>

#include "engine/render/Camera.h"
#include "framework/core/run/MonoSingleton.h"

namespace Module {

class UIScrollBase;

enum class UI3DShowSourceType { Prop, Monster };

// What can be shown as a model in a screen: items, monsters.
class IModelObject {
public:
    virtual ~IModelObject() = default;
    virtual std::string modelName() const = 0;
    virtual void GetModel(
        std::function<void(const Ref<SceneObject>&)> callback) = 0;  // loaded at the first call
};

// Models in screens, with a camera and lights of their own. The key is mostly the name of the screen that
// shows one.
class UI3DShow : public MonoSingleton<UI3DShow> {
    LAMPLIT_OBJECT(UI3DShow, (MonoSingleton<UI3DShow>), camera, ShowLightCamera, propLight, monsterAtlasLight,
                   rotateSpeed)

public:
    Ref<Camera> camera;
    Ref<SceneObject> ShowLightCamera, propLight, monsterAtlasLight;
    float rotateSpeed = 5;

    static void OnShow(const std::string& key, const Ref<IModelObject>& model, UI3DShowSourceType sourceType);
    static void OnShow(const std::string& key, const Ref<IModelObject>& model, const Vector3& rotation);
    static void OnClose(const std::string& key);
    static void OnRotateModel(const std::string& key, Vector2 drag);
    static void TurnBy(UIScrollBase& pad, const std::string& key);  // by the finger that drags there

private:
    struct Shown {
        Ref<IModelObject> model;
        Ref<SceneObject> object;  // once it has arrived
    };
    void Show(const std::string& key, const Ref<IModelObject>& model, const Vector3& rotation);
    void Arrived(const std::string& key, const Ref<IModelObject>& model, const Ref<SceneObject>& object,
                 const Vector3& rotation);
    void Lights(bool screen, bool prop, bool monster);

    std::map<std::string, Shown> currModel;
    Ref<IModelObject> lastLoadModel;
};

}  // namespace Module
