// ArenaRewardTable.h: what the server's constants say of the arena's rewards, before any buffs of the player. The game and the server both
// look here, so that they agree.
#pragma once

#include <cstdint>
#include <string_view>

struct MetaConsts;

/// A list that is too short counts as if its last entry went on, if nothing else is said.
class ArenaRewardTable
{
public:
    explicit ArenaRewardTable(const MetaConsts& consts) : consts(consts) {}

    // ---- Cash

    /// 0 for places beyond the list, and for -1, which is none.
    float GetRank(int rank) const;
    float GetWinStreak(int winStreak) const;
    /// By its tier, from 1 on. 0 for none.
    float GetKillingSpree(int tier) const;
    float GetZeroDeaths() const;
    float GetHeadshot() const;
    float GetPickup() const;
    /// Of a player who has played so many matches. 0 beyond the list.
    int GetFirstPlayBonus(std::int64_t plays) const;
    /// By which cash and the cartel's points grow for who spends so much energy.
    float GetEnergyFactor(std::int32_t energy) const;

    // ---- Points. The percentages are those of the player's buffs; only the first place has a streak

    int GetClanPoints(int rank, int winStreak, float factor, int percent) const;
    int GetHeroPoints(int rank, int winStreak, bool isPotEmpty, int percent) const;

    /// Whether a list such as "RANK+HEADSHOTS" has the kind.
    static bool Includes(std::string_view kinds, std::string_view kind);

private:
    const MetaConsts& consts;
};
