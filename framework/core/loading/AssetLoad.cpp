/*
 * Loads assets by path, makes scene objects from templates and ends objects again. PreloadAsset
 * keeps its handle in a table so that it can be released by path later, while Instantiate holds
 * its handle just long enough to make the object. Scene objects leave the pool before they are
 * destroyed.
 */
#include "framework/core/loading/AssetLoad.h"

#include <unordered_map>

#include "engine/asset/Template.h"

namespace Module {

static std::unordered_map<std::string, AssetHandle> assetCache;  // the latest handle of each path

AssetHandle AssetLoad::PreloadAsset(const std::string& path,
                                    std::function<void(const AssetHandle&)> callback) {
    // Loading a path again replaces its entry, so a release by path reaches the latest handle
    // alone.
    return assetCache[path] = Assets::Load(path, std::move(callback));
}

void AssetLoad::Instantiate(const std::string& path, const Ref<Transform>& parent,
                            std::function<void(const Ref<SceneObject>&)> callback) {
    Assets::Load(path, [parent, callback = std::move(callback)](const AssetHandle& handle) {
        Ref<SceneObject> object;
        // Guarded, so that a failure still leads to the release and the callback below, which then
        // gets an empty object.
        Guarded(handle->address.c_str(), [&] {
            // A handle whose object is gone means that the parent ended during the load, and
            // nothing is made. A Ref that never had a parent passes, and the object is made
            // without one.
            bool parentEnded = parent.Handle() && !parent;  // and nothing shall live without it
            if (auto model = parentEnded ? nullptr : handle->Result<Template>())
                object = model->Instantiate(parent ? &parent->sceneObject() : nullptr);
        });
        handle->Release();
        if (callback) callback(object);
    });
}

void AssetLoad::Release(const std::string& path) {
    auto found = assetCache.find(path);
    if (found != assetCache.end()) Release(found->second);
}

void AssetLoad::Release(const AssetHandle& handle) {
    // A release by path leaves the entry in the table, so the same handle can come here again;
    // hence the check.
    if (handle && handle->isValid()) handle->Release();
}

void AssetLoad::Destroy(Object& object) {
    // Done first, so that the pool doesn't keep an object that is about to end.
    if (auto* sceneObject = dynamic_cast<SceneObject*>(&object))
        ObjectPool::RemoveObjectFromPool(*sceneObject);
    if (!dynamic_cast<Asset*>(&object)) World::Destroy(object);  // an asset ends with its last use
}

void AssetLoad::DestroyImmediate(SceneObject& object) {
    ObjectPool::RemoveObjectFromPool(object);
    World::DestroyNow(object);
}

void AssetLoad::Clear() {
    assetCache.clear();
}

}  // namespace Module
