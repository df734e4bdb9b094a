#include "framework/data/Aes.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

namespace Module {

static const EVP_CIPHER* CipherFor(size_t keyBytes) {
    switch (keyBytes) {
        case 16:
            return EVP_aes_128_ecb();
        case 24:
            return EVP_aes_192_ecb();
        case 32:
            return EVP_aes_256_ecb();
    }
    throw std::runtime_error("an AES key has 16, 24 or 32 bytes, not " + std::to_string(keyBytes));
}

static std::string Run(std::string_view input, std::string_view key, bool encipher) {
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(),
                                                                       EVP_CIPHER_CTX_free);
    auto bytes = [](std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    std::string output(input.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    auto* target = reinterpret_cast<unsigned char*>(output.data());
    int length = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), CipherFor(key.size()), nullptr, bytes(key), nullptr, encipher) ||
        !EVP_CipherUpdate(context.get(), target, &length, bytes(input), int(input.size())) ||
        !EVP_CipherFinal_ex(context.get(), target + length, &rest))
        throw std::runtime_error("the text does not decipher with this key");
    output.resize(size_t(length + rest));
    return output;
}

std::string AesEncipher(std::string_view plain, std::string_view key) {
    return Run(plain, key, true);
}
std::string AesDecipher(std::string_view secret, std::string_view key) {
    return Run(secret, key, false);
}

}  // namespace Module
