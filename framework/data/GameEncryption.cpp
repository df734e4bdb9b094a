/*
 * Enciphers and deciphers whole buffers with AES; both directions derive the same key from the
 * build's setting at each call.
 */
#include "framework/data/GameEncryption.h"

#include <stdexcept>

#include "BuildSettings.h"
#include "framework/data/Aes.h"

namespace Module {

std::string GameEncryption::GetAesKey(const std::string& key) {
    if (key.empty()) throw std::invalid_argument("key: 获取无效");
    std::string result = key;
    // A key of 3 characters gets 29 zeros behind it; one of 40 loses its last 8.
    result.resize(32, '0');
    return result;
}

std::string GameEncryption::AESEncryptionByte(const std::string& buffer) {
    return AesEncipher(buffer, GetAesKey(BuildSettings::socketKey));
}

std::string GameEncryption::AESDecryptionByte(const std::string& buffer) {
    return AesDecipher(buffer, GetAesKey(BuildSettings::socketKey));
}

}  // namespace Module
