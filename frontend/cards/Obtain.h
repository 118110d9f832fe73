// Obtain.h: the player asks the server for something: he buys, upgrades or collects it.
//
//     const auto rewards = co_await Obtain({
//         .request = Bind([id] { return RequestLevelUp(id, 1, true); }),
//         .spent = {.purchase = "perkUpgrade", .quantityPurchased = 1},
//     });
//     if (rewards)
//         co_await ShowRewards({.packs = *rewards});
#pragma once

#include <memory>
#include <optional>

#include "analytics/AnalyticsDataManager.h"
#include "engine/Callback.h"
#include "engine/Task.h"
#include "ui/shell/RewardLists.h"

class Component;
class RequestHandle;

struct Wish {
    /// Called once, when all is ready for the reply. Null if there is nothing to ask for any more.
    Callback<std::shared_ptr<RequestHandle>()> request;

    // For analytics. The currencies and the rewards are filled in, and where the player is, unless that is there already.
    AnalyticsDataManager::CurrencySpent spent = {};   ///< reported if it names the purchase
    AnalyticsDataManager::ReceivedItem received = {}; ///< reported if it has a reason
    /// Fills in what is only known when it has come.
    Callback<void(AnalyticsDataManager::CurrencySpent& spent)> describe = {};

    float waitSignDelay = -1;    ///< see UIHelper::ShowServerWaitDialog
    bool tellsIfDeclined = true; ///< false if the caller does, or if the player hasn't asked for it
};

/// Returns what came, pack by pack, which may be nothing, before any of it is shown. Without a value it failed, or the server declined.
/// The sign that the player has to wait is gone then, he has been told, and he can try again.
Task<std::optional<RewardTable>> Obtain(Wish wish);

/// For analytics: where the player is, and that he has touched this widget there.
std::string DescribeTouch(const Component& widget);

/// The server has declined what the player wanted: he reads that it isn't possible any more, and that nothing was taken from him.
void TellThatDeclined();
