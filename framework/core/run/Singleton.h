#pragma once

#include "engine/object/Object.h"
#include "framework/core/run/EndOfRun.h"

namespace Module {
using namespace Engine;

// A service that exists once, from its first use on: class DataMgr : public Singleton<DataMgr>.
template <class T>
class Singleton : public Object {
public:
    static T& Instance() {
        if (!instance) {
            instance = New<T>();
            EndOfRun::Add([] {
                if (instance) instance->Dispose();
                instance = nullptr;
            });
        }
        return *instance;
    }
    // The next use makes a new one.
    virtual void Dispose() { instance = nullptr; }

private:
    static inline Pin<T> instance;
};

}  // namespace Module
