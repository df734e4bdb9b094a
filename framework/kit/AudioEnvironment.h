#pragma once

#include "engine/audio/AudioSource.h"

namespace Module {
using namespace Engine;

// A sound that goes on for ever and is heard only by a player inside its trigger: wind on a ridge, a brook.
class AudioEnvironment : public Component {
    LAMPLIT_OBJECT(AudioEnvironment, (Component), envAudioName)

public:
    std::string envAudioName;  // of AudioData/AudioData.asset
    Ref<AudioSource> modelSource;

    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void Hear(const Collider& other, float volume);
};

}  // namespace Module
