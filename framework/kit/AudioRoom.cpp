#include "framework/kit/AudioRoom.h"

#include "framework/core/EventKeys.h"
#include "framework/core/ExtendObjects.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/PlayerEar.h"

namespace Module {

Vector3 AudioRoom::PlayerPos;

void AudioRoom::OnEnabled() {
    std::erase(portals, nullptr);
    space = sceneObject().GetComponent<BoxCollider>();
    AudioManager::RegisterRoom(*this);
}

// Nothing stays muffled by a room that is no more.
void AudioRoom::OnDisabled() {
    AudioManager::UnRegisterRoom(*this);
    for (auto& source : std::exchange(sources, {}))
        if (source) source->OutRoom(*this);
}

// As the room stands, also when that is askew.
bool AudioRoom::IsInRoom(const Vector3& pos) const {
    return space && Bounds{space->center, space->size}.Contains(transform().InverseTransformPoint(pos));
}

void AudioRoom::ClearUselessAudio() {
    std::erase_if(sources, [&](auto& source) {
        if (source && source->sceneObject().activeInHierarchy() && IsInRoom(source->transform().position()))
            return false;
        if (source) source->OutRoom(*this);
        return true;
    });
}

void AudioRoom::UpdateSourceInRoom() {
    ClearUselessAudio();
    for (auto& source : AudioManager::Sources()) {
        if (!source || source->belongRoom || !IsInRoom(source->transform().position())) continue;
        source->InRoom(*this);
        sources.push_back(source);
    }
}

// By the nearest opening, however many others are closed.
bool AudioRoom::IsOpenToPlayer() const {
    if (isPlayerInRoom) return true;
    float best = 999;
    bool isOpen = false;
    for (auto& portal : portals) {
        if (!portal) continue;
        float distance = Vector3::Distance(PlayerPos, portal->transform().position());
        if (distance < best) best = distance, isOpen = portal->enable;
    }
    return isOpen;
}

void AudioRoom::UpdateLogic() {
    UpdateSourceInRoom();
    bool isOpen = IsOpenToPlayer();
    for (auto& source : sources)
        source->SetLowPass(isOpen ? 1 : lowPassRate).SetVolume(isOpen ? 1 : roomVolumePassRate);
}

void AudioRoom::OnTriggerEnter(Collider& other) {
    auto ear = other.sceneObject().GetComponentInChildren<PlayerEar>();
    if (!ear) return;
    isPlayerInRoom = true;
    ear->reverbZone->reverbPreset = reverbPreset;
}
// Unless it came into another room before it left this one.
void AudioRoom::OnTriggerExit(Collider& other) {
    auto ear = other.sceneObject().GetComponentInChildren<PlayerEar>(true);
    if (!ear) return;
    isPlayerInRoom = false;
    if (ear->reverbZone->reverbPreset == reverbPreset) ear->reverbZone->reverbPreset = ReverbPreset::Off;
}

void AudioRoomPortal::OnEnabled() {
    EventCenter::Register(Events::OnOpenCloseRoomPortal, {this, &AudioRoomPortal::EventOpen});
}
void AudioRoomPortal::OnDisabled() {
    EventCenter::UnRegister(Events::OnOpenCloseRoomPortal, {this, &AudioRoomPortal::EventOpen});
}
void AudioRoomPortal::EventOpen(int id, bool open) {
    if (id == portalId) enable = open;
}

void PlayerEar::OnCreated() {
    reverbZone = ExtendUtil::AddOrGetComponent<AudioReverbZone>(sceneObject());
    listener = ExtendUtil::AddOrGetComponent<AudioListener>(sceneObject());
}
void PlayerEar::OnFrame() {
    AudioRoom::PlayerPos = transform().position();
}

}  // namespace Module
