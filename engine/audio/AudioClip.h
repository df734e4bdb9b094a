#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "engine/asset/Asset.h"

namespace Engine {

// A sound, loaded from .ogg or .wav or made at run time. Short ones are kept whole; of long ones, music above all,
// only the file is known, and each playing source reads on in it.
class AudioClip : public Asset {
    LAMPLIT_OBJECT(AudioClip, (Asset))

public:
    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);
    // Samples of all channels side by side.
    static Pin<AudioClip> Create(int channels, int samplesPerSecond, std::vector<int16_t> samples);

    float length() const { return rate ? float(double(frameCount) / rate) : 0; }  // in seconds
    int64_t frames() const { return frameCount; }  // samples of each channel
    int channels() const { return channelCount; }
    int samplesPerSecond() const { return rate; }

    bool isStreamed() const { return !file.empty(); }
    const std::vector<int16_t>& samples() const { return data; }  // empty when streamed
    const std::filesystem::path& source() const { return file; }

private:
    int channelCount = 1, rate = 0;
    int64_t frameCount = 0;
    std::vector<int16_t> data;
    std::filesystem::path file;
};

}  // namespace Engine
