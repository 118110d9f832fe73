// VictoryTrophies.h: how many trophies a victory brings. The lobby and the map show it, and the server counts by the same rates:
//
//     const VictoryTrophies trophies = VictoryTrophies::Find(stake);
//     text->SetText(FormatNumber(trophies.GetSure()));
#pragma once

#include <cstdint>
#include <string>

class PVPMatchDefinition;
struct MetaConsts;

/// What both sides know.
struct TrophyRates {
    const MetaConsts& consts;
    float liveFactor = 1; ///< of the server's scheduled tweaks

    int Scale(int trophies) const;
    /// For the match itself: only this grows with the stake, which is from 1 on. A stake beyond the list counts as the nearest one.
    int GetOfStake(int stake) const;
    int GetOfStreak(std::int64_t streak) const;
    /// In the highest region that the player has opened. -1 if regions make no difference.
    int GetOfRegion(std::int64_t region) const;
};

struct WinStreak {
    std::int64_t raw = 0;     ///< victories without a defeat between
    std::int64_t max = 0;     ///< so many count with the player's weapon
    std::int64_t counted = 0; ///< of these
};
/// With that weapon. Without one all count.
WinStreak FetchWinStreak(const std::string& weaponID);
/// With the weapon that he has for the selected match.
WinStreak FetchWinStreak();

struct VictoryTrophies {
    int stake = 0;
    int weapon = 0;
    int region = 0;
    int streak = 0;
    // Perks and squad members may need luck: without any, and with all.
    int perkLow = 0;
    int perkHigh = 0;
    int squadLow = 0;
    int squadHigh = 0; ///< also with two shots in the head
    bool isDoubled = false;

    int GetSure() const { return GetSum(perkLow + squadLow); }
    int GetBest() const { return GetSum(perkHigh + squadHigh); }

    /// For the player as he is, with what he takes along to matches.
    static VictoryTrophies Find(int stake, const PVPMatchDefinition* match);
    /// In the selected match.
    static VictoryTrophies Find(int stake);

private:
    int GetSum(int ofLuck) const { return (isDoubled ? 2 : 1) * (stake + weapon + region + streak + ofLuck); }
};
