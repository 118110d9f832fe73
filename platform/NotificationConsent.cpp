/*
 * Turns the notification flags of the profile into a registration with the server. Both the first
 * request for permission and the step after each boot end in Enable, which checks the flags, waits
 * a while for a push token, saves what differs from the profile and then brings the topics in
 * line. SaveServerProfileNotifFlags goes past Enable: it sends the flags as given and syncs the
 * topics if that worked. They share the token in pushToken, while isSchedulingEnabled tells how
 * Enable's first check came out.
 */
#include "platform/NotificationConsent.h"

#include <ctime>
#include <unicode/timezone.h>

#include "data/PlayerPrefsHelper.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "platform/NotifStats.h"
#include "platform/PlatformEvents.h"
#include "platform/PushMessages.h"
#include "platform/PushTopics.h"
#include "player/AccountRequests.h"
#include "player/Profile.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"

using namespace PushNotifType;

namespace
{

constexpr float longestWaitForToken = 5; ///< in seconds

Global<std::string> pushToken; ///< as the service gave it last

void Note(std::string_view line)
{
    if (MetaConstsManager::metaConsts->notifLogging)
        Log::Info(fmt::format("[ZubNotificationManager] {}", line));
}

const Profile& GetProfile()
{
    return ProfileManager::Instance()->GetProfile();
}

std::string GetAskKey(int dialogAskID)
{
    return fmt::format("AskedNotifDialog-{}", dialogAskID);
}

/// Such as "Europe/Berlin". Empty if nobody knows.
std::string GetTimeZone()
{
    const std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::detectHostTimeZone());
    icu::UnicodeString id;
    std::string text;
    // ICU reports a failed detection as its unknown zone, not as null, so both are ruled out.
    if (zone && *zone != icu::TimeZone::getUnknown())
        zone->getID(id).toUTF8String(text);
    return text;
}

/// Of the local time from UTC, in minutes.
std::int32_t GetUtcOffset()
{
    const std::time_t now = Time::UnixMilliseconds() / 1000;
    std::tm local{};
    localtime_r(&now, &local);
    // tm_gmtoff is in seconds east of UTC: 7200 becomes 120.
    return static_cast<std::int32_t>(std::nearbyint(double(local.tm_gmtoff) / 60));
}

Task<> StartPushMessages()
{
    if (IPushMessages* service = IPushMessages::Find())
        service->Start();
    const double end = Time::unscaledTime + longestWaitForToken;
    // Looks once a frame until a token comes, the service is gone or five seconds have passed.
    // Find is asked anew each time, as the settings may switch the service off meanwhile. After a
    // timeout the token stays empty and Enable goes on without it.
    while (pushToken->empty() && IPushMessages::Find() && Time::unscaledTime <= end) {
        pushToken = IPushMessages::Find()->GetToken();
        if (pushToken->empty())
            co_await NextFrame{};
    }
}

Task<Outcome> SaveFlags(std::int32_t notifFlags)
{
    // Copied before the wait, so the event names the token that was sent even if pushToken changes
    // meanwhile.
    const std::string token = pushToken;
    const Outcome outcome = (co_await Replied(RequestRegisterNotificationsFB(notifFlags, token, GetTimeZone(), GetUtcOffset()))).outcome;
    if (outcome == Outcome::Done)
        PlatformEvents::notificationFlagsSaved->Broadcast("PlatformEvents::notificationFlagsSaved", notifFlags, token);
    co_return outcome;
}

/// What the server was told last.
struct Registration {
    std::int32_t flags;
    std::string pushToken;
    std::int32_t utcOffset;

    bool operator==(const Registration&) const = default;
};

