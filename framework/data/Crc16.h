#pragma once

#include <cstdint>
#include <string_view>

namespace Module {

// The checksum of the socket client's frames: CRC-16/MODBUS with its two bytes swapped.
class Crc16 {
public:
    static uint16_t CalculateCrc16(std::string_view buffer);
};

}  // namespace Module
