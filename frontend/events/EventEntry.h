// EventEntry.h: the one way into live events, whether the player comes from the map, a link, a result or a boss that he has found.
#pragma once

#include "frontend/events/EventRequest.h"

enum class RaidBossDiscoveryLocation : std::int32_t;

/// Leads him into it, or tells him what he lacks for it. Before it begins he reads its rules. Nothing happens while he is on the way into
/// one. An event with missions may open at one of its stages, or at the boss in that slot.
Task<> OpenEvent(LiveEvent event, std::optional<int> stage = {});

/// Whether the player can play an event that is on. If not, he is told why, and led to where he finds a cartel if that is what he lacks.
Task<bool> CheckParticipation(LiveEvent event);

/// After a mission or match: tells him whether he has found a raid boss there. If he wants to fight it now, whoever has asked leads him to
/// the mode "eventMission" with what this returns.
Task<std::optional<EventRequest>> HandleRaidBossDiscovery(RaidBossDiscoveryLocation location);
