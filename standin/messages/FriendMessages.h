// FriendMessages.h: what the stand-in server keeps of friends.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/Reflect.h"

// All players are named by their public ids, all times are seconds since 1970.

/// One of two players who are friends, or are to become it.
struct FriendSide {
    REFLECTED(FriendSide)

    std::string player;
    std::int64_t sent = 0;    ///< when he last sent a present. 0 for never
    std::int32_t waiting = 0; ///< presents for him
};

/// One record for both, so that they always agree. See GetPair.
struct FriendPair {
    REFLECTED(FriendPair)

    std::array<FriendSide, 2> sides;
    bool isGame = false; ///< one of them has accepted the other
    bool isLink = false; ///< one of them has come by the other's link
    std::string asker;   ///< who waits for an answer. Empty for nobody
    std::int64_t asked = 0;

    FriendSide& Own(const std::string& player) { return sides[sides[0].player == player ? 0 : 1]; }
    FriendSide& Other(const std::string& player) { return sides[sides[0].player == player ? 1 : 0]; }
    bool AreFriends() const { return isGame || isLink; }
};

/// Of one player.
struct FriendNotes {
    REFLECTED(FriendNotes)

    std::vector<std::string> others; ///< with whom he has a FriendPair
    std::int32_t installs = 0;       ///< players who have come by his link, and stayed
    std::int32_t sendCount = 0;      ///< presents on the day of the next one
    std::int64_t lastSend = 0;
    bool hasBegun = false; ///< somebody has asked him, so that a player alone isn't lonely
};
