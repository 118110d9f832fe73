// ServerLine.h: opens the line to the game server, and shows how it does. The boot flow will take over the first.
#pragma once

#include "engine/Task.h"

/// Ends when the server's settings are known, perhaps from an earlier run, so that requests can be sent. Below the game a line of text
/// then tells whether the server can be reached, what time it is there, and how many requests wait.
Task<> OpenServerLine();
