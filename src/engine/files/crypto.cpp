/*
 * Enciphers and deciphers through OpenSSL, and turns bytes into Base64 and back. Encipher and
 * Decipher differ only in the flag they hand to Run, which picks the method, checks key and
 * vector, and drives one context from its setup to the final block. No state outlives a call.
 */
#include "engine/files/crypto.h"

#include <openssl/evp.h>

#include "engine/objects/owned.h"

namespace engine {
namespace {

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// An AES key length other than 16 and 24 falls to the 256-bit method, and Run's check sorts out
// the wrong ones: a key of 20 bytes isn't the 32 that this method wants.
const EVP_CIPHER* FindCipher(Cipher cipher, std::size_t keyLength) {
    switch (cipher) {
        case Cipher::aesCbc:
            return keyLength == 16   ? EVP_aes_128_cbc()
                   : keyLength == 24 ? EVP_aes_192_cbc()
                                     : EVP_aes_256_cbc();
        case Cipher::aesEcb:
            return keyLength == 16   ? EVP_aes_128_ecb()
                   : keyLength == 24 ? EVP_aes_192_ecb()
                                     : EVP_aes_256_ecb();
        case Cipher::tripleDesCbc:
            return EVP_des_ede_cbc();
    }
    return nullptr;
}

std::optional<std::string> Run(bool encipher, Cipher cipher, Padding padding, std::string_view key,
                               std::string_view vector, std::string text) {
    const EVP_CIPHER* const method = FindCipher(cipher, key.size());
    // The library takes key and vector as bare pointers and reads as much as the method needs, so
    // the lengths must fit beforehand. ECB needs a vector length of 0.
    if (key.size() != static_cast<std::size_t>(EVP_CIPHER_get_key_length(method)) ||
        vector.size() != static_cast<std::size_t>(EVP_CIPHER_get_iv_length(method)))
        return {};
    const auto block = static_cast<std::size_t>(EVP_CIPHER_get_block_size(method));
    // With blocks of 16, a text of 17 bytes grows to 32, while 16 bytes or none stay as they are.
    if (encipher && padding == Padding::zeros) text.resize((text.size() + block - 1) / block * block);

    const Owned<EVP_CIPHER_CTX, EVP_CIPHER_CTX_free> context(EVP_CIPHER_CTX_new());
    // One block more than the text, since PKCS#7 adds a whole block to a text that already fills
    // its last one: 16 bytes become 32.
    std::string result(text.size() + block, '\0');
    int written = 0, rest = 0;
    // The padding can be set only once the method is. The final call writes behind what the update
    // wrote; when deciphering, it also fails on wrong PKCS#7 padding or, without padding, on an
    // incomplete last block.
    const bool good =
        EVP_CipherInit_ex(context.get(), method, nullptr, Bytes(key), Bytes(vector), encipher) &&
        EVP_CIPHER_CTX_set_padding(context.get(), padding == Padding::pkcs7) &&
        EVP_CipherUpdate(context.get(), Bytes(result), &written, Bytes(text),
                         static_cast<int>(text.size())) &&
        EVP_CipherFinal_ex(context.get(), Bytes(result) + written, &rest);
    if (!good) return {};
    result.resize(static_cast<std::size_t>(written + rest));
    return result;
}

}  // namespace

std::optional<std::string> Encipher(Cipher cipher, Padding padding, std::string_view key,
                                    std::string_view vector, std::string_view text) {
    return Run(true, cipher, padding, key, vector, std::string(text));
}

std::optional<std::string> Decipher(Cipher cipher, Padding padding, std::string_view key,
                                    std::string_view vector, std::string_view text) {
    return Run(false, cipher, padding, key, vector, std::string(text));
}

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4,
                     '\0');  // the library writes a closing zero where the string has its own
    EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    std::string letters;
    std::ranges::copy_if(text, std::back_inserter(letters),
                         [](char c) { return c != ' ' && c != '\t' && c != '\r' && c != '\n'; });
    // Without "=" the end is the size, and fill becomes 0.
    const std::size_t end = std::min(letters.find('='), letters.size());
    const std::size_t fill = letters.size() - end;
    if (letters.size() % 4 != 0 || fill > 2 || letters.find_first_not_of('=', end) != letters.npos) return {};
    std::string bytes(letters.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(Bytes(bytes), Bytes(letters), static_cast<int>(letters.size())) < 0) return {};
    // The library decodes each "=" as a zero byte: "TQ==" gives 3 bytes, of which fill = 2 are cut
    // off, leaving "M".
    bytes.resize(bytes.size() - fill);
    return bytes;
}

}  // namespace engine
