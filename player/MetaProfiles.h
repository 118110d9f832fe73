// MetaProfiles.h: what the server tells of other players.
#pragma once

#include "player/MetaCard.h"
#include "server/MetaUTF8String.h"

enum class MetaCartelRank : std::int32_t { Leader = 0, CoLeader = 1, Elder = 2, Member = 3, Banished = 4, Unknown = 5 };
/// Who can join a cartel.
enum class MetaCartelAccess : std::int32_t { AnyoneCanJoin = 0, InviteOnly = 1 };

/// What everybody may see of a player.
struct MetaProfilePeek {
    REFLECTED(MetaProfilePeek)

    KEY("InviteID") std::string inviteID;
    KEY("Name") MetaUTF8String name;
    KEY("CartelUID") MetaID cartelUID;
    KEY("Language") std::int64_t language = 0; ///< one bit for each language
    KEY("NGC4826") std::int32_t role = 0;      ///< 0 for those who only play
    KEY("CartelName") MetaUTF8String cartelName;
    KEY("Icon") std::int32_t icon = 0;
    KEY("Rank") MetaCartelRank rank = MetaCartelRank::Leader;
    KEY("PBans") std::int32_t pBans = 0;
    KEY("CBans") std::int32_t cBans = 0;
    KEY("RL") bool rL = false;
    KEY("RB") bool rB = false;
    KEY("Specere") bool specere = false;
    KEY("Cards") std::vector<MetaCard> cards; ///< carriers, until UnpackCards

    void UnpackCards();
};

/// A copy that the server has kept of a profile.
struct MetaProfileClonePeek {
    REFLECTED(MetaProfileClonePeek)

    KEY("TimeStamp") std::optional<ServerTime> timeStamp;
    KEY("InternalID") MetaID internalID;
    KEY("Name") MetaUTF8String name;
    KEY("Version") std::int32_t version = 0;
    KEY("Scope") std::int32_t scope = 0;
};

struct MetaAdminUser {
    REFLECTED(MetaAdminUser)

    KEY("InternalID") MetaID internalID;
    KEY("Name") MetaUTF8String name;
};

struct MetaBannedUser {
    REFLECTED(MetaBannedUser)

    KEY("ProfileID") MetaID profileID;
    KEY("Name") MetaUTF8String name;
    KEY("BanType") std::int32_t banType = 0;
};

/// With it a player moves his profile to another device.
struct MetaTransferCode {
    REFLECTED(MetaTransferCode)

    KEY("Code") std::string code;
    KEY("ValidTill") std::optional<ServerTime> validTill;
};
