#include "engine/audio/Audio.h"

namespace Engine {

void Audio::Open(bool) {}
void Audio::Update(float) {}
void Audio::Clear() {}
void Audio::Close() {}
void AddAudioClasses() {}

}  // namespace Engine
