#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

namespace Engine {

LAMPLIT_DEFINE_ENUM(ReverbPreset, Off, Room, WoodenRoom, StoneRoom, Hall, Corridor, Cave, Courtyard, Alley,
                    Forest, Mountains)

// What the listener's surroundings add to every sound, full within the least distance and none from the
// greatest on.
class AudioReverbZone : public Component {
    LAMPLIT_OBJECT(AudioReverbZone, (Component), reverbPreset, minDistance, maxDistance)

public:
    ReverbPreset reverbPreset = ReverbPreset::Off;
    float minDistance = 10, maxDistance = 15;

    // 0 to 1 for a listener there.
    float ShareAt(const Vector3& place) const;
    static const std::vector<Ref<AudioReverbZone>>& live();

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Engine
