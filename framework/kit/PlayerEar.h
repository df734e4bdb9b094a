#pragma once

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioReverbZone.h"

namespace Module {
using namespace Engine;

class AudioRoom;

// The player's ear, which takes on the sound of the room that it came into last. It brings its listener and
// its reverb zone, and belongs on the player's walker or below it.
class PlayerEar : public Component {
    LAMPLIT_OBJECT(PlayerEar, (Component))

public:
    Ref<AudioReverbZone> reverbZone;
    Ref<AudioListener> listener;

    void Enter(AudioRoom& room);
    void Leave(const AudioRoom& room);

    void OnCreated() override;
    void OnFrame() override;

private:
    void Echo();
    std::vector<Ref<AudioRoom>> rooms;  // that it is in
};

}  // namespace Module