/// Without a registration the server is told in any case.
Task<Outcome> Enable(std::int32_t flags, std::optional<Registration> known)
{
    const bool wantsNotifications = (flags & GamePermission) && !(flags & OptOut);
    Note(fmt::format("wantsNotifications={}", wantsNotifications ? "True" : "False"));
    // Ends before anything is sent, so the server keeps what it knew.
    if (!wantsNotifications || MetaConstsManager::metaConsts->serverNotifsEnabled == 0) {
        NotificationConsent::isSchedulingEnabled = false;
        co_return Outcome::Declined;
    }
    co_await StartPushMessages();
    NotificationConsent::isSchedulingEnabled = true;

    // The old platform bits go first, so that just one remains. For a player who came from iOS,
    // 0x24000000 becomes 0x20000000 and then 0x68000000 with the device's permission and Android.
    flags = (flags & ~(PlatformMask | QuietTimeAllowed)) | DevicePermission | Android; // What servers take this client for.
    if (MetaConstsManager::metaConsts->serverNotifsEnabled & QuietTime)
        flags |= QuietTimeAllowed;
    // An empty optional differs from every registration, so the first time is always saved. The
    // name of the time zone isn't compared: a new zone with the same offset sends nothing. After a
    // failure scheduling stays on, but topics and statistics are left as they were.
    if (known != Registration{flags, pushToken, GetUtcOffset()})
        if (const Outcome outcome = co_await SaveFlags(flags); outcome != Outcome::Done)
            co_return outcome;
    PushTopics::Sync();
    // Clears the sent and opened lists without counting them: NotifHistory::UpdateFromStats must
    // have run before if they are to be in the totals.
    NotifStats::Collect();
    co_return Outcome::Done;
}

/// All kinds of notifications, unless he has opted out.
Task<Outcome> EnableForTheFirstTime()
{
    // Makes StartPushMessages ask the service again instead of reusing a token from earlier in
    // this run.
    pushToken->clear();
    return Enable((GetProfile().pushNotifs & OptOut) | GamePermission, std::nullopt);
}

} // namespace

// ---- What the profile says

bool NotificationConsent::HasGDPROptedOut()
{
    return GetProfile().pushNotifs & OptOut;
}

bool NotificationConsent::HasGameGivenNotificationPermission()
{
    return (GetProfile().pushNotifs & GamePermission) && !HasGDPROptedOut();
}

bool NotificationConsent::IsQuietTimeEnabled()
{
    return (MetaConstsManager::metaConsts->serverNotifsEnabled & QuietTime) && !(GetProfile().pushNotifs & QuietTime);
}

// ---- Asking him

bool NotificationConsent::CanShowAskPermissionNativeDialog(int dialogAskID)
{
    return MetaConstsManager::metaConsts->serverNotifsEnabled != 0 && !HasGameGivenNotificationPermission() &&
           !PlayerPrefsHelper::ReadBool(GetAskKey(dialogAskID), false);
}

Task<Outcome> NotificationConsent::ShowAskPermissionNativeDialog(int dialogAskID)
{
    if (MetaConstsManager::metaConsts->serverNotifsEnabled == 0 || HasGDPROptedOut())
        co_return Outcome::Declined;
    const UIHelper::ServerWaitScope wait(-1);
    const Outcome outcome = co_await EnableForTheFirstTime();
    // Any other outcome marks this place as having asked, and CanShowAskPermissionNativeDialog
    // then refuses it. After a failure it may ask again.
    if (outcome != Outcome::Failed) {
        PlayerPrefsHelper::WriteBool(GetAskKey(dialogAskID), true);
        Preferences::Save();
    }
    co_return outcome;
}

// ---- Telling the server

Task<Outcome> NotificationConsent::DoPostBootEnableNotifications()
{
    const Profile& profile = GetProfile();
    // The flags go in twice: Enable rewrites the first for this device and compares the result
    // with the second, so a changed platform bit leads to a save.
    return Enable(profile.pushNotifs, Registration{profile.pushNotifs, profile.pushFBaseID, profile.utcOffset});
}

Task<Outcome> NotificationConsent::SaveServerProfileNotifFlags(std::int32_t notifFlags)
{
    const Outcome outcome = co_await SaveFlags(notifFlags);
    if (outcome == Outcome::Done)
        PushTopics::Sync();
    co_return outcome;
}

Task<Outcome> NotificationConsent::SaveGDPROptedOutFlag(bool value)
{
    const std::int32_t flags = GetProfile().pushNotifs;
    // Only one bit changes, so his choices for the single kinds outlast an opt-out.
    const Outcome outcome = co_await SaveServerProfileNotifFlags(value ? flags | OptOut : flags & ~OptOut);
    // If he was opted out at boot, Enable has switched scheduling off, and opting back in has to
    // repeat that step. The caller still gets the outcome of the save, not of this.
    if (HasGameGivenNotificationPermission() && !isSchedulingEnabled) {
        Note("Enable notifications after opting back in");
        co_await DoPostBootEnableNotifications();
    }
    co_return outcome;
}
