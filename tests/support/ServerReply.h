// ServerReply.h: what the game server would send, for tests that play its part.
#pragma once

#include <string>
#include <string_view>

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "data/LZ4Ash.h"
#include "data/ProjectKeys.h"

/// Seals the JSON text of a reply with the keys of the settings.
inline std::string SealReply(std::string_view json)
{
    std::string frame;
    std::string body = EncryptAes(LZ4Ash::Pack(json, frame), ProjectKeys::ServerMessages());
    const std::string key = ProjectKeys::ServerAuthentication();
    unsigned char code[16];
    HMAC(EVP_md5(), key.data(), int(key.size()), reinterpret_cast<const unsigned char*>(body.data()), body.size(), code, nullptr);
    return body.append(reinterpret_cast<const char*>(code), sizeof code);
}

/// The whole HTTP answer.
inline std::string HttpAnswer(std::string_view status, std::string_view body)
{
    return fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\n\r\n{}", status, body.size(), body);
}
