/*
 * Starts one load for all who ask before the model arrives, then answers them in the order they
 * asked.
 */
#include "game/progression/PreviewModel.h"

#include "framework/core/loading/AssetLoad.h"
#include "framework/ui/UICommpont.h"

using namespace Module;

void PreviewModel::Get(const std::string& address, const Pin<Object>& owner, Answer callback) {
    if (object) return callback(object);
    waiting.push_back(std::move(callback));
    if (waiting.size() > 1) return;
    auto arrived = [this, owner](const Ref<SceneObject>& made) {
        object = made;
        // The list is emptied before the answers run, so a callback may call Get again.
        for (auto& answer : std::exchange(waiting, {})) Guarded("preview", [&] { answer(made); });
    };
    AssetLoad::Instantiate(address, UICommpont::creatPoint3D(), arrived);
}
