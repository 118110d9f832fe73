/*
 * Keeps one sorted list of the tasks that register themselves, and runs those whose kind both the
 * server and the player allow. ScheduleAll first asks whether the player can have notifications at
 * all, then hands the manager to the function of each wanted task. The other two functions help
 * such tasks: one finds the title that belongs to a body text, the other moves a time into
 * suitable hours.
 */
#include "platform/ZubNotificationTask.h"

#include "engine/Log.h"
#include "engine/Time.h"
#include "platform/NotificationConsent.h"
#include "platform/QuietTimes.h"
#include "player/ErrorManager.h"
#include "player/PlatformAccount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;

namespace
{

/// Whether the player can have any notifications now.
bool CanBeScheduled()
{
    using namespace PushNotifType;
    constexpr std::int32_t permissions = GamePermission | DevicePermission;

    const ProfileManager* player = ProfileManager::NullableInstance();
    const IPlatformAccount* account = IPlatformAccount::Find();
    const ErrorManager* errors = ErrorManager::NullableInstance();
    // OptOut is in the mask but not in the value compared with, so this holds only if the
    // permission bits are set and OptOut is clear.
    return player && player->logInStatus == ProfileManager::LogInStatus::Ended &&
           (player->GetProfile().pushNotifs & (permissions | OptOut)) == permissions && !(account && account->IsSigningIn()) &&
           !(errors && errors->ErrorDialogOpen());
}

} // namespace

std::vector<const ZubNotificationTask*>& ZubNotificationTask::GetAll()
{
    // Built at the first call, so a task in another source file can register before the statics of
    // this one exist.
    static std::vector<const ZubNotificationTask*> all;
    return all;
}

ZubNotificationTask::ZubNotificationTask(Order order, std::int32_t kind, Schedule schedule) : order(order), kind(kind), schedule(schedule)
{
    auto& all = GetAll();
    // Tasks of equal order stay in the order they registered. The list keeps bare pointers that
    // nothing takes out, so a task has to live until the program ends.
    all.insert(std::ranges::upper_bound(all, order, {}, [](const ZubNotificationTask* task) { return task->order; }), this);
}

void ZubNotificationTask::ScheduleAll(ZubNotificationManager& manager)
{
    if (!CanBeScheduled())
        return;
    // A kind's bit in the profile means that the player doesn't want it, the reverse of the
    // permission bits. With 6 from the server and 2 in the profile, 4 remains.
    const std::int32_t wanted = MetaConstsManager::metaConsts->serverNotifsEnabled & ~ProfileManager::Instance()->GetProfile().pushNotifs;
    for (const ZubNotificationTask* task : GetAll()) {
        if (!(wanted & task->kind))
            continue;
        try {
            task->schedule(manager);
        } catch (...) {
            Log::Exception("A notification"); // The others still come.
        }
    }
}

std::string ZubNotificationTask::GetTitleTextID(std::string_view bodyID)
{
    constexpr std::string_view ending = "_Body";

    if (!MetaConstsManager::metaConsts->notifAddTitles)
        return "";
    if (bodyID.ends_with(ending))
        bodyID.remove_suffix(ending.size());
    // "TX_NOTIF_Back_Body" becomes "TX_NOTIF_Back_Title"; an id without the ending just gets
    // "_Title" added.
    const std::string titleID = fmt::format("{}_Title", bodyID);
    return TextManager::GetHasMessage(titleID) ? titleID : "";
}

double ZubNotificationTask::GetIdealSecondsFromNow(double secondsFromNow, int minHour, int maxHour)
{
    constexpr double soon = 3660;
    constexpr double tooLate = 730.0 * 24 * 3600;

    // Negated as a whole so that NaN also comes back unchanged. What passes is small enough for
    // the cast to milliseconds below.
    if (!(secondsFromNow > soon && secondsFromNow < tooLate))
        return secondsFromNow;
    const DateTime now{milliseconds(Time::UnixMilliseconds())};
    const LocalTime time = ToLocalTime(now + milliseconds(static_cast<std::int64_t>(secondsFromNow * 1000)));
    const local_days day = floor<days>(time);
    const auto hour = floor<hours>(time - day).count();
    // The last hour counts in full: with 9 and 21, 21:59 is still accepted.
    if (hour >= minHour && hour <= maxHour)
        return secondsFromNow;
    // With 9 and 21, 23:30 moves to 9:00 of the next day, but 3:15 to 9:00 of the same day.
    const LocalTime ideal = day + days(hour > maxHour) + hours(minHour);
    return duration<double>(FromLocalTime(ideal) - now).count();
}
