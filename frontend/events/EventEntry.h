// EventEntry.h: the one way into live events, whether the player comes from the map, a link, a result or a boss that he has found.
#pragma once

#include "frontend/events/EventItem.h"

enum class RaidBossDiscoveryLocation : std::int32_t;

/// Leads him into it, or tells him what he lacks for it. Before it begins he reads its rules. Nothing happens while he is on the way into
/// one.
Task<> OpenEvent(LiveEvent event);

/// After a mission or match: tells him whether he has found a raid boss there. True if he wants to fight it now: then nextEventRequest
/// leads to it, and whoever has asked goes to the mode "eventMission".
Task<bool> HandleRaidBossDiscovery(RaidBossDiscoveryLocation location);
