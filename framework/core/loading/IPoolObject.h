#pragma once

#include "engine/object/Object.h"

namespace Module {
using namespace Engine;
class ObjectPool;

// A component that wants to know when its object is handed out by a pool and when it is taken back:
// class Bullet : public Component, public IPoolObject.
class IPoolObject {
public:
    virtual ~IPoolObject() = default;
    virtual void ReturnToPool() {}         // after it went back
    virtual void OnGetObjectFromPool() {}  // after it was handed out

    const Pin<ObjectPool>& pool() const { return home; }  // that handed it out
    void pool(Pin<ObjectPool> value) { home = std::move(value); }

private:
    Pin<ObjectPool> home;
};

}  // namespace Module
