/*
 * Counts a mission's time down from its challenge timer.
 */
#include "missions/play/TimeLimit.h"

#include "missions/play/MissionInstance.h"
#include "missions/play/arena/ArenaMatch.h"

TimeLimit::TimeLimit(const MissionInstance& mission)
{
    if (mission.IsPVP() || mission.GetChallengeTimer() <= 0)
        return;
    secondsLeft = mission.GetChallengeTimer();
    isShown = !mission.arenaMatch || mission.arenaMatch->showsTimer;
}

// True only in the call that uses up the time: with 0.5 left, 0.6 ends it, and later calls return
// false.
bool TimeLimit::Pass(float seconds)
{
    if (!secondsLeft)
        return false;
    *secondsLeft -= seconds;
    if (*secondsLeft > 0)
        return false;
    secondsLeft.reset();
    return true;
}
