// ReplicaKey.h: who it is that a figure of a match stands for.
#pragma once

#include "server/MetaID.h"

/// A player, or one of the bots that play in his place.
struct ReplicaKey {
    MetaID profileID;
    int botID = 0; ///< from 1; people have 0

    bool Valid() const { return profileID.Valid() || botID > 0; }
    bool operator==(const ReplicaKey&) const = default;
};
