#include "engine/audio/AudioClip.h"

#include "engine/audio/SoundFile.h"
#include "engine/audio/Voice.h"

namespace Engine {

// Whatever is longer would take more memory, and time to load, than it is worth.
constexpr int longestWhole = 4;  // seconds

AudioClip::AudioClip() = default;
AudioClip::~AudioClip() = default;

Pin<Asset> AudioClip::Load(const std::string&, const std::filesystem::path& path) {
    SoundFile file(path);
    auto clip = New<AudioClip>();
    clip->channelCount = file.channels();
    clip->rate = file.samplesPerSecond();
    clip->frameCount = file.frames();
    clip->file = path;
    return clip;
}

bool AudioClip::isStreamed() const {
    return !file.empty() && frameCount > int64_t(rate) * longestWhole;
}

std::vector<int16_t> AudioClip::samples() const {
    return file.empty() ? data : SoundFile(file).Read(0, frameCount);
}

Pin<AudioClip> AudioClip::Create(int channels, int samplesPerSecond, std::vector<int16_t> samples) {
    auto clip = New<AudioClip>();
    clip->channelCount = channels;
    clip->rate = samplesPerSecond;
    clip->frameCount = int64_t(samples.size()) / channels;
    clip->data = std::move(samples);
    return clip;
}

}  // namespace Engine
