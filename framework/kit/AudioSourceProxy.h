#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/object/Callback.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/values/Flags.h"

namespace Module {

class AudioRoom;

enum class AudioFlag {
    None = 0,
    Loop = 1,           // until its owner stops it
    UI = 2,             // flat, and heard while the game is paused
    ManualRecycle = 4,  // its owner keeps it after the end
    InPause = 8,        // heard while the game is paused, at its place
};
LAMPLIT_FLAGS(AudioFlag)

LAMPLIT_DEFINE_ENUM(AudioSourceStatus, None, Loading, Playing, Pause, Pool)

// One voice of the game. AudioManager hands it out before its sound has been loaded; it follows what it is
// attached to and goes back to its pool at the end. After that its former owner must leave it alone: its
// status is Pool then, or somebody else's.
class AudioSourceProxy : public Component, public IPoolObject {
    LAMPLIT_OBJECT(AudioSourceProxy, (Component), LowPassRange)

public:
    Vector2 LowPassRange{500, 22000};
    Ref<AudioSource> source;
    Ref<const Transform> attachTrans;
    Ref<AudioRoom> belongRoom;  // that lets it be heard muffled or clear

    AudioSourceStatus status() const { return _status; }
    const std::string& GetCurPlayName() const { return _curPlayName; }

    void Play(const Pin<AudioClip>& clip, AudioFlag flag, const std::string& curPlayName);
    void Pause();  // unless it ignores that
    void PauseForce();
    void Resume(bool fromStart = false);
    void Stop(bool forceRecycle);  // also while it is still loading, which is a fault of whoever asked for it
    void GiveBack();               // no fault: its owner is gone before it was heard

    // Each may be added to; all are forgotten when it goes back to its pool. What was heard before plays as
    // soon as it is asked for, and OnPlay comes too late for it.
    AudioSourceProxy& OnPause(Callback<> cb) { return _onPause.Add(std::move(cb)), *this; }
    AudioSourceProxy& OnResume(Callback<> cb) { return _onResume.Add(std::move(cb)), *this; }
    AudioSourceProxy& OnPlay(Callback<> cb) { return _onPlay.Add(std::move(cb)), *this; }
    AudioSourceProxy& OnComplete(Callback<> cb) { return _onComplete.Add(std::move(cb)), *this; }
    AudioSourceProxy& OnStepComplete(Callback<> cb) { return _onStepComplete.Add(std::move(cb)), *this; }
    AudioSourceProxy& OnStop(Callback<> cb) { return _onStop.Add(std::move(cb)), *this; }
    void ClearAllCallback();

    void InRoom(AudioRoom& room);
    void OutRoom(const AudioRoom& room);  // and clear again, if it was in this one

    AudioSourceProxy& SetSpeed(float speed);  // and pitch, -3 to 3
    AudioSourceProxy& SetMaxVolume(float max);
    AudioSourceProxy& SetVolume(float volume);  // a part of the greatest
    float GetVolume() const { return source->volume; }
    float GetMaxVolume() const { return _maxVolume; }
    AudioSourceProxy& SetLowPass(float value);  // 0 muffled, 1 open
    AudioSourceProxy& SetLowPassRange(const Vector2& range) { return LowPassRange = range, *this; }
    AudioSourceProxy& SetMixerGroup(const Pin<AudioMixerGroup>& group) {
        return source->mixerGroup = group, *this;
    }
    AudioSourceProxy& SetTime(float seconds);  // into the sound, also before it is loaded
    AudioSourceProxy& SetLoop(bool loop) { return source->loop = loop, *this; }
    AudioSourceProxy& SetIgnorePause(bool ignore) {
        return source->ignoreListenerPause = _ignorePause = ignore, *this;
    }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnGetObjectFromPool() override;
    void ReturnToPool() override;

private:
    friend class AudioManager;
    void UpdateLogic();  // by the sound service, each frame
    void Complete();
    std::string ParentName() const;  // for the log

    AudioSourceSettings plain;  // of its template: an owner's model may have changed them
    Event<> _onPause, _onResume, _onPlay, _onComplete, _onStepComplete, _onStop;
    AudioSourceStatus _status = AudioSourceStatus::Pool;
    std::string _curPlayName;
    float _playSpeed = 1, _maxVolume = 1, _volume = 1;
    float _audioLength = 0, _curPlayLength = 0, _startsAt = 0;
    bool _ignorePause = false, _manualRecyle = false;
    int request = 0;  // grows with all that is asked of it: what was loaded for an earlier one comes too late
};

}  // namespace Module
