#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/audio/Sound.h"
#include "engine/audio/Voice.h"
#include "engine/math/Scalar.h"
#include "engine/object/Transform.h"

namespace Engine {

void AudioSource::OnEnabled() {
    if (playOnEnable) Play();
}

void AudioSource::OnDisabled() {
    Stop();
}

void AudioSource::Play() {
    if (!isActiveAndEnabled() || !clip || !clip->frames()) return;
    bool goesOn = state == State::Paused && current == clip;
    if (state != State::Stopped && !goesOn) position = 0;
    current = clip;
    if (position == 0 && Speed() < 0) position = current->length();
    GiveUpVoice();
    jumped = true;
    state = State::Playing;
    Audio::Enter(*this);
}

void AudioSource::Pause() {
    if (state != State::Playing) return;
    GiveUpVoice();
    state = State::Paused;
}

void AudioSource::Stop() {
    GiveUpVoice();
    state = State::Stopped;
    position = 0;
    current = nullptr;
}

void AudioSource::time(float seconds) {
    const auto& playing = current ? current : clip;
    position = std::clamp(seconds, 0.0f, playing ? playing->length() : 0.0f);
    GiveUpVoice();
    jumped = true;
}

float AudioSource::Speed() const {
    return std::clamp(pitch, -3.0f, 3.0f);
}

void AudioSource::GiveUpVoice() {
    if (voice) std::exchange(voice, nullptr)->Leave();
}

void AudioSource::Advance(float seconds) {
    if (std::exchange(jumped, false)) return;
    position += double(seconds) * Speed();
    double length = current->length();
    if (position >= 0 && position < length) return;
    if (loop)
        position -= std::floor(position / length) * length;
    else
        Stop();
}

static float RollOff(const AudioSourceSettings& settings, float distance) {
    float least = std::max(settings.minDistance, 0.01f),
          greatest = std::max(settings.maxDistance, least + 0.01f);
    distance = std::clamp(distance, least, greatest);
    if (settings.rollOff == AudioRollOff::Linear) return (greatest - distance) / (greatest - least);
    float end = least / greatest;  // what nature would leave there
    return (least / distance - end) / (1 - end);
}

// The sound card's filter is set by what it leaves at 5000 Hz. So set, it follows a low-pass of two poles.
static float Treble(float cutoff) {
    if (cutoff >= 22000) return 1;
    float ratio = 5000 / std::max(cutoff, 10.0f);
    return 1 / std::sqrt(1 + ratio * ratio * ratio * ratio);
}

Sound AudioSource::HeardFrom(const Ear& ear) const {
    Vector3 way = transform().position() - ear.position;
    float distance = way.Length();
    auto over = [part = Clamp01(distance / std::max(maxDistance, 0.01f))](const Curve& curve, float plain) {
        return curve.keys.empty() ? plain : curve.Evaluate(part);
    };
    float blend = Clamp01(over(spatialBlendCurve, spatialBlend));

    Sound sound;
    sound.loop = loop;
    sound.pitch = Speed();
    Ref<AudioMixerGroup> group = mixerGroup ? Ref<AudioMixerGroup>(mixerGroup) : standard;
    sound.gain = Clamp01(volume) * (group ? group->gain() : 1) *
                 Lerp(1, Clamp01(over(rollOffCurve, RollOff(*this, distance))), blend);
    sound.treble = bypassEffects ? 1 : Treble(lowPassCutoff);
    sound.reverb = Clamp01(over(reverbMixCurve, reverbMix)) *
                   ((bypassReverbZones ? 0 : ear.zoneReverb) + (bypassListenerEffects ? 0 : ear.ownReverb));
    float side = std::clamp(pan, -1.0f, 1.0f);
    Vector3 flat{side, 0, std::sqrt(1 - side * side)};
    sound.direction = flat + (ear.rotation.Inverse() * way.Normalized() - flat) * blend;
    sound.placed = blend > 0;
    sound.radius = blend * 0.7f;  // the ear that is turned away hears it, too
    if (!spreadCurve.keys.empty()) {
        float half = std::clamp(over(spreadCurve, 0), 0.0f, 359.0f) * toRadians / 2;
        sound.radius = half <= pi / 2 ? std::sin(half) : pi / (2 * (pi - half));
    }
    return sound;
}

}  // namespace Engine
