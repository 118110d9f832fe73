// KeptPlayer.h: copies of players, as they were when a developer kept them.
#pragma once

#include "devtools/DebugRequests.h"
#include "standin/players/ServerPlayer.h"

/// All players of this server share them: who goes on as a copy must find the others.
struct KeptPlayer {
    REFLECTED(KeptPlayer)

    ProfileClone clone;
    ServerPlayer player; ///< whom nobody can log in as

    /// Of the player as he is now.
    static KeptPlayer Make(const ServerPlayer& player, std::int32_t scope, std::string name, DateTime now);
    /// That player gets all that the copy has. What it takes to find him and to log in stays his own.
    void GiveTo(ServerPlayer& other) const;
};
