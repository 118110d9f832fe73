/*
 * Works out how far off the announced maintenance is, and from that whether the player is to be
 * warned or locked out. Everything rests on SpanUntilServerDown, which is computed anew at each
 * call, so the answers change as time passes. The dialog picks its texts by the period, and shares
 * one flag that remembers the warning.
 */
#include "player/MaintenanceSchedule.h"

#include "player/ErrorManager.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaHotConsts.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

namespace
{

// Both ends count. A maintenance whose time has passed has a negative span and is in no period.
bool IsWithin(std::int32_t minutes)
{
    const std::optional<ServerTime::Span> span = MaintenanceSchedule::SpanUntilServerDown();
    return span && *span >= ServerTime::Span::zero() && *span <= std::chrono::minutes(minutes);
}

} // namespace

std::optional<ServerTime::Span> MaintenanceSchedule::SpanUntilServerDown()
{
    const MetaHotConsts& consts = *MetaHotConstsManager::metaConsts;
    const std::optional<ServerTime> day = SafeExtractServerTime(consts.scheduleDownDate, 0);
    // The date gives the day, the time the seconds into it: if the day begins in one hour and the
    // time is 7200, the span is three hours.
    return day ? std::optional(day->SpanToServer() + std::chrono::seconds(consts.scheduleDownTime)) : std::nullopt;
}

bool MaintenanceSchedule::InServerMaintenanceLockoutPeriod()
{
    return IsWithin(MetaConstsManager::metaConsts->scheduleDownLockout);
}

bool MaintenanceSchedule::InServerMaintenanceWarningPeriod()
{
    // Counts down to the maintenance itself, so it also holds during the lockout if the warning is
    // the longer one.
    return IsWithin(MetaConstsManager::metaConsts->scheduleDownWarning);
}

Task<> MaintenanceSchedule::ShowServerPreMaintenanceDialog(bool alwaysShow)
{
    // The lockout is told every time and doesn't use up the warning. The flag is set before the
    // wait, so a second call doesn't warn again while the dialog is open.
    const bool isLocked = InServerMaintenanceLockoutPeriod();
    if (!isLocked && (!InServerMaintenanceWarningPeriod() || (*serverMaintenanceWarningShown && !alwaysShow)))
        co_return;
    *serverMaintenanceWarningShown |= !isLocked;
    const std::string name = isLocked ? "ServerMaintenance_Lockout" : "ServerMaintenance_Warning";
    // There is a span here, because neither period holds without one.
    const std::string time = FormatTimeShort(*SpanUntilServerDown());
    co_await ErrorManager::Instance()->Ask(TextManager::Msg("SRVERR_TITLE_" + name),
                                           TextManager::Msg("SRVERR_BODY_" + name, {{"<TIME>", time}}),
                                           {TextManager::Msg("SRVERR_BTN_" + name)});
}
