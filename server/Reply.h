// Reply.h: what came of a request to the game server. Only what is Done has happened.
//
//     const Reply reply = co_await Replied(RequestSellCards({card.iID}));
//     if (reply.outcome == Outcome::Done)
//         co_await ShowRewards({.packs = reply.rewards});
#pragma once

#include <string>
#include <vector>

#include "engine/Map.h"
#include "engine/Task.h"
#include "server/ServerErrors.h"

/// The friendly ids of rewards, such as "commodityCash:100", by the chests that they come from.
using RewardTable = Map<std::string, std::vector<std::string>>;

struct Reply {
    Outcome outcome = Outcome::Done;
    ServerErrorType error = ServerErrorType::None; ///< why it isn't Done
    std::string errorText;                         ///< what the server says of that
    RewardTable rewards;                           ///< that came with it
};

/// With the result of a RequestHandleOf.
template<class T>
struct ReplyOf : Reply {
    T result{};
};
