/*
 * Seals a message by encrypting it and then computing a code over the ciphertext. Opening goes the
 * other way round, so that nothing is deciphered before its code has matched.
 */
#include "server/MessageSeal.h"

#include <openssl/crypto.h>
#include <openssl/hmac.h>

#include "data/ProjectKeys.h"

namespace
{

std::string ComputeCode(std::string_view text)
{
    const std::string key = ProjectKeys::ServerAuthentication();
    std::string code(SealedMessage::codeSize, '\0');
    if (!HMAC(EVP_md5(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
              reinterpret_cast<unsigned char*>(code.data()), nullptr))
        throw std::runtime_error("the code of a message can't be computed");
    return code;
}

} // namespace

SealedMessage SealedMessage::Seal(std::string_view message)
{
    SealedMessage sealed{.text = EncryptAes(message, ProjectKeys::ServerMessages())};
    sealed.code = ComputeCode(sealed.text);
    return sealed;
}

std::optional<std::string> SealedMessage::Open(std::string_view text, std::string_view code)
{
    // The length has to be compared before CRYPTO_memcmp, which reads codeSize bytes from both
    // sides. Its duration doesn't depend on where they differ.
    if (text.empty() || code.size() != codeSize || CRYPTO_memcmp(ComputeCode(text).data(), code.data(), codeSize) != 0)
        return std::nullopt;
    return DecryptAes(text, ProjectKeys::ServerMessages());
}
