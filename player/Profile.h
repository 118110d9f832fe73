// Profile.h: what the game server keeps of the player himself, beside his cards.
#pragma once

#include <vector>

#include "server/MetaID.h"
#include "server/MetaUTF8String.h"
#include "server/ServerTime.h"

/// Who may begin a private chat with the player.
enum class PrivateChatStatus : std::int32_t {
    OptIn = 0,
    OptOut = 1,
    ApproveFirst = 2 ///< whom he has let in
};

/// What a role may allow. The server's constants have a mask for each role, in which these are the numbers of the bits.
enum class MetaUserPermitIndex : std::int32_t {
    ProfileBan = 0,
    ChatBan = 1,
    Shout = 2,
    Gift = 3,
    CartelEventAfterJoin = 4,
    ContributeLeaderboard = 5,
    ShowInviteID = 6,
    RenameProfile = 7,
    SnapshotChat = 8,
    ChangeRole = 9,
    ShowInternalDetails = 10,
    UnbanUsers = 11,
    SetAvailability = 12,
    TransferAdminChat = 13,
    ChatTranslate = 14,
    DeleteChatMsg = 15,
    ChatInRecruitRoom = 16
};

/// Times that there aren't are the earliest moment.
struct Profile {
    REFLECTED(Profile)

    KEY("Name") MetaUTF8String name;
    KEY("AdminID") std::string adminID;      ///< by which our support finds him
    KEY("InviteID") std::string inviteID;    ///< which he gives to friends
    KEY("CartelUID") MetaID cartelUID;       ///< not valid if he is in none
    KEY("ReqCartelMsg") MetaID reqCartelMsg; ///< his request to join one, while nobody has answered it
    KEY("FirstLogin") ServerTime firstLogin;
    KEY("LastHealthUpdate") ServerTime lastHealthUpdate;
    KEY("RenameCool") ServerTime renameCool; ///< before which he can't change his name
    KEY("Health") float health = 0;
    KEY("Specere") bool specere = false; ///< some features are hidden from him
    KEY("InviteUsed") bool inviteUsed = false;
    KEY("InviterID") std::string inviterID;    ///< of who invited him
    KEY("Language") std::int64_t language = 0; ///< one bit for each language
    KEY("NGC4826") std::int32_t role = 0;      ///< 0 for those who only play
    KEY("InitialRewardIndex") std::int32_t initialRewardIndex = 0;
    KEY("InitialRewardTime") ServerTime initialRewardTime;
    KEY("ConstantRewardIndex") std::int32_t constantRewardIndex = 0;
    KEY("ConstantRewardTime") ServerTime constantRewardTime;
    KEY("ConsumedOffers") std::vector<std::string> consumedOffers;
    KEY("ChatBanUntil") ServerTime chatBanUntil;
    KEY("ABRnds") std::vector<float> abRnds; ///< from 0 to 100: by them experiments tell players apart
    KEY("Country") std::string country;
    KEY("Random2") float random2 = 0;              ///< by it analytics choose whom to look at
    KEY("PushNotifs") std::int32_t pushNotifs = 0; ///< one bit for each kind of notification
    KEY("PushFBaseID") std::string pushFBaseID;
    KEY("UtcOffset") std::int32_t utcOffset = 0; ///< in minutes
    KEY("PMStatus") PrivateChatStatus pmStatus = PrivateChatStatus::OptIn;
    KEY("NotAvailable") bool notAvailable = false;
    KEY("Eridanus") bool eridanus = false;
    KEY("AnalTU") bool analTU = false; ///< a tester, whom analytics leave out
    KEY("RL") bool rL = false;         ///< his log is sent to us

    /// Whether he is one of ours, who may try what others don't see yet.
    bool IsStaff() const { return role == 4730 || role == 5148; }
    /// For the log and for our support, in lines. It has no secret.
    std::string ToString() const;
};
