// EventMessages.h: what the server notes of players in live events.
#pragma once

#include <string>
#include <vector>

#include "engine/Map.h"
#include "engine/Reflect.h"
#include "frontend/events/EventRecords.h"

struct MetaCard;
struct ServerCartel;
struct ServerMessage;

/// Of one player, kept by his public id. Events are named by code and start.
struct EventNotes {
    REFLECTED(EventNotes)

    Map<std::string, std::int64_t> boosted;   ///< points beyond those that he has gained, also by their commodity
    Map<std::string, std::int64_t> collected; ///< a bit for each reward of the event's bar
};

/// What all players together are owed. The data files forget an event soon after its end.
struct EventAccounts {
    REFLECTED(EventAccounts)

    std::vector<EventRecord> open; ///< have begun, and can still bring something
    std::vector<std::string> paid; ///< whose winners have their rewards, by code and start
};

/// Those that are on, in the order of their file.
std::vector<LiveEvent> ReadLiveEvents(const ServerMessage& message);
/// The first of that type, or null.
LiveEvent FindLiveEvent(const ServerMessage& message, LeaderboardEventType type);
/// Whether it's on or not. The start is in seconds since 1970. Null if there is none.
LiveEvent FindEvent(const ServerMessage& message, const std::string& code, std::int64_t start);
/// The player has just gained something that they count.
void RaiseStandings(ServerMessage& message);
/// With what all its members have done by now for the events that have begun.
std::vector<MetaCard> GetCartelCards(const ServerMessage& message, const ServerCartel& cartel);
/// He has just been given points for what he began before the event was over. They count as won in its last second.
void CountLatePoints(ServerMessage& message, const EventItem& event, std::int64_t points);
