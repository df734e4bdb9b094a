#include "framework/kit/AudioRoom.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/PlayerEar.h"

namespace Module {

Vector3 AudioRoom::PlayerPos;

void AudioRoom::OnEnabled() {
    std::erase(portals, nullptr);
    space = sceneObject().GetComponent<BoxCollider>();
    AudioManager::RegisterRoom(*this);
}

// Nothing stays muffled by a room that is no more, and nobody keeps its echo.
void AudioRoom::OnDisabled() {
    AudioManager::UnRegisterRoom(*this);
    if (auto left = std::exchange(ear, nullptr)) left->Leave(*this);
    isPlayerInRoom = false;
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
    auto comes = other.sceneObject().GetComponentInChildren<PlayerEar>();
    if (!comes) return;
    isPlayerInRoom = true;
    ear = comes;
    ear->Enter(*this);
}
void AudioRoom::OnTriggerExit(Collider& other) {
    auto goes = other.sceneObject().GetComponentInChildren<PlayerEar>(true);
    if (!goes) return;
    isPlayerInRoom = false;
    ear = nullptr;
    goes->Leave(*this);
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
void PlayerEar::Enter(AudioRoom& room) {
    rooms.emplace_back(&room);
    Echo();
}
void PlayerEar::Leave(const AudioRoom& room) {
    std::erase_if(rooms, [&](auto& one) { return !one || one.Raw() == &room; });
    Echo();
}
void PlayerEar::Echo() {
    reverbZone->reverbPreset = rooms.empty() ? ReverbPreset::Off : rooms.back()->reverbPreset;
}

}  // namespace Module
