/*
 * Turns hexadecimal settings into the bytes of keys and throws if one doesn't have the length that
 * its use needs.
 */
#include "data/ProjectKeys.h"

#include "data/Hex.h"
#include "data/Settings.h"

namespace
{

std::string Read(std::string_view setting, std::size_t size)
{
    std::optional<std::string> key = FromHex(Settings::Get(setting));
    // The size counts bytes, and two digits make one: 32 bytes are 64 digits in the settings.
    if (!key || key->size() != size)
        throw std::runtime_error(fmt::format("the setting {} must be {} hexadecimal digits", setting, 2 * size));
    return *std::move(key);
}

} // namespace

CipherKey ProjectKeys::DataFiles()
{
    return {Read("dataFileKey", 32), Read("dataFileVector", 16)};
}

CipherKey ProjectKeys::ServerMessages()
{
    return {Read("serverMessageKey", 32), Read("serverMessageVector", 16)};
}

std::string ProjectKeys::ServerAuthentication()
{
    return Read("serverAuthenticationKey", 16);
}
