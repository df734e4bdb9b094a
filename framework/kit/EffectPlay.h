#pragma once

#include "framework/core/values/Identity.h"
#include "framework/core/waits/IProcess.h"
#include "framework/kit/EffectBase.h"

namespace Module {

// Shows an effect of Effect/Prefabs, and is the handle of it:
//     EffectPlay::Play("Fu_hit", point, Quaternion::LookRotation(normal).EulerAngles());
// It comes a little later, and goes back to its pool when its time is over.
class EffectPlay : public Object, public IProcess, public Identify<> {
public:
    using Answer = std::function<void(const Ref<EffectBase>&)>;  // once it stands there and runs

    static std::string GetPath(const std::string& name) { return "Effect/Prefabs/" + name + ".prefab"; }

    // Attached to the parent, where that is; nothing while the parent is switched off.
    static Pin<EffectPlay> Play(const std::string& name, const Ref<Transform>& parent, Answer callback = {});
    static Pin<EffectPlay> Play(const std::string& name, const Ref<Transform>& parent, float scale,
                                Answer callback = {});
    // In the world. `dir` are Euler angles.
    static Pin<EffectPlay> Play(const std::string& name, const Vector3& pos, const Vector3& dir,
                                Answer callback = {});
    static Pin<EffectPlay> Play(const std::string& name, const Vector3& pos, const Vector3& dir, float scale,
                                Answer callback = {});
    static Pin<EffectPlay> Play(const std::string& name, const Ref<Transform>& parent, const Vector3& pos,
                                const Vector3& dir, float scale, Answer callback = {});

    Ref<EffectBase> effect;  // absent until it comes
    Event<> onStart, onComplete;
    Event<const Ref<EffectBase>&> onLoadFinish;
    Event<float> onUpdate;  // with the seconds that it has run
    EffectPlay& OnStart(Callback<> call) { return onStart.Add(std::move(call)), *this; }
    EffectPlay& OnComplete(Callback<> call) { return onComplete.Add(std::move(call)), *this; }
    EffectPlay& OnLoadFinish(Callback<const Ref<EffectBase>&> call) {
        return onLoadFinish.Add(std::move(call)), *this;
    }

    EffectPlay& SetUpdate(bool ignoreTimeScale) { return this->ignoreTimeScale = ignoreTimeScale, *this; }
    EffectPlay& SetIgnorePause(bool ignorePause) { return this->ignorePause = ignorePause, *this; }
    EffectPlay& SetComplete(bool complete) { return m_isComplete = complete, *this; }
    EffectPlay& SetID(const Identity& id) { return _ID = id, *this; }
    Identity ID() const override { return _ID; }
    void SetListener(std::function<bool()> listen) override { listener = std::move(listen); }
    bool isComplete() const override { return m_isComplete || (listener && listener()); }
    bool isActive() const { return bool(effect); }

    void Stop(bool returnToPool);
    void Reset();

    float FrameTime() const;  // of the effect, as this play measures it

private:
    friend class EffectBase;
    void Begin(EffectBase& effect);
    void Advance();  // each frame of the effect

    Identity _ID;
    std::function<bool()> listener;
    bool m_isComplete = false, ignoreTimeScale = false, ignorePause = false;
    float runTime = 0;
};

}  // namespace Module
