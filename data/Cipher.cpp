/*
 * Encrypts and decrypts with AES through OpenSSL, but does the padding itself, since OpenSSL's own
 * covers only one of the two kinds. EncryptAes pads to whole blocks before Run, and DecryptAes
 * checks and removes the padding after it. A key or vector of the wrong size throws, whereas data
 * that doesn't fit the key gives nothing.
 */
#include "data/Cipher.h"

#include <climits>

#include <openssl/evp.h>

namespace
{

constexpr std::size_t blockSize = 16;

// OpenSSL gets bare pointers and reads as many bytes as the cipher needs, so both sizes must be
// right before it sees them.
const EVP_CIPHER* ChooseCipher(const CipherKey& key)
{
    if (key.vector.size() == blockSize)
        switch (key.key.size()) {
        case 16:
            return EVP_aes_128_cbc();
        case 24:
            return EVP_aes_192_cbc();
        case 32:
            return EVP_aes_256_cbc();
        }
    throw std::invalid_argument("a key of no AES cipher");
}

/// The data consists of whole blocks.
std::string Run(bool encrypt, std::string_view data, const CipherKey& key)
{
    // OpenSSL takes the length as an int.
    if (data.size() > INT_MAX)
        throw std::length_error("too much data for one cipher text");
    // Frees the context on each way out, also when ChooseCipher throws.
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string result(data.size(), '\0');
    int written = 0;
    // Padding is switched off after the init, as OpenSSL requires. With it on, decryption would
    // hold back the last block; without it, whole blocks come out of the update completely and no
    // final call is needed.
    if (!EVP_CipherInit_ex2(context.get(), ChooseCipher(key), reinterpret_cast<const unsigned char*>(key.key.data()),
                            reinterpret_cast<const unsigned char*>(key.vector.data()), encrypt, nullptr) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), 0) ||
        !EVP_CipherUpdate(context.get(), reinterpret_cast<unsigned char*>(result.data()), &written,
                          reinterpret_cast<const unsigned char*>(data.data()), static_cast<int>(data.size())))
        throw std::runtime_error("the cipher failed");
    return result;
}

} // namespace

std::string EncryptAes(std::string_view data, const CipherKey& key, CipherPadding padding)
{
    if (data.empty() && padding == CipherPadding::Zeros)
        return {};
    // From 1 to 16: 13 bytes get 3 more, and 16 bytes get a whole block, so that the last byte is
    // a count in every case.
    const std::size_t size = blockSize - data.size() % blockSize;
    const char number = static_cast<char>(size);
    std::string padded(data);
    padded.append(size - 1, padding == CipherPadding::Zeros ? '\0' : number) += number;
    return Run(true, padded, key);
}

std::optional<std::string> DecryptAes(std::string_view data, const CipherKey& key, CipherPadding padding)
{
    // Also ensures that the result has a last byte to look at and at least one whole block to cut
    // from.
    if (data.empty() || data.size() % blockSize != 0)
        return std::nullopt;
    std::string result = Run(false, data, key);
    const char number = result.back();
    const std::size_t size = static_cast<unsigned char>(number);
    if (size == 0 || size > blockSize)
        return std::nullopt;
    // The padding without its last byte. For a count of 1 this is empty, so a wrong key can pass
    // by chance, and callers can't take a result as proof of the right one.
    const std::string_view others = std::string_view(result).substr(result.size() - size, size - 1);
    if (others.find_first_not_of(padding == CipherPadding::Zeros ? '\0' : number) != std::string_view::npos)
        return std::nullopt;
    result.resize(result.size() - size);
    return result;
}
