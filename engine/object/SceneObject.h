#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Classes.h"
#include "engine/object/Transform.h"

namespace Engine {

class Scene;

// A named thing in a scene: a Transform, components and children. Made by Create or from a template; ended by
// World::Destroy.
class SceneObject final : public Object {
public:
    const char* ClassName() const override { return "SceneObject"; }

    // Below the parent, or at the root of the active scene. Another kind of Transform may be asked for.
    template <class TransformClass = Transform>
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr, bool active = true) {
        return CreateWith(Pin<Transform>(new TransformClass), std::move(name), parent, active);
    }
    static SceneObject& CreateWith(Pin<Transform> transform, std::string name, SceneObject* parent,
                                   bool active = true);

    std::string name;
    std::string tag;
    int layer = 0;
    bool isStatic = false;  // never moves: drawing and physics may merge it

    Transform& transform() const { return *placement; }
    SceneObject* parent() const { return above.Get(); }
    const std::vector<Pin<SceneObject>>& children() const { return below; }
    // "Court/Lantern/Flame"
    std::string Path() const;

    bool activeSelf() const { return wanted; }
    bool activeInHierarchy() const { return active; }
    void SetActive(bool value);

    template <class T>
    T& AddComponent() {
        return static_cast<T&>(Attach(Pin<Component>(new T), StepsOf<T>(), T::stepOrder));
    }
    // By the name of a known class; null, and a line in the log, when there is none.
    Component* AddComponent(const std::string& className);

    // T may also be an interface that components implement. Absent when there is none.
    template <class T>
    Ref<T> GetComponent() const {
        for (auto& component : parts)
            if (!component->IsDestroyed())
                if (auto* found = dynamic_cast<T*>(component.Get())) return Ref<T>(found);
        return {};
    }
    // This object first, then depth first in the order of children.
    template <class T>
    Ref<T> GetComponentInChildren(bool includeInactive = false) const {
        if (!IsThere(includeInactive)) return {};
        if (auto own = GetComponent<T>()) return own;
        for (auto& child : below)
            if (auto found = child->template GetComponentInChildren<T>(includeInactive)) return found;
        return {};
    }
    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(bool includeInactive = false) const {
        std::vector<Ref<T>> found;
        Collect(found, includeInactive);
        return found;
    }
    template <class T>
    Ref<T> GetComponentInParent() const {
        for (const SceneObject* object = this; object; object = object->parent())
            if (auto found = object->GetComponent<T>()) return found;
        return {};
    }
    bool IsPartOf(const SceneObject& whole) const {  // or is it
        const SceneObject* object = this;
        while (object && object != &whole) object = object->parent();
        return object;
    }
    const std::vector<Pin<Component>>& components() const { return parts; }

    // Visits this object and those below; visit returns false to stop.
    bool Walk(const std::function<bool(SceneObject&)>& visit, bool includeInactive);
    // Calls a described operation on every component that has it.
    bool SendMessage(const std::string& operation, const Json& arguments = Json::array());

    Scene* scene() const;

private:
    friend class Component;
    friend class Transform;
    friend class World;
    friend class Scene;
    explicit SceneObject(std::string name) : name(std::move(name)) {}
    ~SceneObject() override;

    Component& Attach(Pin<Component> component, unsigned steps, int order);
    void Refresh(Component& component);  // enables or disables it as it now should be
    void Propagate(bool parentActive);
    void SetParent(SceneObject* parent);
    Pin<SceneObject> Detach();
    bool IsThere(bool includeInactive) const { return !IsDestroyed() && (includeInactive || active); }

    template <class T>
    void Collect(std::vector<Ref<T>>& found, bool includeInactive) const {
        if (!IsThere(includeInactive)) return;
        for (auto& component : parts)
            if (!component->IsDestroyed())
                if (auto* one = dynamic_cast<T*>(component.Get())) found.push_back(Ref<T>(one));
        for (auto& child : below) child->Collect(found, includeInactive);
    }

    Pin<Transform> placement;
    std::vector<Pin<Component>> parts;
    std::vector<Pin<SceneObject>> below;
    Ref<SceneObject> above;
    Scene* home = nullptr;  // of a root object
    bool wanted = true, active = false;
};

}  // namespace Engine
