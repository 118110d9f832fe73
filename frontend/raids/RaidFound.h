// RaidFound.h: after a mission or a match, the player learns whether he has found a raid boss.
//
//     if (const auto found = std::exchange(*foundRaidBoss, {}))
//         if (const auto boss = co_await ShowFoundRaidBoss(*found, event, RaidBossDiscoveryLocation::campaign))
//             ... // He wants to fight that one now.
//
// HandleRaidBossDiscovery (frontend/events/EventEntry.h) does all of this.
#pragma once

#include "frontend/events/EventItem.h"
#include "frontend/raids/RaidSlots.h"

enum class RaidBossDiscoveryLocation : std::int32_t;

/// A wheel turns if the event tells how likely that was, else only a boss is told of. Nothing happens if the event is over, or if the
/// player doesn't know of raid bosses yet. Returns what he wants to fight now: another boss if he has had another try.
Task<std::optional<MetaRBFound>> ShowFoundRaidBoss(MetaRBFound found, LiveEvent event, RaidBossDiscoveryLocation where);

/// Something that the player's cartel hears of in its chat.
struct RaidBossNews {
    std::string key;          ///< of a text with one value
    std::string value;        ///< the boss's level
    std::int32_t minutes = 0; ///< for which it is of interest
};
inline Global<Event<void(const RaidBossNews& news)>> raidBossNews;

/// As players see it.
struct FoundRaidBoss {
    std::string name; ///< in the player's language; empty for one of which the game knows nothing, like the next
    std::string icon; ///< the path of a material
    std::int32_t slot = 0;
    std::int32_t level = 0; ///< from 0 on
    std::int32_t time = -1; ///< see RaidBossDefinition::time
};
/// Nothing if the player has found none.
std::optional<FoundRaidBoss> DescribeFoundBoss(const MetaRBFound& found);
void TellCartelOfBoss(const EventItem& event, const FoundRaidBoss& boss);
