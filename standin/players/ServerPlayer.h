// ServerPlayer.h: what the stand-in server keeps of a player.
#pragma once

#include <vector>

#include "engine/Json.h"
#include "player/MetaCard.h"
#include "player/MetaMissions.h"

struct ServerPlayer {
    REFLECTED(ServerPlayer)

    std::string id;       ///< by which he logs in; empty for one that isn't known yet
    std::string publicID; ///< by which others know him, and under which features keep what is his: see ServerMessage::records
    std::string secret;   ///< who doesn't know it can't log in
    std::string session;  ///< of the last login, which ended all earlier ones
    std::string account;  ///< by which he gets the profile on another device: see ServerAccount. Empty for none
    JsonMembers profile;  ///< under the names that the client knows
    std::vector<MetaCard> cards;
    Map<std::string, MetaMissionStat> missionStats;               ///< by the sets of missions
    std::int32_t arenaScore = 0, arenaKills = 0, arenaDeaths = 0; ///< of his last match in the arena
    std::string playedSet, playedMission;                         ///< that he has started and not ended yet; empty for none
    std::int64_t playedSince = 0;                                 ///< in seconds since 1970
    std::string lossText;        ///< the key of what his post tells him if his game is closed in that mission; empty for nothing
    std::int32_t madeUpPace = 0; ///< of a made-up player: about how much of most commodities he gains in a day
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
    std::int32_t lastNumber = 0; ///< of the last request of his session that counted
    std::int64_t lastAsked = 0;  ///< when he asked for it, in seconds since 1970; 0 for never

    /// From now on he is somebody of his own, whom nobody has logged in yet.
    void BecomeNew(std::string newID);
    /// As a file of the content describes him, with a name that can be read, he becomes one who can log in. A public id that he has stays.
    void Begin(std::string newID, DateTime now);
    /// Analytics ask how much money he has ever received. Before he was that player.
    void CountReceived(const ServerPlayer& before);
    /// By a random number from 0 to 100 analytics choose whom to look at.
    void ChooseSample();
    /// Throws a ServerRefusal if he is banned at that time.
    void RefuseIfBanned(DateTime now) const;
    /// A text of his profile as it stands there, or "".
    std::string GetText(std::string_view member) const;
    /// The value of his first card of that kind; 0 if he has none.
    std::int64_t GetAmount(std::string_view friendlyId) const;
    bool Has(std::string_view friendlyId) const;
    /// Makes one if he has none of that kind.
    MetaCard& GetCard(std::string_view friendlyId);
};

/// As lists of cards have it: a carrier, which MetaCard::Unwrap opens.
JsonValue WrapCard(const MetaCard& card);

/// A text that nobody can guess.
std::string MakeServerId();
