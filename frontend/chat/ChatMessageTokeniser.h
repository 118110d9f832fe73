// ChatMessageTokeniser.h: what the game itself writes into chats and post boxes is a text with tokens, and a list of strings for them.
//
//     ChatMessageTokeniser::TokenData data;
//     const std::string text = ChatMessageTokeniser::ExpandTokens("<T:Pos><RawText:0> has joined", 1, message.strs, data);
//
// A token names a string by its number, counted from a base.
#pragma once

#include <optional>
#include <vector>

#include "cards/CardLayoutPackSetup.h"
#include "engine/Math.h"
#include "server/MetaUTF8String.h"

class ChatMessageTokeniser
{
public:
    /// How the message is shown. Tokens change only what they are about.
    struct TokenData {
        enum class Type { Unknown = 0, Negative = 1, Positive = 2 };

        Type type = Type::Unknown;
        Color textColour = Color::white;
        Color panelColour = Color::white;
        std::optional<std::string> cardFID;    ///< a card to show
        std::optional<std::string> missionUID; ///< a mission to open
        std::int32_t missionStage = -1;
        std::optional<std::string> buttonText;
        std::optional<CardLayoutPackSetup> packSetup; ///< a pack of cards to show
        std::string icon;
    };

    using Strings = std::vector<MetaUTF8String>;

    /// The text to show. What others have written stands in it as they wrote it, without markup.
    static std::string ExpandTokens(std::string text, std::int32_t tokenIndexBase, const Strings& strings, TokenData& data);
    static std::string ExpandTokens(std::string text, std::int32_t tokenIndexBase, const Strings& strings)
    {
        TokenData data;
        return ExpandTokens(std::move(text), tokenIndexBase, strings, data);
    }
};
