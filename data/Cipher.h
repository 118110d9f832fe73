// Cipher.h: the AES that cached files, the secret texts of scripts and the server's messages share.
#pragma once

#include <optional>
#include <string>
#include <string_view>

struct CipherKey {
    std::string key;    ///< 16, 24 or 32 bytes
    std::string vector; ///< 16 bytes, with which every text begins; it doesn't stand in the result
};

/// In CBC mode. One to sixteen bytes of padding are added, of which the last holds their number and the others zero (ANSI X9.23);
/// only an empty text stays empty.
std::string EncryptAes(std::string_view data, const CipherKey& key);

/// Nothing if the data or the key is wrong, as far as the padding shows it.
std::optional<std::string> DecryptAes(std::string_view data, const CipherKey& key);
