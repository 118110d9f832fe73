// FriendGifts.h: the presents that friends make each other, each worth the same: who may have one now, and what waits for the player.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "server/ServerTime.h"

struct MetaCashFriend;

struct GiftState {
    enum class Status {
        Disabled, ///< he gets none
        Waiting,  ///< he has just had one
        Allowed
    };
    Status status = Status::Disabled;
    std::chrono::seconds left{0}; ///< while it's Waiting
};
GiftState GetGiftState(const MetaCashFriend& player);

/// "commodityCash", or "commodityCrystals" if the server says so.
std::string_view GetGiftCommodity();
/// How much of it a present has for this player.
std::int64_t GetGiftValue();
/// All that waits from him.
std::int64_t GetWaitingValue(const MetaCashFriend& player);

/// How many the player has sent today, and how many he still can.
std::int32_t GetSendCount();
std::int32_t GetSendsLeft();
/// "commodityCash:100"
std::string GetValueAsGiftedCommodity(std::int64_t value);
