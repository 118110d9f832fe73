/*
 * Requests the points and rewards of challenges in tasks that each hold a Claim, so that one
 * shared count tells whether any of them is under way.
 */
#include "frontend/challenges/ChallengeClaims.h"

#include "engine/GlobalState.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "player/MissionRequests.h"

namespace
{

Global<int> claims = 0;

/// Under way as long as it lives.
struct Claim {
    Claim() { ++*claims; }
    ~Claim() { --*claims; }
    Claim(const Claim&) = delete;
};

} // namespace

Task<bool> CollectChallengePoints(std::string id, ChallengePlace place)
{
    // It lives in the coroutine's frame across the wait, so the count falls again on every way
    // out, exceptions included.
    const Claim claim;
    // Pool 2 of the season is sent as 1 and 2, a daily challenge as 0 with a pool of at least 0.
    co_return (co_await Obtain(
                   {.request = Bind([id, place] { return RequestChallengePoints(place.IsDaily() ? 0 : 1, std::max(place.pool, 0), id); })}))
        .has_value();
}

Task<> ClaimChallengeReward(ChallengeLine line, std::int32_t points, Callback<void()> onClaimed)
{
    const Claim claim;
    const auto rewards =
        co_await Obtain({.request = Bind([line, points] { return RequestChallengeReward(static_cast<std::int32_t>(line), points); }),
                         .received = {.reason = "iapPurchase"}});
    if (!rewards)
        co_return;
    // Called before the rewards are shown, while the claim itself lasts until ShowRewards is done.
    onClaimed();
    if (!rewards->empty())
        co_await ShowRewards({.packs = *rewards, .pack = {.mergeDuplicates = true, .fastTrackEnabled = true}});
}

bool IsClaimingChallenges()
{
    return *claims > 0;
}
