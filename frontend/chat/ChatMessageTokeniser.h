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

    /// Makes of a string what stands for it in the text.
    using WriteString = std::string (*)(const std::string& string);
    /// As it was written, without markup, and without a say in the direction of the text around it.
    static std::string Quote(const std::string& string);

    /// The text to show. The strings may come from anybody: only the game's own texts have tokens that count, and all tokens together
    /// bring only so much.
    static std::string ExpandTokens(std::string text, std::int32_t tokenIndexBase, const Strings& strings, TokenData& data,
                                    WriteString writeRawText = &Quote);
    static std::string ExpandTokens(std::string text, std::int32_t tokenIndexBase, const Strings& strings)
    {
        TokenData data;
        return ExpandTokens(std::move(text), tokenIndexBase, strings, data);
    }
};
