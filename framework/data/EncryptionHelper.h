#pragma once

#include <optional>
#include <string>

namespace Module {

// Ciphers and digests of stored texts. Failures (no Base64, wrong key, damaged text) raise
// std::runtime_error.
class EncryptionHelper {
public:
    // AES in ECB mode with PKCS#7 padding, as Base64. The key's bytes are the AES key: 16, 24 or 32 of them.
    // Nothing for an empty text.
    static std::optional<std::string> AesEncrypt(const std::string& text, const std::string& key);
    static std::optional<std::string> AesDecrypt(const std::string& text, const std::string& key);

    static std::string MD5Encrypt(const std::string& text);  // 32 lowercase hexadecimal characters

    // Scrambles 16-bit characters and turns them back: the localisation table and the icon index are stored
    // so.
    static std::u16string Xor(std::u16string text, const std::u16string& key);
    // The same for texts in UTF-8. Characters that the scrambling makes invalid survive both ways.
    static std::string Xor(const std::string& text, const std::string& key);
};

}  // namespace Module
