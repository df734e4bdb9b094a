#include "framework/kit/EffectPlay.h"

#include "framework/core/AssetLoad.h"
#include "framework/core/TimeHelper.h"

namespace Module {

void TimeEffect::OnFrame() {
    runTime += TimeHelper::deltaTime();
    if (duation >= 0 && runTime >= duation) ObjectPool::ReturnToPool(this);
}

void EffectPlay::Play(const std::string& name, const Vector3& position, const Vector3& forward, float scale) {
    auto show = [=](const Ref<SceneObject>& effect) {
        if (!effect) return;
        auto& place = effect->transform();
        place.position(position);
        place.rotation(Quaternion::LookRotation(forward));
        place.localScale({scale, scale, scale});
        effect->SetActive(true);  // only now, so that nothing is born where it was last
    };
    AssetLoad::LoadSceneObject(GetPath(name), {}, show, PoolFlag::NotAutoActive);
}

}  // namespace Module
