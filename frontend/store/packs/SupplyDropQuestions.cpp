/*
 * Picks at most one question after a supply drop and asks it. ChooseQuestion decides by the given
 * state and the tuning constants, while AskAfterSupplyDrop gathers that state and waits for the
 * dialog.
 */
#include "frontend/store/packs/SupplyDropQuestions.h"

#include "platform/NotificationConsent.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/ProfileLinkedStatusHelper.h"

SupplyDropQuestion ChooseQuestion(const SupplyDropState& state)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::int64_t first = consts.notifAskFirstAfterSupplyDrops;
    // Due at the first count and then at even steps: with first 3, step 5 and an end of 15, after
    // 3, 8 and 13 drops. The step is checked before the remainder, which would otherwise divide by
    // zero.
    const bool asksForPermission = consts.serverNotifsEnabled != 0 && first >= 1 && consts.notifAskThenEverySupplyDrops >= 1 &&
                                   state.opened >= first && state.opened <= consts.notifAskUntilSupplyDrops && !state.hasPermission &&
                                   (state.opened - first) % consts.notifAskThenEverySupplyDrops == 0;
    const std::int64_t pause = consts.savePopupEverySupplyDrops;
    // A pause of 0 turns this off; with 4 it is due after 1, 5 and 9 drops.
    const bool reminds = pause != 0 && state.canRemindOfLink && state.opened % pause == 1;
    // If both are due, the very first request for permission wins, and later ones give way to the
    // reminder.
    if (asksForPermission && (!reminds || state.opened == first))
        return SupplyDropQuestion::Notifications;
    return reminds ? SupplyDropQuestion::ProfileNotLinked : SupplyDropQuestion::None;
}

Task<> AskAfterSupplyDrop()
{
    constexpr int askID = 1;
    switch (ChooseQuestion({.opened = ProfileManager::Instance()->Commodity("commodityOpenDrops"),
                            .hasPermission = NotificationConsent::HasGameGivenNotificationPermission(),
                            .canRemindOfLink = ProfileLinkedStatusHelper::CanShowProfileNotLinkedDialog()})) {
    case SupplyDropQuestion::Notifications:
        co_await NotificationConsent::ShowAskPermissionNativeDialog(askID);
        break;
    case SupplyDropQuestion::ProfileNotLinked:
        co_await ProfileLinkedStatusHelper::ShowProfileNotLinkedDialog();
        break;
    case SupplyDropQuestion::None:
        break;
    }
}
