// BossNews.h: a cartel's chat tells of the raid bosses that its members find, and leads to them.
#pragma once

#include <string_view>

/// From now on the chat hears of them.
void TellCartelsOfBosses();
/// To the slot of which that message tells, by the key of its text. Nothing happens if there is no raid of the cartel now.
void GoToFoundBoss(std::string_view messageKey);
