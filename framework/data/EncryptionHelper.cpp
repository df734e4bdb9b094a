/*
 * Turns stored texts into ciphertext, digests and scrambled text, and back again where that is
 * possible. The AES pair wraps the cipher in Base64: encrypting enciphers first and encodes
 * afterwards, decrypting goes the other way round. The UTF-8 Xor takes a detour through UTF-16:
 * text and key become 16-bit units, the UTF-16 Xor works on those, and the result is written as
 * UTF-8 again. Nothing is kept between calls.
 */
#include "framework/data/EncryptionHelper.h"

#include <openssl/evp.h>

#include <stdexcept>

#include "framework/core/objects/Tools.h"
#include "framework/data/Aes.h"

namespace Module {

static std::string ToBase64(const std::string& bytes) {
    // Every three bytes begun take four characters: 16 bytes give 18 / 3 * 4 = 24, and the resize
    // below drops the extra zero.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // one more for the closing zero
    int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                 reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(size_t(length));
    return text;
}

static std::string FromBase64(const std::string& text) {
    std::string bytes(text.size() / 4 * 3 + 3, '\0');
    int length = text.size() % 4
                     ? -1
                     : EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                       reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    if (length < 0) throw std::runtime_error("not Base64");
    // EVP_DecodeBlock counts padding as zero bytes: for "QQ==" it reports 3, the two "=" take off
    // 2, and one byte stays.
    for (size_t i = text.size(); i > 0 && text[i - 1] == '=' && length > 0; i--) length--;
    bytes.resize(size_t(length));
    return bytes;
}

std::optional<std::string> EncryptionHelper::AesEncrypt(const std::string& text, const std::string& key) {
    if (text.empty()) return {};
    return ToBase64(AesEncipher(text, key));
}

std::optional<std::string> EncryptionHelper::AesDecrypt(const std::string& text, const std::string& key) {
    if (text.empty()) return {};
    return AesDecipher(FromBase64(text), key);
}

std::string EncryptionHelper::MD5Encrypt(const std::string& text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    if (!EVP_Digest(text.data(), text.size(), digest, &length, EVP_md5(), nullptr))
        throw std::runtime_error("no MD5 digest on this system");
    return Tools::ToHash({digest, digest + length});
}

// The key repeats along the text, so a second call with the same key restores it. An empty key
// changes nothing and must not reach the modulo.
std::u16string EncryptionHelper::Xor(std::u16string text, const std::u16string& key) {
    if (!key.empty())
        for (size_t i = 0; i < text.size(); i++) text[i] = char16_t(text[i] ^ key[i % key.size()]);
    return text;
}

// Scrambled characters may be halves of surrogate pairs: each goes into three bytes of its own and comes back
// whole.
static std::u16string Units(const std::string& text) {
    std::u16string units;
    for (size_t i = 0; i < text.size();) {
        // Past the end it gives 0, so a sequence that is cut off is never read outside the text.
        auto byte = [&](size_t at) { return at < text.size() ? uint32_t(uint8_t(text[at])) : 0u; };
        uint32_t first = byte(i);
        int size = first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
        // The mask strips the length bits: C3 A9 has size 2, 0xC3 & 0x1F = 3, and 3 << 6 | 0x29
        // gives 0xE9.
        uint32_t code = size == 1 ? first : first & (0x7Fu >> size);
        for (int k = 1; k < size; k++) code = code << 6 | (byte(i + size_t(k)) & 0x3F);
        i += size_t(size);
        if (code < 0x10000) {
            units += char16_t(code);
        } else {
            units += char16_t(0xD800 + (((code - 0x10000) >> 10) & 0x3FF));
            units += char16_t(0xDC00 + ((code - 0x10000) & 0x3FF));
        }
    }
    return units;
}

static std::string Utf8(const std::u16string& units) {
    std::string text;
    for (size_t i = 0; i < units.size(); i++) {
        uint32_t code = units[i];
        bool pair = code >= 0xD800 && code < 0xDC00 && i + 1 < units.size() && units[i + 1] >= 0xDC00 &&
                    units[i + 1] < 0xE000;
        // Two halves that happen to meet are joined into four bytes; Units splits them into the
        // same two again.
        if (pair) code = 0x10000 + ((code - 0xD800) << 10) + (units[++i] - 0xDC00u);
        if (code < 0x80) {
            text += char(code);
        } else if (code < 0x800) {
            text += char(0xC0 | code >> 6);
            text += char(0x80 | (code & 0x3F));
        } else {
            if (code < 0x10000)
                text += char(0xE0 | code >> 12);
            else {
                text += char(0xF0 | code >> 18);
                text += char(0x80 | (code >> 12 & 0x3F));
            }
            text += char(0x80 | (code >> 6 & 0x3F));
            text += char(0x80 | (code & 0x3F));
        }
    }
    return text;
}

std::string EncryptionHelper::Xor(const std::string& text, const std::string& key) {
    // The key is converted too, because it advances per 16-bit unit and not per byte.
    return Utf8(Xor(Units(text), Units(key)));
}

}  // namespace Module
