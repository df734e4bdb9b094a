/*
 * Gives effects their own time scale and their ways to end. OnFrame drives the play, which calls
 * Simulate back with the time run so far. NormalEffect::Stop only marks the play as complete and
 * leaves the ending to Advance, while a MoveEffect stops its play directly on arrival.
 */
#include "framework/kit/EffectBase.h"

#include "framework/core/time/TimeHelper.h"
#include "framework/kit/EffectPlay.h"

namespace Module {

float EffectBase::GetUnscaleDelatime(bool ignorePause) const {
    return _timeScale *
           (ignorePause ? TimeHelper::unscaledDeltaTimeIgnorePause() : TimeHelper::unscaledDeltaTime());
}
float EffectBase::GetDelatime(bool ignorePause) const {
    return _timeScale * (ignorePause ? TimeHelper::deltaTimeIgnorePause() : TimeHelper::deltaTime());
}
Tween& EffectBase::SetTimescale(float scale, float time) {
    return Tweens::To<float>([this] { return _timeScale; }, [this](float value) { _timeScale = value; },
                             scale, time)
        .Unscaled()
        .With(*this);
}

void EffectBase::OnFrame() {
    // Held for the call, since Stop clears the effect's play within it.
    if (Pin<EffectPlay> current = play) current->Advance();
}
void EffectBase::OnDestroyed() {
    if (!play) return;
    Pin<EffectPlay> ended = std::exchange(play, nullptr);
    // Stop does nothing on a play that is marked complete, so the mark goes first. The effect is
    // being destroyed and must not return to the pool.
    ended->Reset();
    ended->Stop(false);
}

void NormalEffect::Stop() {
    if (play) play->SetComplete(true);
}
void NormalEffect::ReturnToPool() {
    // EffectPlay writes a scale only when it isn't 1, so the last one must not remain.
    transform().localScale(Vector3::one);
}

void TimeEffect::Simulate(float time) {
    if (duration != -1 && time >= duration) Stop();
}

void ParticleEffect::StartFirst() {
    if (particle && duration == 0) duration = TimeHelper::GetTime(particle->duration + particle->startDelay);
}
void ParticleEffect::Restart() {
    if (particle) particle->Simulate(0, true, true);
}
void ParticleEffect::Simulate(float time) {
    if (!particle) return;
    // The particles advance by this frame's step, not by the whole time, which serves the duration
    // alone.
    particle->Simulate(play->FrameTime() * speed);
    TimeEffect::Simulate(time);
}

void MoveEffect::StartPlay(const Vector3& origin, const Ref<Transform>& to) {
    target = to;
    line = GetLineTrack(origin, *to);
    line->onComplete.Add({this, &MoveEffect::OnCom});
}
Pin<LineTrack> MoveEffect::GetLineTrack(const Vector3& origin, const Transform& to) {
    auto track = New<LineTrack>(origin, to.position() + targetOffset, flyDutaion);
    track->offset = XYZOffset::GetDefaultOffset(flyDutaion);
    return track;
}
void MoveEffect::OnCom() {
    if (Pin<EffectPlay> current = play) current->Stop(true);
}
void MoveEffect::OnFrame() {
    NormalEffect::OnFrame();
    if (Pin<LineTrack> way = line) {
        // Aims anew each frame; once the target is gone, the last end stays.
        if (target) way->ChangeEndValue(target->position() + targetOffset);
        Vector3 place = way->UpdatePosition(TimeHelper::deltaTime());
        // Arrival runs OnCom inside UpdatePosition, and the return to the pool clears line: the
        // effect is then no longer moved.
        if (line) transform().position(place);
    }
}
void MoveEffect::ReturnToPool() {
    NormalEffect::ReturnToPool();
    line = nullptr;
    target = nullptr;
}

}  // namespace Module
