/*
 * Loads an effect, shows it and ends it. The overloads of Play lead to the last one, which hands
 * out the handle at once and shows the effect when it has been loaded. From then on the effect's
 * frames call Advance, which counts the time and stops the play once it is complete, by its mark
 * or by its listener.
 */
#include "framework/kit/EffectPlay.h"

#include "framework/core/loading/AssetLoad.h"

namespace Module {

Pin<EffectPlay> EffectPlay::Play(const std::string& name, const Ref<Transform>& parent, Answer callback) {
    return Play(name, parent, 1, std::move(callback));
}
Pin<EffectPlay> EffectPlay::Play(const std::string& name, const Ref<Transform>& parent, float scale,
                                 Answer callback) {
    Vector3 pos = parent ? parent->position() : Vector3(), dir = parent ? parent->eulerAngles() : Vector3();
    return Play(name, parent, pos, dir, scale, std::move(callback));
}
Pin<EffectPlay> EffectPlay::Play(const std::string& name, const Vector3& pos, const Vector3& dir,
                                 Answer callback) {
    return Play(name, nullptr, pos, dir, 1, std::move(callback));
}
Pin<EffectPlay> EffectPlay::Play(const std::string& name, const Vector3& pos, const Vector3& dir, float scale,
                                 Answer callback) {
    return Play(name, nullptr, pos, dir, scale, std::move(callback));
}

Pin<EffectPlay> EffectPlay::Play(const std::string& name, const Ref<Transform>& parent, const Vector3& pos,
                                 const Vector3& dir, float scale, Answer callback) {
    auto play = New<EffectPlay>();
    // Remembered now, so that a parent lost during loading is told apart from none at all.
    bool isAttached = parent.Handle();
    auto isGone = [=] { return isAttached && !(parent && parent->sceneObject().activeInHierarchy()); };
    if (isGone()) return play;
    auto show = [=](const Ref<EffectBase>& effect) {
        if (!effect) return;
        // Asked again on arrival: the parent may have gone or the play been stopped meanwhile, and
        // then the effect goes straight back.
        if (isGone() || play->isComplete()) return ObjectPool::ReturnToPool(effect.Get());
        auto& place = effect->transform();
        effect->play = play;
        play->onLoadFinish(effect);
        place.position(pos);
        place.eulerAngles(dir);
        if (scale != 1) place.localScale({scale, scale, scale});
        effect->sceneObject().SetActive(true);  // only now, so that nothing is born where it was last
        play->Begin(*effect);
        if (callback) callback(effect);
    };
    AssetLoad::LoadSceneObject<EffectBase>(GetPath(name), parent, show, PoolFlag::NotAutoActive);
    return play;
}

void EffectPlay::Begin(EffectBase& shown) {
    effect = shown;
    shown.StartFirst();
    onStart();
    // A listener of onStart may have ended the play already.
    if (!isComplete()) shown.Restart();
}

float EffectPlay::FrameTime() const {
    return ignoreTimeScale ? effect->GetUnscaleDelatime(ignorePause) : effect->GetDelatime(ignorePause);
}

void EffectPlay::Advance() {
    if (!isComplete()) {
        runTime += FrameTime();
        effect->Simulate(runTime);
        onUpdate(runTime);
    }
    if (!isComplete()) return;
    // Stop returns early while the mark is set; without this, onComplete would stay silent and the
    // effect would not go back.
    Reset();
    Stop(true);
}

void EffectPlay::Reset() {
    m_isComplete = false;
    runTime = 0;
}

// One that hasn't come yet will not be seen any more.
void EffectPlay::Stop(bool returnToPool) {
    if (m_isComplete) return;
    // Marked before the listeners run, so that one that calls Stop again changes nothing.
    m_isComplete = true;
    std::exchange(onComplete, {})();
    onStart.Clear();
    if (!effect) return;
    // Both links are cut before the return, so that the pooled effect no longer drives this play.
    // The caller must hold the play, as the effect's hold on it ends here.
    auto shown = std::exchange(effect, nullptr);
    shown->play = nullptr;
    if (returnToPool) ObjectPool::ReturnToPool(shown.Get());
}

}  // namespace Module
