#pragma once

#include <deque>
#include <functional>

#include "engine/object/SceneObject.h"
#include "framework/core/loading/IPoolObject.h"
#include "framework/core/values/Flags.h"

namespace Engine {
class Asset;
}

namespace Module {

enum class PoolFlag { None = 0, NotFromPool = 1, NotAutoActive = 2, NotSetParent = 4 };
LAMPLIT_FLAGS(PoolFlag)

// The instances of one template, kept for reuse. Whoever takes one gives it back with ReturnToPool. Free ones
// wait, switched off, below the pool's root.
class ObjectPool : public Object {
public:
    using Answer = std::function<void(const Ref<SceneObject>&)>;  // absent when there is no such template

    static Pin<ObjectPool> GetPool(const std::string& path, const Ref<Transform>& root);
    // With so many made ahead of use. Who asks again, in each level, finds those that still wait.
    static Pin<ObjectPool> Cache(const std::string& path, int count);
    static void ReturnToPool(IPoolObject* object);
    static void ReturnToPool(const Ref<SceneObject>& object);
    static void RemoveObjectFromPool(const SceneObject& object);
    static void OnSceneChanged();  // drops what ended with a scene
    static Ref<Transform> poolRoot();
    static inline bool IsQuit = false;
    static void Clear();
    static int pools();

    ObjectPool(std::string path, const Ref<Transform>& root) : path(std::move(path)), root(root) {}
    const std::string path;
    Ref<Transform> parentRoot() const;

    // At once when one is free; otherwise one is made, one after another, and those who ask meanwhile wait.
    void GetObject(const Ref<Transform>& parent, Answer callback, PoolFlag flag = PoolFlag::None);
    // A free one where it is, or none.
    Ref<SceneObject> GetObjectSync(PoolFlag flag = PoolFlag::None);
    template <class T>
    Ref<T> GetObjectSync(PoolFlag flag = PoolFlag::None) {
        auto object = GetObjectSync(flag);
        return object ? object->GetComponent<T>() : Ref<T>();
    }
    // A free one or one made in the call, for what must stand at once. Absent when there is no such template.
    Ref<SceneObject> GetObjectNow(const Ref<Transform>& parent);
    void SetDefaultCountCallBack(int count, std::function<void()> callback);
    void ReturnObject(IPoolObject* object, bool autoActive);
    void ReturnObject(const Ref<SceneObject>& object, bool autoActive);
    void AddNewToPoolFromOutside(SceneObject& object);
    int GetActivePoolCount();  // free ones

private:
    struct PoolData {
        Ref<SceneObject> sceneObject;
        bool active;  // free to hand out
    };
    struct Request {
        Answer callback;
        Ref<Transform> parent;
        PoolFlag flag;
    };
    enum class ObjectType { UnKnow, Plain, PoolObject };

    PoolData* FindFree();
    PoolData* Find(const SceneObject& object);
    void Create(const Ref<Transform>& parent, Answer arrived);
    void HandOut(const Ref<SceneObject>& object, const Answer& callback, const Ref<Transform>& parent,
                 PoolFlag flag);
    void TakeBack(PoolData& entry, bool deactivate);
    void DropDestroyed();
    void EndIfEmpty();

    Ref<Transform> root;
    std::vector<PoolData> poolObject;
    std::deque<Request> cacheAction;
    bool isLoading = false;
    int creating = 0;  // on their way, also those made ahead of use
    ObjectType objectType = ObjectType::UnKnow;
    Pin<Asset> source;  // keeps the template loaded
};

}  // namespace Module
