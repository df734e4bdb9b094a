#pragma once

#include <string>
#include <string_view>

namespace Module {

// AES in ECB mode with PKCS#7 padding. Raises std::runtime_error for a key of a wrong length and for damaged
// input.
std::string AesEncipher(std::string_view plain, std::string_view key);
std::string AesDecipher(std::string_view secret, std::string_view key);

}  // namespace Module
