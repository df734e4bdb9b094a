/*
 * Loads a MatLoader asset from the material folder and hands the material it holds to the
 * callback, or null when the result is no MatLoader.
 */
#include "framework/core/MatLoader.h"

#include "framework/core/AssetLoad.h"

namespace Module {

void MatLoader::LoadMaterial(const std::string& name, std::function<void(const Pin<Material>&)> callback) {
    AssetLoad::PreloadAsset(AssetLoad::GetFolderFilePath(name + ".asset", AssetFolderType::Material),
                            [callback = std::move(callback)](const AssetHandle& handle) {
                                auto loader = handle->Result<MatLoader>();
                                if (callback) callback(loader ? loader->material : nullptr);
                                // Released after the callback, so that the asset is still held
                                // while the callback runs.
                                AssetLoad::Release(handle);
                            });
}

}  // namespace Module
