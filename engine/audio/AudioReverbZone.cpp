#include "engine/audio/AudioReverbZone.h"

#include "engine/math/Scalar.h"
#include "engine/object/Transform.h"

namespace Engine {

static std::vector<Ref<AudioReverbZone>> zones;

const std::vector<Ref<AudioReverbZone>>& AudioReverbZone::live() {
    return zones;
}

void AudioReverbZone::OnEnabled() {
    zones.emplace_back(this);
}

void AudioReverbZone::OnDisabled() {
    std::erase(zones, Ref<AudioReverbZone>(this));
}

float AudioReverbZone::ShareAt(const Vector3& place) const {
    if (reverbPreset == ReverbPreset::Off) return 0;
    float distance = (transform().position() - place).Length();
    return distance <= minDistance
               ? 1
               : Clamp01((maxDistance - distance) / std::max(maxDistance - minDistance, 0.01f));
}

}  // namespace Engine
