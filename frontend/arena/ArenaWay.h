// ArenaWay.h: the way to the arena, whether the player comes from the map, a link, an event or a boss that he has found.
#pragma once

#include <string>

#include "frontend/events/EventItem.h"
#include "missions/play/arena/ArenaMatchDefinition.h"

/// Whether his lessons have come so far.
bool IsArenaOpen();

/// Of a live event, whose code it is, its showcase: then the match and the ranking are those of the event. The way back leads to the map.
void OpenArena(std::string event = {});

/// Null for an event that isn't there any more, as for no code.
LiveEvent FindArenaEvent(std::string_view code);
/// That which is on now, of the event or of the player's schedule. Null for none.
std::shared_ptr<const ArenaMatchDefinition> FindArenaMatch(const LiveEvent& event);
