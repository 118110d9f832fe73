// ReplicaHash.h: lets Map find things by the player to whom they belong: Map<ReplicaKey, int>.
#pragma once

#include "flow/sessions/ReplicaKey.h"

template<>
struct std::hash<ReplicaKey> {
    std::size_t operator()(const ReplicaKey& key) const noexcept
    {
        return std::hash<MetaID>()(key.profileID) ^ static_cast<std::size_t>(key.botID);
    }
};
