// ServerDialog.h: questions about the line to the server and the player's profile, which come before the game's own interface.
#pragma once

#include <string>
#include <vector>

#include "engine/Task.h"

/// Asks the player, and ends with the number of the button that he chose, from 0. The last argument has one caption for each button. If the
/// task that awaits it is stopped, the question goes away.
Task<int> AskPlayer(std::string title, std::string text, std::vector<std::string> buttons, int mainButton = 0);
