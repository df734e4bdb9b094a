/*
 * Moves raw bytes in and out at the shared position; the typed reads and writes of the header end
 * here.
 */
#include "framework/data/GameMemoryStream.h"

#include <bit>
#include <stdexcept>

namespace Module {
static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

void GameMemoryStream::WriteBytes(const std::string& value) {
    // Grows only past the end: 4 bytes at position 2 of a 3-byte buffer make it 6.
    if (position + value.size() > bytes.size()) bytes.resize(position + value.size());
    bytes.replace(position, value.size(), value);
    position += value.size();
}

void GameMemoryStream::WriteUTF8String(const std::string& value) {
    if (value.size() > UINT16_MAX) throw std::length_error("字符串超出范围");
    WriteUshort(uint16_t(value.size()));
    WriteBytes(value);
}

std::string GameMemoryStream::ReadBytes(size_t count) {
    // substr throws for a start beyond the end, hence the limit.
    std::string result = bytes.substr(std::min(position, bytes.size()), count);
    position += result.size();
    return result;
}

}  // namespace Module
