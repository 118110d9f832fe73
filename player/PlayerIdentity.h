// PlayerIdentity.h: what shows the game server that a profile is this player's. Without it the profile is lost to him.
#pragma once

#include <optional>

#include "server/MetaID.h"

/// Kept in the persistent folder, encrypted under a key in ZubKeyChain, and once more beside it in case the first file is damaged.
struct PlayerIdentity {
    REFLECTED(PlayerIdentity)

    KEY("u") MetaID profileID;
    KEY("s") MetaID profileSecret; ///< whoever has it can play as this player

    /// Nothing for a new player. Throws std::runtime_error if neither file can be read, such as while the key chain is locked: then the
    /// login must fail, for a new profile would take the place of the player's own. He may try again, or begin anew with DeleteUIDFile.
    static std::optional<PlayerIdentity> LoadUID();

    /// Throws std::runtime_error if the next start wouldn't find it. The login must fail then, too.
    void SaveUID() const;

    /// Puts both files aside, under names that end in ".old". False if there is none, or it stays.
    static bool DeleteUIDFile();
};
