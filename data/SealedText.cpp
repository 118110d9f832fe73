/*
 * Seals a text under a random key of 32 bytes, which the key chain holds as Base85, and opens it
 * again. Sealing makes the key if there is none, while opening gives nothing then. Both rely on
 * one layout: 16 bytes of vector, then, encrypted together, the 32 digits of the hash and the
 * text.
 */
#include "data/SealedText.h"

#include <openssl/rand.h>

#include "core/Hashes.h"
#include "data/Base85.h"
#include "data/Cipher.h"
#include "data/ZubKeyChain.h"

// What is sealed begins with the cipher's vector. The encrypted text has its MD5 digits before it, which show any damage.

namespace
{

constexpr std::size_t keySize = 32;
constexpr std::size_t vectorSize = 16;
constexpr std::size_t hashSize = 32;

std::string MakeRandomBytes(std::size_t size)
{
    std::string bytes(size, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(size)) != 1)
        throw std::runtime_error("There are no random numbers for a key.");
    return bytes;
}

/// Nothing if there is none yet.
std::optional<std::string> FindKey(const std::string& entry)
{
    // An entry that doesn't decode to exactly 32 bytes counts as no key, and SealText then
    // replaces it.
    std::optional<std::string> key = Base85V2::Decode(ZubKeyChain::ReadString(entry, ""));
    return key && key->size() == keySize ? key : std::nullopt;
}

std::string MakeKey(const std::string& entry)
{
    std::string key = MakeRandomBytes(keySize);
    // Stored before it is used: if this throws, nothing has been sealed under a key that nobody
    // keeps.
    ZubKeyChain::WriteString(entry, Base85V2::Encode(key));
    return key;
}

} // namespace

std::string SealText(std::string_view text, const std::string& keyEntry)
{
    const std::optional<std::string> key = FindKey(keyEntry);
    // The vector is new for each call, whereas the key stays the same.
    const CipherKey cipher{key ? *key : MakeKey(keyEntry), MakeRandomBytes(vectorSize)};
    return cipher.vector + EncryptAes(MD5Digits(text).append(text), cipher);
}

std::optional<std::string> OpenSealedText(std::string_view sealed, const std::string& keyEntry)
{
    const std::optional<std::string> key = FindKey(keyEntry);
    if (!key || sealed.size() <= vectorSize)
        return std::nullopt;
    const std::optional<std::string> text = DecryptAes(sealed.substr(vectorSize), {*key, std::string(sealed.substr(0, vectorSize))});
    // The length is tested first, since substr throws beyond the end. Exactly 32 characters are a
    // sealed empty text.
    if (!text || text->size() < hashSize || MD5Digits(text->substr(hashSize)) != text->substr(0, hashSize))
        return std::nullopt;
    return text->substr(hashSize);
}
