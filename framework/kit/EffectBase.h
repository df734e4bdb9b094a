#pragma once

#include "engine/render/ParticleSystem.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/space/LineTrack.h"
#include "framework/kit/AgentObject.h"

namespace Module {

class EffectPlay;

// Root of an effect's template. It runs in the game's time, times its own scale, as long as its play lasts.
class EffectBase : public Component, public IPoolObject, public ITimeCtrl {
    LAMPLIT_OBJECT(EffectBase, (Component))

public:
    Pin<EffectPlay> play;  // that shows it just now

    virtual void StartFirst() {}
    virtual void Restart() {}
    virtual void Pause() {}
    virtual void Stop() {}
    virtual void Simulate(float time) {}  // seconds since its start

    float timeScale() const override { return _timeScale; }
    float GetUnscaleDelatime(bool ignorePause) const override;
    float GetDelatime(bool ignorePause) const override;
    void SetTimescale(float scale) override { _timeScale = scale; }
    Tween& SetTimescale(float scale, float time) override;

    void OnFrame() override;
    void OnDestroyed() override;

private:
    float _timeScale = 1;
};

// Until somebody stops it.
class NormalEffect : public EffectBase {
    LAMPLIT_OBJECT(NormalEffect, (EffectBase))

public:
    void Stop() override;
    void ReturnToPool() override;
};

// For a while.
class TimeEffect : public NormalEffect {
    LAMPLIT_OBJECT(TimeEffect, (NormalEffect), duration)

public:
    float duration = 0;  // seconds; -1: until somebody stops it
    void Simulate(float time) override;
};

// Particles that keep to the effect's own time: slow motion and the game's pause hold them, too.
class ParticleEffect : public TimeEffect {
    LAMPLIT_OBJECT(ParticleEffect, (TimeEffect), particle, speed)

public:
    Ref<ParticleSystem> particle;  // without a duration of its own, the effect takes that of the particles
    float speed = 1;
    void StartFirst() override;
    void Restart() override;
    void Simulate(float time) override;
};

// Flies to something and ends there.
class MoveEffect : public NormalEffect {
    LAMPLIT_OBJECT(MoveEffect, (NormalEffect), flyDutaion, targetOffset)

public:
    float flyDutaion = 0.3f;  // seconds
    Vector3 targetOffset;     // from what it flies to
    Pin<LineTrack> line;
    Ref<Transform> target;  // may move meanwhile

    void StartPlay(const Vector3& origin, const Ref<Transform>& target);
    virtual Pin<LineTrack> GetLineTrack(const Vector3& origin, const Transform& target);
    void OnFrame() override;
    void ReturnToPool() override;

private:
    void OnCom();
};

}  // namespace Module
