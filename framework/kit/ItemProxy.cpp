#include "framework/kit/ItemProxy.h"

#include "engine/object/World.h"
#include "engine/render/MeshRenderer.h"
#include "framework/core/loading/AssetLoad.h"

namespace Module {

void ItemProxy::OnStart() {
    if (auto plain = sceneObject().GetComponent<MeshRenderer>())
        plain->onVisible.Add({this, &ItemProxy::Seen});
}

void ItemProxy::Seen(bool visible) {
    if (visible && !IsDestroyed()) LoadPrefab(true);
}

// The plain one stays until the other is there, and when there is none.
void ItemProxy::LoadPrefab(bool destroy) {
    if (isLoading || transform().childCount()) return;
    isLoading = true;
    AssetLoad::Instantiate(lodPath, transform(), [=, self = Ref(*this)](const Ref<SceneObject>& model) {
        if (!self || !model) return;
        self->isLoading = false;
        model->transform().position(self->transform().position());
        model->transform().rotation(self->transform().rotation());
        if (!destroy) return;
        if (auto plain = self->sceneObject().GetComponent<MeshRenderer>()) AssetLoad::Destroy(*plain);
        World::Destroy(*self);
    });
}

}  // namespace Module
