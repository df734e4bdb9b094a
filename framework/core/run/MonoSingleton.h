#pragma once

#include "engine/object/World.h"

namespace Module {
using namespace Engine;

// A service that is a component of some scene: class UI3DShow : public MonoSingleton<UI3DShow>.
template <class T>
class MonoSingleton : public Component {
    LAMPLIT_OBJECT(MonoSingleton, (Component))

public:
    // Looked for among the active objects while none is known. Absent when no loaded scene has one.
    static Ref<T> Instance() {
        if (!instance) instance = World::FindComponent<T>();
        return instance;
    }
    virtual void Init() {}

    // Asked for before it was created: others already rely on it, so it stays.
    void OnCreated() override {
        if (instance) World::Keep(sceneObject());
    }
    void OnApplicationQuit() override { instance = nullptr; }

private:
    static inline Ref<T> instance;
};

}  // namespace Module
