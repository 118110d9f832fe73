// ChatMessages.h: what stands in the chats. The server writes some of it itself:
//
//     TellCartelRoom(message, cartel.id, message.player, "TX_CARTELMESSAGE_JoinCartel");
#pragma once

#include "frontend/chat/MetaChatMessage.h"
#include "player/Profile.h"
#include "standin/MessageRegistration.h"

struct MetaConsts;

struct ServerChatMessage {
    REFLECTED(ServerChatMessage)

    MetaChatMessage message;             ///< nobody hears of it before its time
    std::optional<ServerTime> visibleTo; ///< for ever without it
};

/// A record. That for all players of a language has its code as id, that of a cartel "cartel." and its id, a private one those of its two
/// players.
struct ServerChatRoom {
    REFLECTED(ServerChatRoom)

    static constexpr std::size_t maxMessages = 100;

    std::vector<ServerChatMessage> messages; ///< by their times
    std::vector<std::string> players;        ///< of a private room, by their public ids: who has begun it first

    /// The oldest goes if there are too many.
    void Add(MetaChatMessage message, std::optional<ServerTime> visibleTo = {});
    /// What the sender may see, the newest so many, with a hash over it. Without messages if he has that hash already. Only some members of
    /// a cartel see who asks to join.
    MetaChatMessageAll Tell(const ServerMessage& message, const std::string& knownHash, std::int32_t count, bool hasRequests = true) const;
};

/// In which rooms a player is. Kept by his public id.
struct ServerChatList {
    REFLECTED(ServerChatList)

    std::vector<std::string> rooms; ///< their ids as records
    bool hasBegun = false;          ///< somebody has greeted him
};

/// What players have complained about, or what our own people have kept. Each has an id of its own.
struct ServerChatCopy {
    REFLECTED(ServerChatCopy)

    std::string name, by;
    std::vector<ServerChatMessage> messages;
};

/// With its sender and the present time. A resident of a cartel is a player like any other here.
MetaChatMessage MakeChatMessage(const ServerMessage& message, const ServerPlayer& sender, MetaChatType type,
                                std::vector<std::string> texts);

std::string GetCartelRoomID(const std::string& cartel);
/// The text is the key of one in which RawText:0 is the player.
void TellCartelRoom(ServerMessage& message, const std::string& cartel, const ServerPlayer& player, const char* text);
/// Those who may let him in see it.
void AskCartelRoom(ServerMessage& message, const std::string& cartel, const std::string& text);
/// What made-up players write: the file server/Chat.json.
struct ServerChatTexts {
    REFLECTED(ServerChatTexts)

    struct Written {
        REFLECTED(Written)

        std::string player; ///< by his public id
        ServerTime time;
        MetaChatType type = MetaChatType::NewGlobal;
        std::vector<std::string> texts; ///< MetaChatMessage::strs. With one alone he has typed it
    };
    std::vector<Written> global;      ///< what stands in the room for all from the beginning
    std::vector<std::string> answers; ///< some seconds after somebody has written
    Written greeting;                 ///< one writes it to each new player
    std::vector<std::string> privateAnswers;
    Map<std::string, Map<std::string, std::string>> translations; ///< by the code of the language, and the text

    static ServerChatTexts Read(const ServerMessage& message);
    /// As it is if nobody has translated it.
    std::string Translate(const std::string& text, const std::string& language) const;
    std::vector<std::string> Translate(std::vector<std::string> texts, const std::string& language) const;
};
/// The code of the language that the sender's game speaks, such as "de"; "" if nobody knows it.
std::string GetLanguage(const ServerMessage& message);
/// One of these players answers there, if there is any. What he says, he says some seconds later.
void AnswerChat(const ServerMessage& message, ServerChatRoom& room, const std::vector<const ServerPlayer*>& players, MetaChatType type,
                const std::vector<std::string>& texts);

/// He doesn't ask any more, or has got an answer.
void RemoveJoinRequests(ServerMessage& message, const std::string& cartel, const std::string& player);

// ---- What clients may do. Each throws a ServerRefusal if it isn't allowed

/// What a player writes into a room, checked. Only typed texts and, with isCartel, those that tell of a success.
std::vector<std::string> ReadChatLine(const ServerMessage& message, const ServerChatRoom& room, bool isCartel, std::int32_t maxLength);
void CheckPermit(const ServerMessage& message, const MetaConsts& consts, MetaUserPermitIndex permit);
/// Whether it has no line breaks and the like, which would tear the lists in which others see a name.
bool IsOneLine(std::string_view text);
/// What players may write, by the sender's role.
std::int32_t GetMaxLength(const ServerMessage& message, std::int32_t usual, std::int32_t forStaff);
