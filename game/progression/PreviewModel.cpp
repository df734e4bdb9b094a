#include "game/progression/PreviewModel.h"

#include "framework/core/AssetLoad.h"
#include "framework/ui/UICommpont.h"

using namespace Module;

void PreviewModel::Get(const std::string& address, const Pin<Object>& owner, Answer callback) {
    if (object) return callback(object);
    if (isLoading) return waiting.push_back(std::move(callback));
    isLoading = true;
    auto arrived = [this, owner, callback = std::move(callback)](const Ref<SceneObject>& made) {
        object = made;
        isLoading = false;
        for (auto& one : std::exchange(waiting, {})) one(made);
        callback(made);
    };
    AssetLoad::Instantiate(address, UICommpont::creatPoint3D(), arrived);
}
