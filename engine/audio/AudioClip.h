#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

#include "engine/asset/Asset.h"

namespace Engine {

// A sound, loaded from .ogg or .wav or made at run time. Of a loaded one only the file is known: the sound
// card gets short ones whole when they are first heard; in long ones, music above all, each playing source
// reads on.
class AudioClip : public Asset {
    LAMPLIT_OBJECT(AudioClip, (Asset))

public:
    AudioClip();
    ~AudioClip() override;
    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);
    // Samples of all channels side by side.
    static Pin<AudioClip> Create(int channels, int samplesPerSecond, std::vector<int16_t> samples);

    float length() const { return rate ? float(double(frameCount) / rate) : 0; }  // in seconds
    int64_t frames() const { return frameCount; }                                 // samples of each channel
    int channels() const { return channelCount; }
    int samplesPerSecond() const { return rate; }

    bool isStreamed() const;
    std::vector<int16_t> samples() const;  // read from the file of a loaded one
    const std::filesystem::path& source() const { return file; }

private:
    friend class Voice;
    struct Uploaded;  // the sound card's copy

    int channelCount = 1, rate = 0;
    int64_t frameCount = 0;
    std::vector<int16_t> data;
    std::filesystem::path file;
    std::unique_ptr<Uploaded> uploaded;
};

}  // namespace Engine
