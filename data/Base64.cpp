/*
 * Converts with OpenSSL's block functions, which turn groups of three bytes into four characters
 * and back; the code around them sizes the buffers, checks the text and settles the padding.
 */
#include "data/Base64.h"

#include <openssl/evp.h>

std::string ToBase64(std::string_view bytes)
{
    // Four bytes need (4 + 2) / 3 * 4 = 8 characters, plus one for the zero that OpenSSL appends.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                    static_cast<int>(bytes.size()));
    text.pop_back(); // The zero behind it.
    return text;
}

std::optional<std::string> FromBase64(std::string_view text)
{
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    const std::size_t end = std::min(text.find_first_not_of(digits), text.size());
    const std::string_view padding = text.substr(end);
    if (text.size() % 4 != 0 || (!padding.empty() && padding != "=" && padding != "=="))
        return std::nullopt;
    std::string bytes(text.size() / 4 * 3, '\0');
    EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), reinterpret_cast<const unsigned char*>(text.data()),
                    static_cast<int>(text.size()));
    // OpenSSL decodes padding as zero bytes: "QQ==" gives three bytes, of which one remains.
    bytes.resize(bytes.size() - padding.size());
    return bytes;
}
