// RaidSlots.h: the raid bosses of an event as the player sees them. In each slot he finds one after the other, of rising levels, and
// defeats it, alone or with his cartel, before it escapes.
//
//     for (const RaidSlot& slot : GetRaidSlots(*event, raidBossData, cartel.get(), player, ServerClock::GetServerTime()))
//         if (const RaidBoss* boss = slot.GetCurrent()) ...
//
// All are plain functions of what the server has told, so that a screen asks again whenever something has changed.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/GlobalState.h"
#include "server/MetaID.h"
#include "server/ServerTime.h"

enum class RaidBossDiscoveryLocation : std::int32_t;
struct CartelData;
struct EventItem;
struct MetaRBData;

// ---- What the data file and the server tell

struct RaidBossDefinition {
    REFLECTED(RaidBossDefinition)

    std::string code;
    std::string type;
    std::int32_t slot = 0;
    std::int32_t time = 0; ///< how long the cartel's chat shows that it was found, in minutes; below 0 it isn't told
    float chanceStory = 0; ///< these in percent, for an event that has none of its own
    float chanceArena = 0;
    float chancePVP = 0;
    std::vector<std::string> missions;
    std::int64_t hp = 0;    ///< of level 0,
    std::int64_t hpEnd = 0; ///< of level 49,
    std::int64_t hpInc = 0; ///< and how much each further level adds
    std::int64_t coins = 0; ///< the tokens of its reward, in the same way
    std::int64_t coinsEnd = 0;
    std::int64_t coinsInc = 0;
    std::int64_t xp = 0;
    std::string displayName; ///< the key of its name
    std::string cardIcon;    ///< the path of its picture
};
/// In "RaidBoss.JSON". Null if there is none.
const RaidBossDefinition* FindRaidBoss(std::string_view code);

/// Whether the player has found a boss, and how likely that was.
struct MetaRBFound {
    REFLECTED(MetaRBFound)

    KEY("RBPack") std::string rbPack; ///< see ExtractRBPack; empty if he has found none
    KEY("ChanceBase") float chanceBase = 0;
    KEY("ChancePerk") float chancePerk = 0;
    KEY("ChanceVIP") float chanceVIP = 0;
    KEY("ChanceTotal") float chanceTotal = 0;
    KEY("Spun") float spun = 0; ///< below ChanceTotal if he has found one
    KEY("NewMethod") bool newMethod = false;
};

/// What the last reply told that had such a word. Who shows it takes it.
inline Global<std::optional<MetaRBFound>> foundRaidBoss;

// ---- What the player sees

KNOWN_AS("ExpandedRaidData+BossState")
enum class RaidBossState : std::int32_t {
    Locked = 0,                   ///< not found yet
    Active = 1,                   ///< it can be attacked
    Escaped_XPToCollect = 2,      ///< alive, but the player has attacked it
    Defeated_TokensToCollect = 3, ///< with enough help of the player
    Defeated_XPToCollect = 4,     ///< with less
    Historic_Defeated = 5,        ///< there is nothing to collect, as in the next
    Historic_Escaped = 6,
    WaitingForResults = 7 ///< it has just escaped, and the server still counts what the cartel has done
};

struct RaidAttack {
    MetaID profileID;
    std::string name; ///< of a member of the player's cartel; empty for others
    std::int32_t attempts = 0;
    std::int64_t damage = 0;
    bool isClosed = false; ///< he has taken his reward
};

struct RaidBoss {
    std::string code;
    std::int64_t timeFoundRaw = 0; ///< 0 for one that isn't found yet
    ServerTime timeFound;
    std::optional<ServerTime> timeEscapes;
    std::int32_t slot = 0;
    std::int32_t level = 0;
    std::int64_t hpTotal = 0;
    std::int64_t hpCurrent = 0;
    std::int64_t rewardTokens = 0;
    std::int64_t rewardPlayXP = 0;
    std::vector<RaidAttack> attacks; ///< the largest damage first
    RaidBossState state = RaidBossState::Locked;
    bool hasAttacked = false;   ///< the player himself
    bool hasOpenAttack = false; ///< and he hasn't taken his reward

    /// By which the server knows it: see ExtractRBPack.
    std::string BuildRBPack() const;
};

struct RaidSlot {
    std::int32_t slotIndex = 0;
    std::string code;
    const RaidBossDefinition* definition = nullptr; ///< until the next boot. Without one nothing can be found there
    std::int32_t memberCount = 0;                   ///< of the player's cartel
    std::vector<RaidBoss> bosses;                   ///< the oldest first, and at the end the one that may be found next

    /// How many of them are shown: none after one whose reward the player must take first.
    std::int32_t GetVisibleBossCount() const;
    /// That one, or the last. So many steps back for a screen that shows older ones. Null if there is none.
    const RaidBoss* GetCurrent(std::int32_t historicDelta = 0) const;
    const RaidBoss* GetMostRecent() const { return bosses.empty() ? nullptr : &bosses.back(); }
    /// One that isn't over for the player. Null if there is none.
    const RaidBoss* GetAtLevelAndTimeFound(std::int32_t level, std::int64_t timeFound) const;
};

/// One for each boss of the event, in its order. Bosses of another event count for nothing. The player is known by the id that analytics
/// have; his cartel may be null.
std::vector<RaidSlot> GetRaidSlots(const EventItem& event, const MetaRBData& data, const CartelData* cartel, const MetaID& player,
                                   DateTime now);
/// Null if there is none, and for a text that is no pack.
const RaidBoss* FindRaidBoss(const std::vector<RaidSlot>& slots, std::string_view rbPack);
/// How likely the player finds one there, in percent.
float GetRaidChance(const EventItem& event, const MetaRBData& data, RaidBossDiscoveryLocation where);
/// What a boss of that level has, of a definition's three numbers and the server's factors by level.
std::int64_t GetRaidBossValue(std::int32_t level, std::int64_t start, std::int64_t end, std::int64_t increment,
                              const std::vector<double>& curve);
