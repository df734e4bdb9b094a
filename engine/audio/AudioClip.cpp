#include "engine/audio/AudioClip.h"

#include "engine/audio/SoundFile.h"
#include "engine/audio/Voice.h"

namespace Engine {

// Whatever is longer would take more memory, and time to load, than it is worth.
constexpr int longestWhole = 12;  // seconds

AudioClip::AudioClip() = default;
AudioClip::~AudioClip() = default;

Pin<Asset> AudioClip::Load(const std::string&, const std::filesystem::path& path) {
    SoundFile file(path);
    if (file.frames() > int64_t(file.samplesPerSecond()) * longestWhole) {
        auto clip = New<AudioClip>();
        clip->channelCount = file.channels();
        clip->rate = file.samplesPerSecond();
        clip->frameCount = file.frames();
        clip->file = path;
        return clip;
    }
    return Create(file.channels(), file.samplesPerSecond(), file.Read(0, file.frames()));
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
