#pragma once

#include "engine/object/Describe.h"
#include "engine/object/Object.h"

namespace Engine {

class SceneObject;
class Transform;
class Collider;
struct Contact;

// What gives a scene object its behaviour. All operations below are called by the stage; a component names
// only those it needs. Created runs once, at the first activation; Start before the first frame step.
//
// A class may say `static constexpr int stepOrder = …`: lower ones start and step earlier within a frame
// (default 0).
class Component : public Object {
    LAMPLIT_OBJECT(Component, ())

public:
    static constexpr int stepOrder = 0;

    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStart() {}
    virtual void OnFrame() {}
    virtual void OnAfterFrame() {}
    virtual void OnPhysicsStep() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}

    virtual void OnTriggerEnter(Collider& other) {}
    virtual void OnTriggerExit(Collider& other) {}
    virtual void OnContact(const Contact& contact) {}

    virtual void OnApplicationPause(bool paused) {}
    virtual void OnApplicationFocus(bool focused) {}
    virtual void OnApplicationQuit() {}

    // Its object, whose memory stands as long as the component's.
    SceneObject& sceneObject() const { return *owner; }
    Transform& transform() const;

    bool enabled() const { return wanted; }
    void enabled(bool value);
    bool isActiveAndEnabled() const { return live; }

private:
    friend class SceneObject;
    friend class World;

    SceneObject* owner = nullptr;
    Pin<SceneObject> keepsOwner;  // but for the Transform, which its object keeps
    bool wanted = true;           // the own switch
    bool created = false, live = false, started = false;
    unsigned steps = 0;
    int order = 0;
};

}  // namespace Engine
