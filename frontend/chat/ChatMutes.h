// ChatMutes.h: players whose messages this one doesn't want to read. The server has the list, as his card "miscChatMute".
#pragma once

#include "engine/Map.h"
#include "engine/Task.h"
#include "server/MetaID.h"

/// Whether players are offered to mute others. The list counts anyway.
constexpr bool GetIsMuteSystemEnabled()
{
    return false;
}
/// The muted players and their names.
const Map<MetaID, std::string>& GetMutes();
bool IsMuted(const MetaID& player);

// The player waits for these, and then all chats are fetched anew.

Task<Outcome> AddMute(MetaID player, std::string name);
/// Those that aren't muted are left out.
Task<Outcome> RemoveMutes(std::vector<MetaID> players);
