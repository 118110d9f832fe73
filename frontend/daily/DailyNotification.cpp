// Tells the player while he is away that the next reward of his logins waits.
#include "frontend/daily/DailyCalendar.h"
#include "platform/NotificationConsent.h"
#include "platform/ZubNotificationManager.h"
#include "platform/ZubNotificationTask.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

/// That of the reward, or else that of the day.
std::string FindText(const std::string& reward, std::int64_t day)
{
    // Tries the kind of reward first: "commodityHard:5" looks for the key ending in
    // "commodityHard". Without a colon, find gives npos and the whole reward is used.
    for (const std::string& key :
         {fmt::format("TX_NOTIF_DailyLogin_{}", reward.substr(0, reward.find(':'))), fmt::format("TX_NOTIF_DailyLogin{}", day)})
        if (TextManager::GetHasMessage(key))
            return key;
    return "TX_NOTIF_DailyLogin";
}

// Constructing this constant hands the manager's task its function. It schedules at most one
// notification, and leaves without one when the plan, the card, its time stamp or a next reward is
// absent.
const ZubNotificationTask task(ZubNotificationTask::Order::DailyLogin, PushNotifType::RewardAlerts, [](ZubNotificationManager& manager) {
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    std::optional<DailyPlan> plan = DailyPlan::OfLogin();
    const SharedCard card = ProfileManager::Instance()->FindCard("miscDailyLogin");
    if (!plan || !card || card->timeStamps.empty())
        return;
    const DailyCalendar calendar(std::move(*plan));
    // The number of days collected is also the index of the next one: after 3, day 3 is due. Once
    // all are collected, GetReward finds no such day and returns an empty text, which ends the
    // task below.
    const std::string reward = calendar.GetReward(card->value);
    if (reward.empty() || !calendar.GetIsFeatureUnlocked())
        return;
    double delay = std::chrono::duration<double>(card->timeStamps.front().SpanToServer()).count();
    if (delay <= 0) // It waits for him already.
        delay = consts.notifDailyLoginRemindHours * 3600.0;
    // Reached with 0 or less only if the reward is waiting and the constant for the reminder isn't
    // positive, so that constant can switch the reminder off.
    if (delay <= 0)
        return;
    const std::string body = FindText(reward, card->value);
    manager.ScheduleLocalNotification({.userID = "DailyLogin",
                                       .titleText = ZubNotificationTask::GetTitleTextID(body),
                                       .bodyText = body,
                                       .userInfo = {{"CO", "DAILYLOGIN_RewardReady"}},
                                       .quietTimePriority = consts.qtNotifPriorityDailyLogin},
                                      ZubNotificationTask::GetIdealSecondsFromNow(delay, 9, 20));
});

} // namespace
