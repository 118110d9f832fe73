// TellCartel.h: tells the player's cartel of something that he has done.
//
//     co_await TellCartel({"TX_CARTELMESSAGE_RaidBossDiscovered", FormatNumber(level + 1)}, std::chrono::hours(2));
#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "engine/Task.h"

/// Writes into the chat of his cartel, where it stands for that time: first the key of a text, then the values for its tokens. The player
/// waits for it.
Task<Outcome> TellCartel(std::vector<std::string> texts, std::chrono::minutes visible);
