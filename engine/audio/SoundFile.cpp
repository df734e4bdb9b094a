#include "engine/audio/SoundFile.h"

#include <algorithm>
#include <stdexcept>

namespace Engine {

SoundFile::SoundFile(const std::filesystem::path& path)
    : file(sf_open(path.c_str(), SFM_READ, &info), sf_close) {
    if (!file) throw std::runtime_error(sf_strerror(nullptr));
    if (info.channels > 2) throw std::runtime_error("has more than two channels");
    sf_command(file.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);
}

std::vector<int16_t> SoundFile::Read(int64_t from, int64_t count) {
    count = std::clamp<int64_t>(info.frames - from, 0, count);
    if (from != place && sf_seek(file.get(), from, SEEK_SET) < 0) return {};
    std::vector<int16_t> samples(size_t(count * info.channels));
    int64_t got = std::max<int64_t>(sf_readf_short(file.get(), samples.data(), count), 0);
    samples.resize(size_t(got * info.channels));
    place = from + got;
    return samples;
}

}  // namespace Engine
