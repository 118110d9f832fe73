// MatchTrophies.h: what the player's buffs add to the trophies of a match. Chance has a part in it, so it's drawn once, as the match
// starts.
#pragma once

struct MatchTrophies {
    static MatchTrophies Draw();

    int perkWin = 0;
    int squadWin = 0;
    int weaponWin = 0;
    int headShot1 = 0; ///< for the first round that was won by a shot in the head, and for the next one
    int headShot2 = 0;
    int loss = 0;           ///< all that a defeat costs
    int keepWinStreak = 0;  ///< his chance to keep the streak after a defeat, in percent
    int winStreakRoll = 0;  ///< from 0 to 99: below that chance it's kept
    int perkWinForSure = 0; ///< what perkWin is without luck

    /// What so many rounds bring that were won by shots in the head.
    int GetHeadShots(int count) const { return (count > 0 ? headShot1 : 0) + (count > 1 ? headShot2 : 0); }
    bool KeepsWinStreak() const { return winStreakRoll < keepWinStreak; }
    /// By how much a defeat costs him more than others, or less if it's below 0.
    int GetLossChange() const;
};
