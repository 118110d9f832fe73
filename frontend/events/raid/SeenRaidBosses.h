// SeenRaidBosses.h: which raid bosses the player has last seen, so that each result is celebrated once.
#pragma once

struct RaidBoss;

/// In that state: found, defeated or escaped. False for a state that is no news.
bool HasSeenRaidBoss(const RaidBoss& boss);
void NoteSeenRaidBoss(const RaidBoss& boss);
