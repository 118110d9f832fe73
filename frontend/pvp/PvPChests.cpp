/*
 * Turns the player's misc cards into a list of chests, and runs the server requests that unlock,
 * finish and open one. GetAll fixes each chest's state when it is called, and FindFirst picks from
 * such a list. The three tasks wait for their request in Obtain and pass on whether it gave a
 * result. They leave lists made earlier as they were, so a caller has to ask GetAll again to see
 * the change.
 */
#include "frontend/pvp/PvPChests.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"

using namespace std::chrono;

// ---- A chest

std::int64_t PvPChest::GetSlot() const
{
    return card->value;
}

const MetaID& PvPChest::GetID() const
{
    return card->iID;
}

// Clamped at zero because the state is a snapshot: the card's time can run out while the state
// still says Unlocking. Part of a millisecond counts as a whole one, so 0.2 ms left gives 1.
milliseconds PvPChest::GetTimeLeft() const
{
    return state == State::Unlocking ? std::max(ceil<milliseconds>(card->TimeTillUpgrade()), milliseconds(0)) : milliseconds(0);
}

seconds PvPChest::GetUnlockTime() const
{
    return seconds(PVPManager::GetChestUnlockTime(card->fID));
}

// Any rank but 1, 2 and 3 gets the silver pack, also the 0 that a chest has by default.
CardLayoutPackSetup PvPChest::GetPackSetupForRank(int rank)
{
    using enum CardLayout::PackType;
    return {.packType = rank == 1   ? Cardpack_PvPGold
                        : rank == 2 ? Cardpack_PvPGiant
                        : rank == 3 ? Cardpack_PvPEpic
                                    : Cardpack_PvPSilver,
            .mergeDuplicates = true};
}

namespace
{

PvPChest::State GetState(const MetaCard& card, int level)
{
    using enum PvPChest::State;
    // At level 0 the time decides: 90 seconds left means Unlocking, none left means Unlocked
    // although the level is still 0.
    if (level == 0 && card.ValidTimeTillUpgrade()) // The server raises its level when it next hears of the player.
        return card.TimeTillUpgrade() > ServerTime::Span::zero() ? Unlocking : Unlocked;
    // Without a valid time, level 0 is Locked. Any level but 0 and 1 counts as Empty.
    return level == 0 ? Locked : level == 1 ? Unlocked : Empty;
}

} // namespace

// ---- All of them

std::vector<PvPChest> PvPChests::GetAll()
{
    std::vector<PvPChest> chests;
    // Null cards, cards that are no chests and those without a misc definition are left out. Empty
    // chests stay in the list.
    for (const SharedCard& card : ProfileManager::Instance()->MiscCards())
        if (const auto chest = card ? PVPManager::GetChestRankAndLevel(*card) : std::nullopt;
            chest && CardDefinitionManager::CardDefinition<MiscCardDefinition>(card->fID))
            chests.push_back({.card = card, .rank = chest->rank, .state = GetState(*card, chest->level)});
    return chests;
}

const PvPChest* PvPChests::FindFirst(const std::vector<PvPChest>& chests)
{
    using enum PvPChest::State;
    // The state outweighs the place: of Unlocked, Locked, Unlocking it takes the first, though the
    // others come later. Empty is not looked for, so a list of empty chests gives null. The result
    // points into the given list and lives no longer than its elements.
    for (const PvPChest::State state : {Unlocked, Unlocking, Locked})
        for (const PvPChest& chest : chests | std::views::reverse)
            if (chest.state == state)
                return &chest;
    return nullptr;
}

// ---- What the player does with them

Task<bool> PvPChests::Unlock(MetaID id, bool immediate)
{
    const auto unlocked = co_await Obtain({.request = Bind([id, immediate] { return RequestLevelUp(id, 1, immediate); })});
    co_return unlocked.has_value();
}

Task<bool> PvPChests::FinishUnlocking(MetaID id)
{
    const auto unlocked = co_await Obtain({.request = Bind([id] { return RequestFinishLevelUp(id); })});
    co_return unlocked.has_value();
}

Task<bool> PvPChests::Open(PvPChest chest, EventTable currencyUsed, std::int32_t timeSkipped)
{
    // The sale itself brings the contents. Without a result nothing is logged or shown.
    const auto rewards = co_await Obtain({.request = Bind([id = chest.GetID()] { return RequestSellCards({id}); })});
    if (!rewards)
        co_return false;
    // Logged before the rewards are shown, so that the entry does not wait for the player to
    // finish looking at them.
    AnalyticsDataManager::Instance()->LogReceiveItemPvp({.reward = AnalyticsDataManager::BuildRewardTable(GetVeryRawRewardsList(*rewards)),
                                                         .currencyUsed = std::move(currencyUsed),
                                                         .context = AnalyticsDataManager::BuildContextInformation(),
                                                         .timeSkipped = timeSkipped});
    co_await ShowRewards({.packs = InOneChest(*rewards),
                          .pack = chest.GetPackSetup(),
                          .bragText = "TX_CARTELMESSAGE_Brag_PvP",
                          .advertZone = "PvPChestExtra"});
    co_return true;
}
