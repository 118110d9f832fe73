// MetaCartel.h: what the server tells of cartels, the clans of this game, and of who is in them.
#pragma once

#include "player/MetaProfiles.h"

struct MetaCartel {
    REFLECTED(MetaCartel)

    KEY("InternalID") MetaID internalID;
    KEY("Name") MetaUTF8String name;
    KEY("Motto") MetaUTF8String motto;
    KEY("Icon") std::int32_t icon = 0;           ///< the codex of its emblem
    KEY("Languages") std::int64_t languages = 0; ///< a bit for each that it speaks, as LanguageInfo::maskBitIndex tells
    KEY("Motd") MetaUTF8String motd;             ///< the message of the day
    KEY("Access") MetaCartelAccess access = MetaCartelAccess::AnyoneCanJoin;
    KEY("NumMembers") std::int32_t numMembers = 0;
    KEY("Score") std::int32_t score = 0;
    KEY("Trophies") std::int32_t trophies = 0; ///< of all members
    KEY("MinLevel") std::int32_t minLevel = 0;
    KEY("MinTrophies") std::int32_t minTrophies = 0; ///< that a player needs to join
    KEY("MaxVIPToken") std::int32_t maxVIPToken = 0;
    KEY("IconLeagueCartel") std::int32_t iconLeagueCartel = 0;
    KEY("HaloCartel") ServerTime haloCartel;

    /// For the log.
    std::string ToString() const;
};

/// Times that there aren't are the earliest moment.
struct MetaCartelMember {
    REFLECTED(MetaCartelMember)

    KEY("Name") MetaUTF8String name;
    KEY("Rank") MetaCartelRank rank = MetaCartelRank::Leader;
    KEY("InternalID") MetaID internalID; ///< of the membership, by which his rank is changed
    KEY("ProfileID") MetaID profileID;   ///< that of ProfileManager::GetAnalID
    KEY("FaceBookID") std::string faceBookID;
    KEY("NGC4826") std::int32_t role = 0; ///< as in Profile
    KEY("VIPSub") std::int32_t vipSub = 0;
    KEY("TroopDonations") std::int64_t troopDonations = 0;
    KEY("League") std::int32_t league = 0;
    KEY("RaidBossAttacks") std::int64_t raidBossAttacks = 0;
    KEY("LastActive") ServerTime lastActive;
    KEY("Joined") ServerTime joined;
    KEY("HeadPack") std::int64_t headPack = 0; ///< the codex of his picture: see XUIProfileIcon
    KEY("EventTS") std::int64_t eventTS = 0;   ///< of which event the next two are
    KEY("EventValues") std::vector<std::int64_t> eventValues;
    KEY("EventKills") std::int64_t eventKills = 0;
    KEY("Level") std::int64_t level = 0;
    KEY("XP") std::int64_t xp = 0;
    KEY("Trophies") std::int64_t trophies = 0;
    KEY("GearPoints") std::int64_t gearPoints = 0;
    KEY("WeaponPoints") std::int64_t weaponPoints = 0;
    KEY("PerkPoints") std::int64_t perkPoints = 0;
    KEY("VIPPoints") std::int64_t vipPoints = 0;
    KEY("CartelPoints") std::int64_t cartelPoints = 0;
    KEY("ArenaHeroPoints") std::int64_t arenaHeroPoints = 0;
    KEY("Crowns") MetaUTF8String crowns; ///< "3:1700000000&5:1800000000": their numbers, and when they end, in seconds since 1970
    KEY("Specere") bool specere = false; ///< he has a black spot
    KEY("MadeUp") bool isMadeUp = false; ///< nobody plays him, and he is only there to be looked at
    KEY("ArenaMax") std::int64_t arenaMax = 0;
    KEY("ArenaMaxTS") std::int64_t arenaMaxTS = 0;

    bool VIPMember() const { return vipSub != 0; }
    /// Of those that he still has, as ProfileManager::GetCrownMask.
    std::uint64_t CrownsMask() const;
    /// For the log.
    std::string ToString() const;
};
