#pragma once

#include "engine/asset/Assets.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/settings/ConstKey.h"

namespace Module {

// The one way to assets and to objects made from templates. Addresses are paths below the bundles' folder
// with their ending, "Effect/Prefabs/Spark.prefab". Everything asked for is answered in a later frame, also
// when it failed.
class AssetLoad {
public:
    using AssetFolderType = Module::AssetFolderType;

    // handle->Result<TextAsset>() is absent after a failure. Who loads also releases.
    static AssetHandle PreloadAsset(const std::string& path,
                                    std::function<void(const AssetHandle&)> callback = nullptr);
    // The asset itself, absent after a failure. It stays loaded while somebody keeps it.
    //     AssetLoad::LoadAsset<CupSO>(path, [](const Pin<CupSO>& game) { … });
    template <class T>
    static void LoadAsset(const std::string& path,
                          std::function<void(const std::type_identity_t<Pin<T>>&)> callback) {
        PreloadAsset(path, [callback = std::move(callback)](const AssetHandle& handle) {
            auto asset = handle->Result<T>();
            Release(handle);
            callback(asset);
        });
    }
    // A new instance that belongs to no pool. None when its parent ended meanwhile.
    static void Instantiate(const std::string& path, const Ref<Transform>& parent,
                            std::function<void(const Ref<SceneObject>&)> callback);

    // An instance from the template's pool, answered at once when one is free: the usual way.
    //     AssetLoad::LoadSceneObject<Effect>(path, transform(), [](Ref<Effect> effect) { … });
    template <class T = SceneObject>
    static Pin<ObjectPool> LoadSceneObject(
        const std::string& path, const Ref<Transform>& parent,
        std::function<void(const std::type_identity_t<Ref<T>>&)> callback = nullptr,
        PoolFlag flag = PoolFlag::None) {
        auto pool = ObjectPool::GetPool(path, parent);
        pool->GetObject(
            parent,
            [callback = std::move(callback)](const Ref<SceneObject>& object) {
                if (!callback) return;
                if constexpr (std::is_same_v<T, SceneObject>)
                    callback(object);
                else
                    callback(object ? object->GetComponent<T>() : Ref<T>());
            },
            flag);
        return pool;
    }
    static Pin<ObjectPool> GetPool(const std::string& path, const Ref<Transform>& parent) {
        return ObjectPool::GetPool(path, parent);
    }

    static void Release(const std::string& path);  // the latest load of it
    static void Release(const AssetHandle& handle);
    // Of objects made from templates: they leave their pool.
    static void Destroy(Object& object);
    static void DestroyImmediate(SceneObject& object);

    // The address in full, as the lists of a build name it: "Assets/Bundles/UI/MainUI.prefab".
    static std::string GetAssetsPath(const std::string& path) {
        return "Assets/" + GetFolderFilePath(path, AssetFolderType::Bundle);
    }
    static std::string GetFolderFilePath(const std::string& name, AssetFolderType type) {
        return ConstKey::GetFolder(type) + "/" + name;
    }
    static void Clear();
};

}  // namespace Module
