// Highscores.h: who is first on a board, for those who show nothing else of it.
//
//     if (const Highscore best = GetHighscore_Leaderboard("Week")) // In each frame: it comes when the server has told it.
//         Show(best->name.text, best->value);
#pragma once

#include <memory>
#include <string_view>

struct MatchDefinition;
struct MetaLBSlot;

/// Null if nobody is, or if it isn't known yet.
using Highscore = std::shared_ptr<const MetaLBSlot>;

/// Since the match began its present turn in the schedule.
Highscore GetHighscore_Arena(const MatchDefinition& match);
/// In the present season.
Highscore GetHighscore_Leaderboard(std::string_view code);

/// Of all boards, those of events and these are fetched anew when they are next needed, as after the player has changed to another cartel.
void ClearLeaderboardCaches();
