// Cipher.h: the AES that cached files, the secret texts of scripts and the server's messages share.
#pragma once

#include <optional>
#include <string>
#include <string_view>

struct CipherKey {
    std::string key;    ///< 16, 24 or 32 bytes
    std::string vector; ///< 16 bytes, with which every text begins; it doesn't stand in the result
};

/// One to sixteen bytes, of which the last holds their number.
enum class CipherPadding {
    Zeros, ///< in the others (ANSI X9.23); only an empty text stays empty
    Number ///< in the others, too (PKCS#7), as most services expect it
};

/// In CBC mode.
std::string EncryptAes(std::string_view data, const CipherKey& key, CipherPadding padding = CipherPadding::Zeros);

/// Nothing if the data or the key is wrong, as far as the padding shows it.
std::optional<std::string> DecryptAes(std::string_view data, const CipherKey& key, CipherPadding padding = CipherPadding::Zeros);
