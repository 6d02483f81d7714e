// Ciphers and Base64. Texts are bytes; a failure (bad key length, damaged input) answers none.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

enum class Cipher {
    aesCbc,        // key of 16, 24 or 32 bytes, vector of 16
    aesEcb,        // key of 16, 24 or 32 bytes, no vector
    tripleDesCbc,  // key of 16 bytes (two keys), vector of 8
};

enum class Padding {
    pkcs7,
    zeros,  // up to whole blocks; they stay when deciphering, since nothing tells them from the text
};

std::optional<std::string> Encipher(Cipher cipher, Padding padding, std::string_view key,
                                    std::string_view vector, std::string_view text);
std::optional<std::string> Decipher(Cipher cipher, Padding padding, std::string_view key,
                                    std::string_view vector, std::string_view text);

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
