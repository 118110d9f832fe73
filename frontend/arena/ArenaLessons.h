// ArenaLessons.h: what lessons do on the arena's screen, above all for a player who needs cash: see ArenaTarget.
#pragma once

#include <string_view>

/// He begins a match.
void FinishArenaLesson();
/// His opponents are there.
void FinishLessonThatEndsByItself();
/// He comes back from a match.
void RepeatArenaLesson();
/// He may play again, but with an empty pot he can't win what he needs.
void CheckPotLesson();
/// He goes.
void LeaveArenaLesson();

/// What MenuMode::GetTutorialState tells.
std::string_view GetArenaLessonState(bool isResult);
