// DailyRewards.h: the player gets something each day. The game begins with it, and the social fold-out has it at any time.
//
//     co_await ShowDailyRewards(GetDailyCalendars(false), false);
#pragma once

#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "frontend/daily/DailyCalendar.h"

/// Those that have something for him today, or else anything at all: the login's first. At most one event is among them.
std::vector<DailyCalendar> GetDailyCalendars(bool forCollection);
/// One after the other, until he has seen them. Between two screens he can't go back.
Task<> ShowDailyRewards(std::vector<DailyCalendar> calendars, bool isBetweenScreens);
/// They come by themselves before the first screen, unless the player wants to be there at once: see TutorialManager::enableTutorial. From
/// this call on, whoever goes on playing after midnight sees them on his next way to the map.
void WatchForNewDays();
/// False for tests that want to touch the map at once.
inline Global<bool> comeDailyRewardsFirst = true;
