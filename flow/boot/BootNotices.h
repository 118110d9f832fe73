// BootNotices.h: what a player must know before he plays.
#pragma once

#include "engine/Task.h"

/// Each ends at once if there is nothing to tell, or else when he has read it.
class BootNotices
{
public:
    /// The game runs badly on devices like this one.
    static Task<> TestDevicePerformance();
    /// The servers will soon be down.
    static Task<> ServerMaintenanceCheck();
    /// The servers are down. This one never ends: there is nothing to do but to come back later.
    static Task<> ShowOutage();
};
