// RaidBosses.h: the raid bosses that players have found, each for himself or with his cartel.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "analytics/AnalyticsDataManager.h"
#include "player/MissionRequests.h"

struct EventItem;
struct MetaRBFound;
struct ServerMessage;

/// Of one event. Kept by the public id of the player, or by the id of his cartel.
struct RaidRecord {
    REFLECTED(RaidRecord)

    std::int64_t event = 0; ///< when it began, in seconds since 1970
    std::vector<MetaRaidBoss> bosses;
};

/// A player who has looked at the bosses finds new ones. Kept by his public id.
struct RaidHunt {
    REFLECTED(RaidHunt)

    std::int64_t event = 0;
    std::int32_t misses = 0; ///< since he has found the last one

    // Of the last miss.
    bool canTryAgain = false;
    RaidBossDiscoveryLocation place = RaidBossDiscoveryLocation::campaign;
    std::int32_t perkBonus = 0;
};

/// What he has left, if he can be attacked now; else 0. The pack names him.
std::int64_t GetBossHealth(ServerMessage& message, const EventItem& event, const std::string& pack);
/// By the player. It counts as his even if others have felled the boss, or the raid has ended, since he began.
void HitBoss(ServerMessage& message, const EventItem& event, const std::string& pack, std::int64_t damage);
/// The player finds one in a slot that has none now: that of the code, or any for an empty one. Returns its pack; empty if there is none.
std::string FindBoss(ServerMessage& message, const std::string& code);
/// With that chance in per cent, which perks raise by so many per cent of itself, and the luck of VIPs by some points. What came of it is
/// for the caller to say.
MetaRBFound MakeRoll(const ServerMessage& message, float chance, std::int32_t perkBonus = 0);
/// After a mission or a match there, the player may find one. The reply tells it, and of a miss, too, if his game shows how likely it was.
void LookForBoss(ServerMessage& message, RaidBossDiscoveryLocation where, std::int32_t perkBonus);
/// Once after a miss. Throws a ServerRefusal if there was none.
void LookAgain(ServerMessage& message);
/// What nobody has collected before the end of that raid, all find in their post.
void PayBosses(ServerMessage& message, const EventItem& event);
