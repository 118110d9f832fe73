// ArenaRewards.h: what a match in the arena brings, each with the player's buffs. Screens that show it beforehand ask the same functions.
#pragma once

struct ArenaMatch;

// Ranks begin at 0 for the best; -1 is none.

// ---- Whole units of cash. 0 for a kind that the match doesn't include

/// Buffs only add to that of the first place.
int GetArenaRewardRank(const ArenaMatch& match, int rank, bool includePerks);
/// By how much they do.
int GetArenaRewardPerk(const ArenaMatch& match, int rank);
int GetArenaRewardWinStreak(const ArenaMatch& match);
/// By its tier, see MissionManager::GetKillingSpreeTier.
int GetArenaRewardKillingSpree(const ArenaMatch& match, int tier);
int GetArenaRewardZeroDeaths(const ArenaMatch& match);
int GetArenaRewardHeadshots(const ArenaMatch& match, int numHeadshots);
int GetArenaRewardPickups(const ArenaMatch& match, int numArenaCashPickups);

// ---- Points for the player's cartel, and those of a hero of the arena

int GetArenaRewardClanPoints(const ArenaMatch& match, int rank);
int GetArenaRewardArenaHero(const ArenaMatch& match, int rank);
/// How many of them the first place has by the win streak alone.
int GetArenaRewardCPWinStreak(const ArenaMatch& match);
int GetArenaRewardHPWinStreak(const ArenaMatch& match);
