#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/SceneObject.h"

namespace Engine {

// A set of root objects that come and go together.
class Scene {
public:
    explicit Scene(std::string name) : name(std::move(name)) {}
    const std::string name;
    const std::vector<Pin<SceneObject>>& roots() const { return objects; }

private:
    friend class SceneObject;
    friend class Transform;
    friend class World;
    std::vector<Pin<SceneObject>> objects;
};

// All loaded scenes, and the steps of their components.
class World {
public:
    // Scenes. One of them is active: it receives new objects. The kept scene outlives all loads.
    static Scene& AddScene(const std::string& name);
    static void RemoveScene(const std::string& name);  // destroys its objects at once
    static Scene* FindScene(const std::string& name);
    static Scene& activeScene();
    static void activeScene(Scene& scene);
    static const std::vector<std::unique_ptr<Scene>>& scenes();
    static void MoveToScene(SceneObject& rootObject, Scene& scene);
    // Survives scene loads from now on; a child is taken out of its parent first.
    static void Keep(SceneObject& object);
    static bool isKept(const Scene& scene);

    // By path from a root, "Court/Lantern"; active objects only.
    static Ref<SceneObject> Find(std::string_view path);
    // Active objects only. Absent when there is none.
    template <class T>
    static Ref<T> FindComponent() {
        for (auto& scene : scenes())
            for (auto& root : scene->roots())
                if (root->activeInHierarchy())
                    if (auto found = root->GetComponentInChildren<T>()) return found;
        return {};
    }

    // Absent at once; its last calls (disabled, destroyed) and the end of its memory come at the end of the
    // frame.
    static void Destroy(Object& objectOrComponent);
    static void Destroy(Object& objectOrComponent, float delaySeconds);
    static void DestroyNow(Object& objectOrComponent);

    // A copy of a live object with all below it; references inside the copy point into the copy.
    static SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);

    // Called by the frame, and by nothing else.
    static void RunPhysicsSteps();
    static void RunFrameSteps();
    static void RunAfterFrameSteps();
    static void EndFrame(float scaledSeconds);
    static void Notify(const std::function<void(Component&)>& notice);  // application pause, focus, quit
    static void Clear();                                                // everything, kept objects too

    static int liveObjects();

private:
    friend class SceneObject;
    friend class Component;
    static void Enter(Component& component);
    static void Leave(Component& component);
    static void StartPending();
    static void RunSteps(int kind, void (Component::*step)());
    static void End(SceneObject& object);
    static void EndComponent(Component& component);
    static void MarkAbsent(SceneObject& object);
    static void Born();
};

}  // namespace Engine
