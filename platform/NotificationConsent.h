// NotificationConsent.h: what notifications the player wants, which his profile keeps.
#pragma once

#include <cstdint>
#include <string>

#include "engine/GlobalState.h"
#include "engine/Task.h"

/// Bits of Profile::pushNotifs, in which those of the alerts and QuietTime mean that the player doesn't want them, and of
/// MetaConsts::serverNotifsEnabled, in which they mean that there are any.
namespace PushNotifType
{

enum : std::int32_t {
    ComebackAlerts = 0x1,
    CraftingAlerts = 0x2,
    EnergyAlerts = 0x4,
    RewardAlerts = 0x8,
    ClanAlerts = 0x10,
    PMAlerts = 0x20,
    OfferAlerts = 0x40,
    AdHocAlerts = 0x80,
    QuietTime = 0x100,
    FriendAlerts = 0x200,
    AlertsMask = 0x7ffff,

    QuietTimeAllowed = 0x800000, ///< the server knows quiet times
    OptOut = 0x1000000,          ///< the player wants none at all
    IOS = 0x4000000,             ///< the system that he played on last
    Android = 0x8000000,
    Amazon = 0x10000000,
    PlatformMask = IOS | Android | Amazon,
    GamePermission = 0x20000000, ///< he has agreed in the game
    DevicePermission = 0x40000000
};

} // namespace PushNotifType

/// All that ends with an Outcome fails if the server can't be asked.
class NotificationConsent
{
public:
    static bool HasGDPROptedOut();
    static bool HasGameGivenNotificationPermission();

    /// Whether the game may ask for his permission. Each place that does has a number of its own: that of the boot is 0.
    static bool CanShowAskPermissionNativeDialog(int dialogAskID);
    /// Who hasn't opted out is taken to agree: only the system may ask him something. Declined if he has, or if the server has no
    /// notifications.
    static Task<Outcome> ShowAskPermissionNativeDialog(int dialogAskID);

    /// Goes by what the profile says, and tells the server if something about this device has changed. To be called after each boot.
    static Task<Outcome> DoPostBootEnableNotifications();
    /// Flags as in Profile::pushNotifs.
    static Task<Outcome> SaveServerProfileNotifFlags(std::int32_t notifFlags);
    static Task<Outcome> SaveGDPROptedOutFlag(bool value);

    /// Whether the game may hand notifications to the system.
    static inline Global<bool> isSchedulingEnabled = true;
    /// Whether none may come in the quiet times of MetaConsts.
    static bool IsQuietTimeEnabled();
};
