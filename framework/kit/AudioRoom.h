#pragma once

#include "engine/audio/AudioReverbZone.h"
#include "engine/physics/Collider.h"
#include "framework/kit/AudioRoomPortal.h"
#include "framework/kit/AudioSourceProxy.h"

namespace Module {

class PlayerEar;

// A closed room: what sounds in it is heard muffled from outside, unless the opening that is nearest to the
// player stands open. Its first BoxCollider, a trigger on "Ignore Raycast", is its measure.
class AudioRoom : public Component {
    LAMPLIT_OBJECT(AudioRoom, (Component), roomVolumePassRate, lowPassRate, reverbPreset, portals)

public:
    static Vector3 PlayerPos;  // told by the player's ear, each frame

    float roomVolumePassRate = 0.3f;                // of the volume, through the walls
    float lowPassRate = 0.2f;                       // 0 muffled, 1 open
    ReverbPreset reverbPreset = ReverbPreset::Off;  // for who is inside
    std::vector<Ref<AudioRoomPortal>> portals;
    std::vector<Ref<AudioSourceProxy>> sources;  // that sound in it just now
    bool isPlayerInRoom = false;

    bool IsInRoom(const Vector3& pos) const;
    void UpdateLogic();  // by the sound service, each frame after all sounds

    void OnEnabled() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void ClearUselessAudio();
    void UpdateSourceInRoom();
    bool IsOpenToPlayer() const;
    Ref<BoxCollider> space;
    Ref<PlayerEar> ear;  // that is in it
};

}  // namespace Module
