#include "framework/data/Crc16.h"

#include <array>

namespace Module {

static constexpr std::array<uint16_t, 256> MakeTable() {
    std::array<uint16_t, 256> table{};
    for (unsigned i = 0; i < 256; i++) {
        unsigned crc = i;
        for (int bit = 0; bit < 8; bit++) crc = crc & 1 ? crc >> 1 ^ 0xA001 : crc >> 1;
        table[i] = uint16_t(crc);
    }
    return table;
}

uint16_t Crc16::CalculateCrc16(std::string_view buffer) {
    static constexpr auto table = MakeTable();
    uint16_t crc = 0xFFFF;
    for (char byte : buffer) crc = uint16_t(crc >> 8 ^ table[(crc ^ uint8_t(byte)) & 0xFF]);
    return uint16_t(crc << 8 | crc >> 8);
}

}  // namespace Module
