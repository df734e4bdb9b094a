#pragma once

#include <string>

namespace Module {

// The cipher of the socket client's frames: AES with one key that the build fixes.
class GameEncryption {
public:
    // Filled up with "0", or cut, to 32 characters. Raises std::invalid_argument for an empty text.
    static std::string GetAesKey(const std::string& key);
    static std::string AESEncryptionByte(const std::string& buffer);
    static std::string AESDecryptionByte(const std::string& buffer);
};

}  // namespace Module
