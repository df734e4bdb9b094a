#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/object/Component.h"

namespace Engine {

class Voice;
struct Ear;
struct Sound;

LAMPLIT_DEFINE_ENUM(AudioRollOff, Logarithmic, Linear)

// How a source sounds, whatever it plays. Copied as a whole: `source.settings() = model.settings()`.
struct AudioSourceSettings {
    LAMPLIT_DESCRIBE(AudioSourceSettings, (), loop, pitch, priority, volume, pan, spatialBlend, reverbMix,
                     bypassEffects, bypassListenerEffects, bypassReverbZones, rollOff, minDistance,
                     maxDistance, mixerGroup, rollOffCurve, spreadCurve, spatialBlendCurve, reverbMixCurve)

    bool loop = false;
    float pitch = 1;         // and speed, -3 to 3: below 0 it plays backwards
    int priority = 128;      // 0 is the last to go unheard, 256 the first
    float volume = 1;        // 0 to 1
    float pan = 0;           // of a flat sound: -1 left, 1 right
    float spatialBlend = 0;  // 0 flat, 1 at its place in the world
    float reverbMix = 1;     // how much of the reverb zones it takes

    bool bypassEffects = false;          // no low-pass
    bool bypassListenerEffects = false;  // no reverb that goes with the listener
    bool bypassReverbZones = false;      // no reverb of the other zones

    // Full volume up to the least distance, none from the greatest on. Between them it falls as in nature or
    // evenly.
    AudioRollOff rollOff = AudioRollOff::Logarithmic;
    float minDistance = 1, maxDistance = 50;
    Pin<AudioMixerGroup> mixerGroup;
    static inline Ref<AudioMixerGroup> standard;  // of those without one: the player's volume holds for all

    // Over the distance, 0 to 1 of the greatest. Those with keys replace the plain values above; spread is in
    // degrees.
    Curve rollOffCurve, spreadCurve, spatialBlendCurve, reverbMixCurve;
};

// Plays a clip where its object is. It goes on in unscaled time, heard or not, and ends with its object's
// activity.
class AudioSource : public Component, public AudioSourceSettings {
    LAMPLIT_OBJECT(AudioSource, (Component, AudioSourceSettings), clip, playOnEnable, ignoreListenerPause,
                   lowPassCutoff, Play, Pause, Stop)

public:
    Pin<AudioClip> clip;  // what Play starts
    bool playOnEnable = false;
    bool ignoreListenerPause = false;  // Audio::paused doesn't hold it
    float lowPassCutoff = 22000;       // in hertz

    AudioSourceSettings& settings() { return *this; }
    const AudioSourceSettings& settings() const { return *this; }

    void Play();  // goes on after a pause; what is playing starts again
    void Pause();
    void Stop();
    bool isPlaying() const { return state == State::Playing; }

    float time() const {
        return float(position);
    }  // seconds into the clip: where Play starts, then where it is
    void time(float seconds);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Audio;
    enum class State { Stopped, Playing, Paused };

    float Speed() const;
    void Advance(float seconds);
    Sound HeardFrom(const Ear& ear) const;
    void GiveUpVoice();

    State state = State::Stopped;
    Pin<AudioClip> current;  // what is playing
    double position = 0;
    bool jumped = false;     // the place in the clip was set: it starts from there before it goes on
    Voice* voice = nullptr;  // of the sound card, while it is heard
};

}  // namespace Engine
