// ChatMessageLook.h: what the player reads of a message in a chat, whatever its kind.
#pragma once

#include "frontend/chat/ChatMessageTokeniser.h"
#include "frontend/chat/MetaChatMessage.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

struct UIColourContainerChat;
struct UIColourContainerChatType;

struct ChatMessageLook {
    std::string name;                 ///< of the sender, as he wrote it. Of the game itself a title
    std::optional<PlayerInfo> sender; ///< nothing if the text tells of him
    std::string text;                 ///< with markup
    std::string positive, negative;   ///< the texts of its buttons; empty for none
    ChatMessageTokeniser::TokenData tokens;

    /// Whatever a changed client has put into it, it has no markup of its own and is quick to lay out.
    static ChatMessageLook Of(const MetaChatMessage& whole);
    /// That of its kind.
    static const UIColourContainerChatType& GetColours(const UIColourContainerChat& scheme, const MetaChatMessage& message,
                                                       ChatMessageTokeniser::TokenData::Type type);
};

/// What players write may begin with whom they answer. Nothing else has this sign.
inline constexpr char replySeparator = '\x1F';
/// As it's sent: with that sign behind the beginning that was there already, if that still is.
std::string JoinReply(const std::string& written, const std::string& beginning);
/// The beginning, which is empty for what is no answer, and the rest.
std::pair<std::string, std::string> SplitReply(const std::string& message);
