#pragma once

#include <sndfile.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

namespace Engine {

// Private to this room: reads samples from a sound file. Raises std::runtime_error when it is none.
class SoundFile {
public:
    explicit SoundFile(const std::filesystem::path& file);

    int channels() const { return info.channels; }
    int samplesPerSecond() const { return info.samplerate; }
    int64_t frames() const { return info.frames; }

    // Up to this many frames from this one on; fewer at the end.
    std::vector<int16_t> Read(int64_t from, int64_t count);

private:
    SF_INFO info{};
    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file;
    int64_t place = 0;
};

}  // namespace Engine
