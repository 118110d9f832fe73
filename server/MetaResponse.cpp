#include "server/MetaResponse.h"

#include <openssl/crypto.h>
#include <openssl/hmac.h>

#include "data/LZ4Ash.h"
#include "data/ProjectKeys.h"

namespace
{

constexpr std::size_t codeSize = 16;

/// Whether whoever wrote the code, an HMAC-MD5, has the key that the game shares with its server.
bool IsAuthentic(std::string_view message, std::string_view code)
{
    const std::string key = ProjectKeys::ServerAuthentication();
    unsigned char expected[EVP_MAX_MD_SIZE];
    return HMAC(EVP_md5(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(message.data()), message.size(),
                expected, nullptr) &&
           CRYPTO_memcmp(expected, code.data(), codeSize) == 0;
}

} // namespace

MetaResponse::MetaResponse(std::string_view body)
{
    if (body.empty())
        throw std::runtime_error("No data in response");
    const std::size_t size = body.size() - std::min(body.size(), codeSize);
    const std::string_view sealed = body.substr(0, size);
    if (sealed.empty() || !IsAuthentic(sealed, body.substr(size)))
        throw std::runtime_error("Bad response");

    const std::optional<std::string> packed = DecryptAes(sealed, ProjectKeys::ServerMessages());
    std::string text;
    if (!packed || !LZ4Ash::Unpack(*packed, text))
        throw std::runtime_error("The response can't be unpacked");
    // It is ASCII, in which players' texts are encoded. Another byte is a fault that need not cost the rest.
    std::ranges::replace_if(text, [](char c) { return static_cast<signed char>(c) < 0; }, '?');

    JsonValue lines = JsonValue::Parse(text, "the response");
    if (auto* list = lines.TryGet<JsonValue::List>())
        data = std::move(*list);
    else if (auto* members = lines.TryGet<JsonValue::Members>())
        for (auto& [name, line] : *members)
            data.push_back(std::move(line));
    else
        throw std::runtime_error("The response is no list");
}
