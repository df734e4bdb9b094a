#include "engine/audio/Audio.h"

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioReverbZone.h"
#include "engine/audio/AudioSource.h"

namespace Engine {

void Audio::Open(bool) {}
void Audio::Update(float) {}
void Audio::Clear() {}
void Audio::Close() {}
void AddAudioClasses() {}

}  // namespace Engine
