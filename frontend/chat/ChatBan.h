// ChatBan.h: who has misbehaved may not write for a while.
#pragma once

/// Tells the player for how long he is banned, if he is. Returns whether he is.
bool TellIfBannedFromChat();
