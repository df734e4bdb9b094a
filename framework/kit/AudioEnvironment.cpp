#include "framework/kit/AudioEnvironment.h"

#include "engine/physics/Collider.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/AudioManager.h"

namespace Module {

// It is no voice of the sound service: rooms and the game's pause leave it alone.
void AudioEnvironment::OnStart() {
    modelSource = ExtendUtil::AddOrGetComponent<AudioSource>(sceneObject());
    modelSource->playOnEnable = false;
    modelSource->ignoreListenerPause = true;
    modelSource->volume = 0;
    if (!AudioManager::BGMProxy()) return;  // the scene was started by itself: there are no sounds
    AudioManager::GetAudioClip(envAudioName, [source = modelSource](auto& clip, auto&, auto&) {
        if (!source || !clip) return;
        source->clip = clip;
        source->mixerGroup = AudioManager::GetMixer("Environment");
        source->loop = true;
        source->Play();
    });
}

void AudioEnvironment::Hear(const Collider& other, float volume) {
    if (modelSource && other.sceneObject().layer == MaskLayer::Playerlayer) modelSource->volume = volume;
}
void AudioEnvironment::OnTriggerEnter(Collider& other) {
    Hear(other, 1);
}
void AudioEnvironment::OnTriggerExit(Collider& other) {
    Hear(other, 0);
}

}  // namespace Module
