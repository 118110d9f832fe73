// LeagueManager.h: the ladder of leagues. Trophies of matches bring a player into one of them, and each month it rewards him.
#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "player/CardStore.h"

class IDataFileProvider;

struct LeagueItem {
    REFLECTED(LeagueItem)

    // So many trophies its players have.
    KEY("demotion") std::int32_t min = 0;
    KEY("promotion") std::int32_t max = 0;           ///< -1 if there is no limit
    KEY("Rewards") std::vector<std::string> rewards; ///< of a month
    std::string colour;                              ///< of its background and text: "FF8000"
    std::string colour2;
    std::int32_t chestIndex = 0; ///< the picture of the chest with its rewards
    std::string uacEvent;        ///< the milestone of who reaches it, or empty

    TRANSIENT std::int32_t index = 0; ///< in the ladder, from 0 on

    // Magenta if they can't be read.
    Color GetColourBG() const;
    Color GetColourText() const;
    /// One without rewards stands for players who aren't in any yet.
    bool GetIsVisible() const { return !rewards.empty(); }
    std::string GetName() const;
    std::string GetIconAtlasSprite() const;
    /// "100 – 199"
    std::string GetTrophyRangeAsText() const;
};

/// The server decides who is in which. Leagues stay where they are until the next boot; null stands for none.
class LeagueManager
{
public:
    // ---- The player's

    /// His card with it all.
    static SharedCard GetLeagueCard();
    static const LeagueItem* GetPlayerLeague();
    static std::int64_t GetPlayerLeagueTrophyCount();
    static bool GetHasLeagueRewardsToCollect();
    /// To which these belong.
    static const LeagueItem* GetPlayerRewardsLeague();
    /// With how many trophies those who have more begin the next month.
    static std::int64_t GetTrophyResetValue();

    // ---- The month, in UTC

    /// From 1 to 12.
    static std::int32_t GetPeriodIndex();
    static std::chrono::milliseconds GetPeriodRemaining();

    // ---- The ladder, from the lowest league on

    static std::int32_t GetCount();
    static const LeagueItem* GetAt(std::int64_t index);
    /// That of beginners for who is in none that is shown.
    static std::string GetShield(std::int64_t index);
    static const LeagueItem* GetFirstRewardedLeague();
    /// The lowest that takes players with so many.
    static const LeagueItem* GetFromTrophyCount(std::int64_t leagueTrophyCount);

    static void LoadData(IDataFileProvider& provider);
    static void SetLeagues(std::vector<LeagueItem> leagues);
};
