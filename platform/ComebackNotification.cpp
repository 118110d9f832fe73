/*
 * Registers a task that schedules a local notification for each text in MetaConsts, after the
 * number of days at the same index of a second list. Constructing the static object is what
 * registers it.
 */
#include "engine/Log.h"
#include "platform/NotificationConsent.h"
#include "platform/ZubNotificationManager.h"
#include "platform/ZubNotificationTask.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Reminders, one after each number of days that the player stays away.
const ZubNotificationTask
    comeback(ZubNotificationTask::Order::Comeback, PushNotifType::ComebackAlerts, [](ZubNotificationManager& manager) {
        constexpr double day = 24.0 * 3600;

        const MetaConsts& consts = *MetaConstsManager::metaConsts;
        // A mismatch is only logged; the loop then stops at the shorter list, so three texts with
        // two days give two reminders.
        if (consts.comebackNotifText.size() != consts.comebackNotifDays.size())
            Log::Error("[ZubNotificationTask] Size of comebackNotifText[] != comebackNotifDays[]");
        for (std::size_t k = 0; k < std::min(consts.comebackNotifText.size(), consts.comebackNotifDays.size()); ++k) {
            const std::string& text = consts.comebackNotifText[k];
            // The index gives each reminder an id of its own, and the delay is in seconds: 3 days
            // are 259200.
            manager.ScheduleLocalNotification({.userID = fmt::format("Comeback - {}", k),
                                               .titleText = ZubNotificationTask::GetTitleTextID(text),
                                               .bodyText = text,
                                               .userInfo = {{"CO", fmt::format("COMEBACK_NotRecentlyPlayed-{}", k)}},
                                               .quietTimePriority = consts.qtNotifPriorityComeback},
                                              consts.comebackNotifDays[k] * day);
        }
    });

} // namespace
