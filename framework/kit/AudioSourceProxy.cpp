/*
 * Carries one pooled voice from loading to its return. The pool marks it Loading, Play starts the
 * clip, UpdateLogic counts how long it has sounded, and Complete or Stop ends it. The status
 * decides which calls take effect. Play, Stop and ReturnToPool raise request, so that Complete can
 * tell when a listener has already put the voice to another use. The loudness heard is _maxVolume
 * times _volume, so both are changed through their setters.
 */
#include "framework/kit/AudioSourceProxy.h"

#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/math/Scalar.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/AudioRoom.h"

namespace Module {

void AudioSourceProxy::OnCreated() {
    source = ExtendUtil::AddOrGetComponent<AudioSource>(sceneObject());
    // Copied before an owner can change them, since ReturnToPool writes them back for the next
    // one.
    plain = source->settings();
    _maxVolume = plain.volume;  // of scenery that a room may muffle
}
void AudioSourceProxy::OnEnabled() {
    AudioManager::RegisterAudio(*this);
}
void AudioSourceProxy::OnDisabled() {
    AudioManager::UnRegisterAudio(*this);
}

std::string AudioSourceProxy::ParentName() const {
    auto* parent = sceneObject().parent();
    return parent ? parent->name : "";
}

// Somebody ended it who should have given it back.
void AudioSourceProxy::OnDestroyed() {
    if (_status == AudioSourceStatus::Pool || ObjectPool::IsQuit) return;
    Log::Error("AudioSourceProxy被删掉了===父节点: ", ParentName(), " 状态：", EnumName(_status));
}

void AudioSourceProxy::Play(const Pin<AudioClip>& clip, AudioFlag flag, const std::string& curPlayName) {
    request++;
    bool isFlat = Has(flag, AudioFlag::UI);
    _curPlayName = curPlayName;
    source->clip = clip;
    source->spatialBlend = source->reverbMix = isFlat ? 0 : 1;
    SetIgnorePause(isFlat || Has(flag, AudioFlag::InPause)).SetLoop(Has(flag, AudioFlag::Loop));
    // A looping sound also stays with its owner if SetLoop(false) lets it end later.
    _manualRecyle = source->loop || Has(flag, AudioFlag::ManualRecycle);
    _audioLength = clip->length();
    _curPlayLength = 0;
    if (attachTrans) transform().position(attachTrans->position());
    SetVolume(1);
    source->Stop();
    source->Play();
    _status = AudioSourceStatus::Playing;
    // The status must be Playing by now, as SetTime only stores the seconds while Loading; the
    // length must be known too, for its wrap.
    if (_startsAt > 0) SetTime(std::exchange(_startsAt, 0.0f));
    _onPlay();
}

void AudioSourceProxy::Pause() {
    if (!_ignorePause && _status == AudioSourceStatus::Playing) PauseForce();
}

void AudioSourceProxy::PauseForce() {
    source->Pause();
    _status = AudioSourceStatus::Pause;
    _onPause();
}

void AudioSourceProxy::Resume(bool fromStart) {
    if (_status != AudioSourceStatus::Pause) return;
    // The source and the count go back together, or the sound would end too early by the count.
    if (fromStart) source->time(0), _curPlayLength = 0;
    source->Play();
    _status = AudioSourceStatus::Playing;
    _onResume();
}

void AudioSourceProxy::Stop(bool forceRecycle) {
    if (_status == AudioSourceStatus::Loading)
        Log::Error("音频不能在加载的时候停止，但是我也处理一下吧 ", ParentName());
    request++;
    if (source) {
        source->Stop();
        source->clip = nullptr;
    }
    _status = AudioSourceStatus::None;
    // Copied because ReturnToPool clears the callbacks; called last, so that a listener finds the
    // voice already stopped.
    auto stopped = _onStop;
    if (forceRecycle)
        ObjectPool::ReturnToPool(this);
    else
        AudioManager::ReleaseAudioClip(std::exchange(_curPlayName, ""));
    stopped();
}

void AudioSourceProxy::GiveBack() {
    // Stop logs an error for a voice that is Loading, and this case is none.
    if (_status == AudioSourceStatus::Loading) _status = AudioSourceStatus::None;
    Stop(true);
}

// Counted here, so that a sound ends in its frame whatever the sound card does.
void AudioSourceProxy::UpdateLogic() {
    if (_status != AudioSourceStatus::Playing) return;
    if (Audio::isHeld(*source)) return;  // begun during the pause, it is heard after it
    // Speed shortens the wait: a clip of 4 seconds at speed 2 ends after 2. The absolute value
    // lets a negative speed reach the end as well.
    _curPlayLength += TimeHelper::unscaledDeltaTimeIgnorePause() * std::abs(_playSpeed);
    if (attachTrans) transform().position(attachTrans->position());
    if (_curPlayLength < _audioLength) return;
    _curPlayLength = 0;
    Complete();
}

void AudioSourceProxy::Complete() {
    if (source->loop) return _onStepComplete();
    // Both are kept before any listener runs: one of _onStop may return the voice to its pool,
    // which clears _onComplete and raises request.
    int ended = request;
    auto completed = _onComplete;
    _onStop();
    completed();
    if (request != ended) return;  // a listener had other plans
    if (_manualRecyle)
        _status = AudioSourceStatus::None;
    else
        ObjectPool::ReturnToPool(this);
}

void AudioSourceProxy::ClearAllCallback() {
    for (auto* event : {&_onPause, &_onResume, &_onPlay, &_onComplete, &_onStepComplete, &_onStop})
        event->Clear();
}

AudioSourceProxy& AudioSourceProxy::SetSpeed(float speed) {
    source->pitch = _playSpeed = std::clamp(speed, -3.0f, 3.0f);
    return *this;
}
AudioSourceProxy& AudioSourceProxy::SetMaxVolume(float max) {
    _maxVolume = max;
    // The part stays as it was: with 0.3 of the volume, a new greatest of 0.5 gives 0.15.
    return SetVolume(_volume);
}
AudioSourceProxy& AudioSourceProxy::SetVolume(float volume) {
    _volume = volume;
    source->volume = _maxVolume * volume;
    return *this;
}
AudioSourceProxy& AudioSourceProxy::SetTime(float seconds) {
    if (_status == AudioSourceStatus::Loading) return _startsAt = seconds, *this;
    // Wraps round the length: 10 seconds into a clip of 4 becomes 2. The floor of 0.01 avoids a
    // division by zero.
    _curPlayLength = std::fmod(seconds, std::max(_audioLength, 0.01f));
    source->time(_curPlayLength);
    return *this;
}
AudioSourceProxy& AudioSourceProxy::SetLowPass(float value) {
    // With the range of 500 to 22000, a value of 0.2 gives 4800.
    source->lowPassCutoff = Lerp(LowPassRange.x, LowPassRange.y, Clamp01(value));
    return *this;
}

void AudioSourceProxy::InRoom(AudioRoom& room) {
    belongRoom = room;
}
void AudioSourceProxy::OutRoom(const AudioRoom& room) {
    // It may have entered another room before it left this one; then the newer room keeps its say.
    if (belongRoom.Raw() != &room) return;
    SetVolume(1).SetLowPass(1);
    belongRoom = nullptr;
}

void AudioSourceProxy::OnGetObjectFromPool() {
    _status = AudioSourceStatus::Loading;
}

void AudioSourceProxy::ReturnToPool() {
    request++;
    AudioManager::ReleaseAudioClip(std::exchange(_curPlayName, ""));
    AudioManager::RemoveFromGroup(*this);
    ClearAllCallback();
    attachTrans = nullptr;
    belongRoom = nullptr;
    _ignorePause = _manualRecyle = false;
    _curPlayLength = _audioLength = _startsAt = 0;
    // Set before SetVolume(1) below, which multiplies by it.
    _maxVolume = plain.volume;
    if (source) {
        source->clip = nullptr;
        source->settings() = plain;
        source->lowPassCutoff = 22000;
        SetSpeed(1).SetVolume(1);
    }
    _status = AudioSourceStatus::Pool;
}

}  // namespace Module
