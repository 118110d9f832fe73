// ChallengeReports.h: tells analytics, once in a season, which challenges the player has completed and which rewards he has reached.
#pragma once

struct ChallengeSeason;

/// Whenever he looks at his challenges: that is when the game learns of it. What was told is noted in a file of his.
void ReportChallenges(const ChallengeSeason& season);
