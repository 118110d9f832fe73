/*
 * Decides when the VIP offer comes unasked, from the time it was last seen, which is kept in the
 * player's preferences. NoteSeen writes that time, and IsDue and IsFirstDue read it. Both also
 * need VIPs to be enabled and the player not to be one.
 */
#include "frontend/store/vip/VIPOffer.h"

#include "cards/VIPManager.h"
#include "core/MenuModes.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/NumberText.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/tutorial/TutorialManager.h"
#include "server/ServerClock.h"
#include "ui/text/TimeFormats.h"

namespace
{

constexpr std::string_view lastSeenKey = "UI_PurchaseCommodity_LastSeenVIP"; ///< seconds since 1970, on the server's clock

bool IsOfUse()
{
    const VIPManager& manager = *VIPManager::Instance();
    return manager.GetIsEnabled() && !manager.GetIsVIP();
}

std::optional<DateTime> GetLastSeen()
{
    // Text that doesn't parse as a number counts as never seen, so the offer comes again.
    const auto seconds = FromText<std::int64_t>(PlayerPrefsHelper::ReadString(lastSeenKey, ""));
    return seconds ? std::optional(ServerTime::FromSeconds(*seconds).Time()) : std::nullopt;
}

} // namespace

bool VIPOffer::IsDue(MenuModes from, MenuModes to, bool forceModeMatches)
{
    if (!IsOfUse() || !TutorialManager::Instance()->HaveReachedVIPTrigger())
        return false;
    const std::optional<DateTime> seen = GetLastSeen();
    const bool isPlace = forceModeMatches || (from == MenuModes::noMode && to == MenuModes::map);
    // Days are compared, not hours: seen at 23:50, it is due again at 00:10 by the server's clock.
    // If never seen, the place doesn't matter.
    return !seen || (isPlace && QuantiseToDay(*seen) != QuantiseToDay(ServerClock::GetServerTime()));
}

void VIPOffer::NoteSeen()
{
    PlayerPrefsHelper::WriteString(lastSeenKey, std::to_string(UnixTimeSeconds(ServerClock::GetServerTime())));
    Preferences::Save();
}

bool VIPOffer::IsFirstDue()
{
    return IsOfUse() && !GetLastSeen() && TutorialManager::Instance()->VIPTriggerFirstBoot() && ScreenSteps::isTutorialDue();
}
