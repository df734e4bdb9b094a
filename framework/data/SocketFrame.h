#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Module {

// The frames of the game's binary protocol. Both kinds begin with a length of two bytes.
//   to the server:   length, compressed?, checksum, enciphered message
//   from the server: length, protocol code, compressed?, checksum, enciphered message
struct SocketFrame {
    uint16_t code = 0;
    std::string message;

    // Raises std::length_error when the message is too long for one frame.
    static std::string MakeSendData(std::string message);
    // All after the length. Nothing for a damaged frame.
    static std::optional<SocketFrame> MakeReceiveData(const std::string& bytes);
};

}  // namespace Module
