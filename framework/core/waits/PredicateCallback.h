#pragma once

#include <functional>

#include "framework/core/values/Identity.h"

namespace Module {

// A call that runs in the frames in which its predicate holds. Kinds of their own derive from it.
class PredicateCallback : public Object {
public:
    // The entry of this id, whoever made it: absent when it is of another kind.
    template <class T>
    static Pin<T> GetCallback(const Identity& id, std::function<bool()> predicate,
                              std::function<void()> callback, bool autoRemove) {
        if (auto known = Find(id)) return known.As<T>();
        auto entry = New<T>();
        entry->OnCreat(id, std::move(predicate), std::move(callback), autoRemove);
        return entry;
    }
    static void Update();  // by SystemUpdate
    static void Clear();

    virtual void OnCreat(Identity id, std::function<bool()> predicate, std::function<void()> callback,
                         bool autoRemove);
    virtual void OnUpdate() {}
    virtual bool PredicateJudge() { return !predicate || predicate(); }
    virtual void CallBack() {
        if (callback) callback();
    }

private:
    static Pin<PredicateCallback> Find(const Identity& id);

    Identity id;
    std::function<bool()> predicate;
    std::function<void()> callback;
    bool autoRemove = true;
};

}  // namespace Module
