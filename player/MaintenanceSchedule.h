// MaintenanceSchedule.h: maintenances that the server announces, so that nobody loses a mission to one.
#pragma once

#include <optional>

#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "server/ServerTime.h"

/// The time is in the hot constants, the lengths of both periods in the others.
class MaintenanceSchedule
{
public:
    /// Nothing if there is none.
    static std::optional<ServerTime::Span> SpanUntilServerDown();
    /// Shortly before it: nobody can begin a mission.
    static bool InServerMaintenanceLockoutPeriod();
    /// Before that.
    static bool InServerMaintenanceWarningPeriod();
    static bool InServerMaintenanceNotifyPeriod() { return InServerMaintenanceLockoutPeriod() || InServerMaintenanceWarningPeriod(); }

    /// Tells the player, and ends when he has read it. He is warned once, unless `alwaysShow`.
    static Task<> ShowServerPreMaintenanceDialog(bool alwaysShow);

private:
    static inline Global<bool> serverMaintenanceWarningShown = false;
};
