#include "engine/audio/AudioListener.h"

#include <vector>

namespace Engine {

static std::vector<Ref<AudioListener>> listeners;

Ref<AudioListener> AudioListener::live() {
    return listeners.empty() ? nullptr : listeners.back();
}

void AudioListener::OnEnabled() {
    listeners.emplace_back(this);
}

void AudioListener::OnDisabled() {
    std::erase(listeners, Ref<AudioListener>(this));
}

}  // namespace Engine
