/*
 * Takes one request to the server from the first preparation to the reply, as a coroutine. Obtain
 * puts up the wait sign, notes the commodities, sends the request and waits; then it reports to
 * analytics and returns the rewards, or returns without a value. Report completes the caller's
 * wish in place, and does nothing if there is no AnalyticsDataManager.
 */
#include "frontend/cards/Obtain.h"

#include "cards/CardUIStateManager.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

void FillContext(std::string& context)
{
    if (context.empty())
        context = AnalyticsDataManager::BuildContextInformation();
}

void Report(Wish& wish, const PurchasePreCommodities& before, const RewardTable& rewards)
{
    AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance();
    if (!hub)
        return;
    if (!wish.spent.purchase.empty()) {
        FillContext(wish.spent.context);
        if (wish.describe)
            wish.describe(wish.spent);
        // The differences are counted from the state that Obtain noted before it sent the request.
        wish.spent.currencyUsed = before.GetPurchaseDeltas();
        hub->LogCurrencySpent(wish.spent);
    }
    if (!wish.received.reason.empty()) {
        FillContext(wish.received.context);
        const std::vector<std::string> list = GetVeryRawRewardsList(rewards);
        wish.received.reward = AnalyticsDataManager::BuildRewardTable(list);
        wish.received.rewardLevels = AnalyticsDataManager::BuildRewardLevelTable(list);
        hub->LogReceiveItem(wish.received);
    }
}

} // namespace

Task<std::optional<RewardTable>> Obtain(Wish wish)
{
    UIHelper::ServerWaitScope wait(wish.waitSignDelay);
    const MetagameUIManager::CommodityUpdateBlock noCounting; // ShowRewards has the next before this ends.
    // Has to be taken before the request goes out, or there would be nothing to compare the new
    // amounts with.
    const auto before = PurchasePreCommodities::PrepareForPurchase();
    CardUIStateManager::PrepareForCardRewards();
    const std::shared_ptr<RequestHandle> request = wish.request();
    if (!request)
        co_return std::nullopt;
    Reply reply = co_await Replied(request);
    if (reply.outcome != Outcome::Done) {
        // Taken away by hand here, so that the wait sign is gone before the message opens.
        wait.Dismiss();
        if (reply.outcome == Outcome::Declined && wish.tellsIfDeclined) // Of errors he is told anyway.
            TellThatDeclined();
        co_return std::nullopt;
    }
    // Has to come before the next line, which moves the rewards out of the reply.
    Report(wish, before, reply.rewards);
    co_return std::move(reply.rewards);
}

std::string DescribeTouch(const Component& widget)
{
    return AnalyticsDataManager::BuildUIContextInformation(widget.GetSceneObject().GetComponent<UIElement>());
}

void TellThatDeclined()
{
    ModalDialog_GenericConfirmation::ShowOneButtonPositive(
        {.title = "TX_OBTAIN_Declined_Title", .prompts = {"TX_OBTAIN_Declined_Prompt"}, .positivePrompt = "TX_GENERIC_OK"});
}
