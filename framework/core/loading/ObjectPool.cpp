/*
 * Keeps the instances of each template in one pool per path, all pools being listed in poolDic. A
 * request takes a free entry or has one created; HandOut then switches the object on, places it
 * and tells whoever asked, and TakeBack later marks it free and parks it below the root. An
 * entry's active flag means free to hand out, not switched on in the scene. A pool leaves poolDic
 * once it has no entries and nothing is being created.
 */
#include "framework/core/loading/ObjectPool.h"

#include <algorithm>
#include <map>

#include "engine/asset/Template.h"
#include "engine/object/World.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/waits/Voter.h"

namespace Module {

static std::map<std::string, Pin<ObjectPool>> poolDic;
static Ref<Transform> globalRoot;

// The root counts only for the call that creates the pool; later callers get the existing one with
// its first root.
Pin<ObjectPool> ObjectPool::GetPool(const std::string& path, const Ref<Transform>& root) {
    auto& pool = poolDic[path];
    if (!pool) pool = New<ObjectPool>(path, root);
    return pool;
}

Pin<ObjectPool> ObjectPool::Cache(const std::string& path, int count) {
    auto pool = GetPool(path, poolRoot());
    // Objects still being created count as present: for a count of 5 with 2 free and 1 on its way,
    // 2 more are made.
    int missing = count - pool->GetActivePoolCount() - pool->creating;
    if (missing > 0) pool->SetDefaultCountCallBack(missing, nullptr);
    return pool;
}

Ref<Transform> ObjectPool::poolRoot() {
    if (!globalRoot && !IsQuit)
        if (auto object = World::Find("GamePlay/PoolRoot")) globalRoot = object->transform();
    return globalRoot;
}

Ref<Transform> ObjectPool::parentRoot() const {
    return root ? root : poolRoot();
}

// The pointer goes into the vector and holds only until an entry is added or removed.
ObjectPool::PoolData* ObjectPool::Find(const SceneObject& object) {
    auto found = std::find_if(poolObject.begin(), poolObject.end(),
                              [&](auto& one) { return one.sceneObject.Raw() == &object; });
    return found == poolObject.end() ? nullptr : &*found;
}

// Destroyed objects are dropped first, so a free entry found here still has its object. The search
// runs from the back, which prefers the entry added last.
ObjectPool::PoolData* ObjectPool::FindFree() {
    DropDestroyed();
    auto found = std::find_if(poolObject.rbegin(), poolObject.rend(), [](auto& one) { return one.active; });
    return found == poolObject.rend() ? nullptr : &*found;
}

void ObjectPool::DropDestroyed() {
    std::erase_if(poolObject, [](auto& one) { return !one.sceneObject; });
}

// The creating count goes up before the request and down in its answer, also after a failure;
// meanwhile EndIfEmpty leaves the pool listed. The captured Pin keeps the pool alive until then,
// which the callers' lambdas with a bare this rely on.
void ObjectPool::Create(const Ref<Transform>& parent, Answer arrived) {
    creating++;
    AssetLoad::Instantiate(path, parent,
                           [self = Pin<ObjectPool>(this), arrived](const Ref<SceneObject>& object) {
                               self->creating--;
                               if (object) {
                                   self->source = Assets::GetAny(self->path);
                                   // Enters as taken, so nobody else can get it before the one it
                                   // was made for.
                                   self->poolObject.push_back({object, false});
                               }
                               arrived(object);
                           });
}

void ObjectPool::GetObject(const Ref<Transform>& parent, Answer callback, PoolFlag flag) {
    if (isLoading) {
        cacheAction.push_back({std::move(callback), parent, flag});
        return;
    }
    if (auto* free = Has(flag, PoolFlag::NotFromPool) ? nullptr : FindFree()) {
        // Marked as taken before the callback runs, so a callback that asks this pool again gets
        // another object. HandOut receives its own Ref because such a request may move the entries
        // and leave free dangling.
        free->active = false;
        HandOut(Ref(free->sceneObject), callback, parent, flag);
        return;
    }
    isLoading = true;
    Create(parent, [this, callback = std::move(callback), parent, flag](const Ref<SceneObject>& object) {
        isLoading = false;
        // Those who waited come first; one of them may start the next creation, for which the others wait
        // again.
        for (size_t count = cacheAction.size(); count > 0; count--) {
            auto next = std::move(cacheAction.front());
            cacheAction.pop_front();
            Guarded(path.c_str(), [&] { GetObject(next.parent, next.callback, next.flag); });
        }
        if (object)
            HandOut(object, callback, parent, flag);
        else if (callback)
            callback(nullptr);
    });
}

// The callback comes before OnGetObjectFromPool, so a component can already use what the callback
// set on it.
void ObjectPool::HandOut(const Ref<SceneObject>& object, const Answer& callback, const Ref<Transform>& parent,
                         PoolFlag flag) {
    if (!Has(flag, PoolFlag::NotAutoActive) && !object->activeInHierarchy()) object->SetActive(true);
    if (!Has(flag, PoolFlag::NotSetParent) && parent) {
        ExtendUtil::SetParentZero(object->transform(), parent);
        object->transform().siblingIndex(parent->childCount());  // it may have waited among them
    }
    if (callback) callback(object);
    // The callback may have destroyed the object. The first object handed out decides objectType
    // for the whole pool; once it is Plain, the component lookup is skipped.
    if (!object || objectType == ObjectType::Plain) return;
    auto pooled = object->GetComponent<IPoolObject>();
    objectType = pooled ? ObjectType::PoolObject : ObjectType::Plain;
    if (!pooled) return;
    pooled->pool(Pin<ObjectPool>(this));
    pooled->OnGetObjectFromPool();
}

// Creates nothing, and the object keeps the parent it waited under.
Ref<SceneObject> ObjectPool::GetObjectSync(PoolFlag flag) {
    auto* free = FindFree();
    if (!free) return nullptr;
    free->active = false;
    Ref<SceneObject> object = free->sceneObject;
    HandOut(object, nullptr, nullptr, flag | PoolFlag::NotSetParent);
    return object;
}

// Does not join the queue: without a free entry it gets the template and instantiates it within
// the call, even while GetObject waits for a creation.
Ref<SceneObject> ObjectPool::GetObjectNow(const Ref<Transform>& parent) {
    Ref<SceneObject> object;
    if (auto* free = FindFree()) {
        free->active = false;
        object = free->sceneObject;
    } else if (auto model = Assets::Get<Template>(path)) {
        source = model;
        object = model->Instantiate(parent ? &parent->sceneObject() : nullptr);
        poolObject.push_back({object, false});
    }
    if (object) HandOut(object, nullptr, parent, PoolFlag::None);
    return object;
}

// Each creation adds one vote, failed ones too, so a missing template cannot hold up the voter.
void ObjectPool::SetDefaultCountCallBack(int count, std::function<void()> callback) {
    auto voter = New<Voter>(count, std::move(callback));
    for (int i = 0; i < count; i++)
        Create(parentRoot(), [this, voter](const Ref<SceneObject>& object) {
            if (object) {
                // Create entered the object as taken; only this makes it free.
                if (auto* entry = Find(*object)) entry->active = true;
                object->SetActive(false);
            }
            voter->Add();
        });
}

// Without a root SetParentZero does nothing, and the object stays where it is, but free.
void ObjectPool::TakeBack(PoolData& entry, bool deactivate) {
    entry.active = true;
    Ref<SceneObject> object = entry.sceneObject;
    if (deactivate) object->SetActive(false);  // also below something hidden, which may come back
    ExtendUtil::SetParentZero(object->transform(), parentRoot());
}

// An object this pool does not hold is ignored, which lets ReturnToPool offer one to every pool.
void ObjectPool::ReturnObject(const Ref<SceneObject>& object, bool autoActive) {
    if (!object) return;
    if (auto* entry = Find(*object)) TakeBack(*entry, autoActive);
}

// ReturnToPool is called last, when the object is already free and parked.
void ObjectPool::ReturnObject(IPoolObject* object, bool autoActive) {
    Ref<Component> component(dynamic_cast<Component*>(object));
    if (!component) return;
    ReturnObject(Ref(component->sceneObject()), autoActive);
    object->ReturnToPool();
}

void ObjectPool::ReturnToPool(IPoolObject* object) {
    if (!object) return;
    if (auto pool = object->pool())
        pool->ReturnObject(object, true);
    else if (auto* component = dynamic_cast<Component*>(object))
        ReturnToPool(Ref(component->sceneObject()));
}

void ObjectPool::ReturnToPool(const Ref<SceneObject>& object) {
    if (!object) return;
    // Works on a copy because switching an object off can run code that adds or ends pools.
    auto pools = poolDic;
    for (auto& [path, pool] : pools) pool->ReturnObject(object, true);
}

void ObjectPool::RemoveObjectFromPool(const SceneObject& object) {
    for (auto& [path, pool] : poolDic) {
        auto* entry = pool->Find(object);
        if (!entry) continue;
        pool->poolObject.erase(pool->poolObject.begin() + (entry - pool->poolObject.data()));
        // The Pin keeps the pool alive while EndIfEmpty takes it out of poolDic. That invalidates
        // the loop's position, so the return has to follow.
        Pin<ObjectPool>(pool)->EndIfEmpty();
        return;
    }
}

void ObjectPool::EndIfEmpty() {
    if (!poolObject.empty() || creating > 0) return;
    source = nullptr;
    auto found = poolDic.find(path);
    // After a Clear another pool may stand under the same path; only this pool's own entry is
    // removed.
    if (found != poolDic.end() && found->second.Get() == this) poolDic.erase(found);
}

void ObjectPool::OnSceneChanged() {
    // EndIfEmpty erases from poolDic, so the loop needs a copy.
    auto pools = poolDic;
    for (auto& [path, pool] : pools) {
        pool->DropDestroyed();
        pool->EndIfEmpty();
    }
}

void ObjectPool::AddNewToPoolFromOutside(SceneObject& object) {
    poolObject.push_back({object, true});
    TakeBack(poolObject.back(), true);
}

int ObjectPool::GetActivePoolCount() {
    DropDestroyed();
    return int(std::count_if(poolObject.begin(), poolObject.end(), [](auto& one) { return one.active; }));
}

int ObjectPool::pools() {
    return int(poolDic.size());
}

void ObjectPool::Clear() {
    poolDic.clear();
    globalRoot = nullptr;
    IsQuit = false;
}

}  // namespace Module
