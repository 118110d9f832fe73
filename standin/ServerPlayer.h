// ServerPlayer.h: what the stand-in server keeps of a player.
#pragma once

#include <vector>

#include "engine/Json.h"
#include "player/MetaCard.h"
#include "player/MetaMissions.h"

struct ServerPlayer {
    REFLECTED(ServerPlayer)

    std::string id;      ///< empty for one that isn't known yet
    std::string secret;  ///< who doesn't know it can't log in
    std::string session; ///< of the last login, which ended all earlier ones
    std::string account; ///< by which he gets the profile on another device: see ServerAccount. Empty for none
    JsonMembers profile; ///< under the names that the client knows
    std::vector<MetaCard> cards;
    Map<std::string, MetaMissionStat> missionStats;               ///< by the sets of missions
    std::int32_t arenaScore = 0, arenaKills = 0, arenaDeaths = 0; ///< of his last match in the arena
    std::string playedSet, playedMission;                         ///< that he has started and not ended yet; empty for none
    /// How he was when his game last heard of him, if somebody else has changed him since; else empty.
    std::vector<ServerPlayer> asTold;
    std::string hotTweak;  ///< the digest of the settings that may change in a running game, as his knows them; empty if it just got them
    bool hasNamed = false; ///< himself, which is free once

    std::int64_t bannedUntil = 0; ///< in seconds since 1970
    std::int64_t chatBannedUntil = 0;
    std::string transferCode; ///< with it he can go on on another device, until that second
    std::int64_t transferCodeEnd = 0;

    /// What he asked for last, and got. If the reply was lost, the request comes again, and mustn't be done twice.
    std::string lastRequest;
    std::string lastReply;

    /// From now on he is somebody of his own, whom nobody has logged in yet.
    void BecomeNew(std::string newID);
    /// As a file of the content describes him, with a name that can be read, he becomes one who can log in.
    void Begin(std::string newID, DateTime now);
    /// Throws a ServerRefusal if he is banned at that time.
    void RefuseIfBanned(DateTime now) const;
    /// Makes one if he has none of that kind.
    MetaCard& GetCard(std::string_view friendlyId);
};

/// A text that nobody can guess.
std::string MakeServerId();
