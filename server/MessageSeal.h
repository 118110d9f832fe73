// MessageSeal.h: the form in which requests and replies travel: nobody else can write them, and only those who have the keys read them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Every client has the keys, which is why only https keeps a player's messages from other players.
struct SealedMessage {
    static constexpr std::size_t codeSize = 16;

    std::string text; ///< whole blocks of the cipher, at least one
    std::string code; ///< shows that the writer has the key: an HMAC-MD5 of the text

    /// Of at least one byte.
    static SealedMessage Seal(std::string_view message);
    /// Nothing if anybody has changed it.
    static std::optional<std::string> Open(std::string_view text, std::string_view code);
};
