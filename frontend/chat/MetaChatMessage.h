// MetaChatMessage.h: what the server tells of chats: their messages, and the rooms in which some players are among themselves.
#pragma once

#include <vector>

#include "player/AccountRequests.h"
#include "server/ServerTime.h"

enum class MetaChatType : std::int32_t {
    Free1 = 0,
    DEPRECATED_CartelChat = 1,
    CartelRecruit = 2,      ///< a cartel looks for members,
    SeekCartel = 3,         ///< or a player for a cartel
    AdminChat = 4,          ///< the game itself writes: a title, the key of a text, a button and its link
    CartelJoinRequest = 5,  ///< a player asks the cartel to let him in
    CartelRequestCards = 6, ///< he asks its members for cards
    NewGlobal = 7,          ///< in these two the first string is the key of a text, and the others are for its tokens
    NewCartel = 8
};

struct MetaChatMessage {
    REFLECTED(MetaChatMessage)

    KEY("InternalID") MetaID internalID;
    KEY("TimeStamp") ServerTime timeStamp;
    KEY("MsgType") MetaChatType msgType = MetaChatType::Free1;
    KEY("Strs") std::vector<MetaUTF8String> strs;
    KEY("Recip") std::vector<MetaID> recip; ///< those members of the cartel for whom it is; empty for all
    KEY("Name") MetaUTF8String name;        ///< of the sender, as are the following
    KEY("ProfileID") MetaID profileID;
    KEY("XP") std::int32_t xp = 0;
    KEY("CB") std::int64_t cb = 0; ///< a bit for each of his crowns
    KEY("MemberFlags") std::int32_t memberFlags = 0;
    KEY("CartelID") MetaID cartelID;
    KEY("CartelName") MetaUTF8String cartelName;
    KEY("CartelIcon") std::int32_t cartelIcon = 0; ///< the codex of its emblem
    KEY("VIPPoints") std::int32_t vipPoints = 0;

    /// One of `strs`, or "".
    const std::string& Text(std::size_t index) const;

    // ---- The sender. Some kinds tell of him in their strings.

    std::string SenderName() const; ///< not of AdminChat, which has a title
    MetaID SenderID() const;
    std::int32_t SenderXP() const;
    MetaCartelRank Rank() const;
    std::int32_t League() const { return Bits(6, 8); }
    MetaChatUserRole UserRole() const { return static_cast<MetaChatUserRole>(Bits(14, 4)); }
    std::int32_t RoleCode() const; ///< that of profiles with which others may do the same as with him
    bool IsVIPMember() const { return Bits(29, 2) != 0; }
    bool IsZubMember() const { return UserRole() == MetaChatUserRole::ZubMember || UserRole() == MetaChatUserRole::CustomerSupport; }
    bool IsChatModerator() const { return UserRole() == MetaChatUserRole::ChatModerator; }
    bool IsZubHelper() const { return UserRole() == MetaChatUserRole::ZubHelper; }

    // ---- What only some kinds have; 0 or nothing for the others

    std::int64_t Trophies() const;                 ///< of who looks for a cartel
    std::vector<std::string> CardRequests() const; ///< by their friendly ids

    /// The first string of others may be the name of a player.
    bool HasTemplate() const { return msgType == MetaChatType::NewGlobal || msgType == MetaChatType::NewCartel; }
    /// A cartel looks for members, or a player for a cartel.
    bool IsRecruiting() const { return msgType == MetaChatType::CartelRecruit || msgType == MetaChatType::SeekCartel; }
    /// A player has typed it, and no template.
    bool IsTyped() const { return HasTemplate() && Text(0) == "TX_CHATMESSAGE_Player"; }
    /// It tells the cartel of a boss that one has found.
    bool IsFoundBoss() const { return HasTemplate() && Text(0).starts_with("TX_CARTELMESSAGE_RaidBossDiscovered"); }

    bool operator==(const MetaChatMessage&) const = default;

    /// For those who write them.
    static std::int32_t PackFlags(MetaCartelRank rank, std::int32_t league, MetaChatUserRole role, bool isVIP);

private:
    std::int32_t Bits(int first, int count) const
    {
        return static_cast<std::int32_t>(std::uint32_t(memberFlags) >> first & ((1U << count) - 1));
    }
};

/// All that there is in a room. With an empty hash, nothing has changed since the one that was sent.
struct MetaChatMessageAll {
    REFLECTED(MetaChatMessageAll)

    KEY("Hash") std::string hash;
    KEY("Messages") std::vector<MetaChatMessage> messages;
};

enum class PrivateChatRoomType : std::int32_t { Private = 0, Group = 1 };
enum class PrivateChatRoomStatus : std::int32_t { Enabled = 0, Disabled = 1, WaitApproval = 2 };

/// A room of two players, or of a group.
struct MetaPrivateChatRoom {
    REFLECTED(MetaPrivateChatRoom)

    KEY("TimeStamp") ServerTime timeStamp; ///< of the last message
    KEY("RoomType") PrivateChatRoomType roomType = PrivateChatRoomType::Private;
    KEY("RoomStatus") PrivateChatRoomStatus roomStatus = PrivateChatRoomStatus::Enabled;
    KEY("Name") MetaUTF8String name;
    KEY("LastMessage") MetaUTF8String lastMessage; ///< may be the key of a text
    KEY("LastSender") MetaID lastSender;
    KEY("OtherID") MetaID otherID; ///< the other player, as are the following
    KEY("XP") std::int64_t xp = 0;
    KEY("CB") std::int64_t cb = 0;
    KEY("League") std::int32_t league = 0;
    KEY("CartelID") MetaID cartelID;
    KEY("CartelName") MetaUTF8String cartelName;
    KEY("CartelIcon") std::int32_t cartelIcon = 0;
    KEY("UIDs") std::vector<MetaID> uids; ///< by which the server knows the room: two at least
    KEY("Owner") bool owner = false;      ///< the player has begun it
    KEY("Unread") bool unread = false;

    /// Tells it from the player's others. Empty for one that the server can't know.
    std::string Key() const;
    bool operator==(const MetaPrivateChatRoom&) const = default;
};

struct MetaPrivateChatRoomResp {
    REFLECTED(MetaPrivateChatRoomResp)

    KEY("TimeStamp") std::string timeStamp; ///< which the next request sends back
    KEY("Rooms") std::vector<MetaPrivateChatRoom> rooms;
};
