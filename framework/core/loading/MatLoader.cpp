/*
 * Fetches a MatLoader asset by name and passes on only the material it holds. A failed load
 * reaches the callback as a null material.
 */
#include "framework/core/loading/MatLoader.h"

#include "framework/core/loading/AssetLoad.h"

namespace Module {

void MatLoader::LoadMaterial(const std::string& name, std::function<void(const Pin<Material>&)> callback) {
    AssetLoad::LoadAsset<MatLoader>(AssetLoad::GetFolderFilePath(name + ".asset", AssetFolderType::Material),
                                    [callback = std::move(callback)](auto& loader) {
                                        if (callback) callback(loader ? loader->material : nullptr);
                                    });
}

}  // namespace Module
