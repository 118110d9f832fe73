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
struct ServerPlayer;

/// Of one player, kept by his public id. Events are named by code and start.
struct EventNotes {
    REFLECTED(EventNotes)

    Map<std::string, std::int64_t> boosted;    ///< points beyond those that he gained in its time, also by their commodity
    Map<std::string, std::int64_t> forCartels; ///< points in events of cartels, by the same names. They stay his when he leaves
    Map<std::string, std::int64_t> collected;  ///< a bit for each reward of the event's bar
};

/// What all players together are owed. The data files forget an event soon after its end.
struct EventAccounts {
    REFLECTED(EventAccounts)

    std::vector<EventRecord> open;     ///< have begun, and can still bring something, or tell which one had a bar
    std::vector<std::string> paid;     ///< whose winners have their rewards, by code and start
    std::vector<std::string> paidBars; ///< the same, for what was left on the bar
};

/// In the order of their file, whether they are on or not.
std::vector<LiveEvent> ReadEvents(const ServerMessage& message);
/// Those that are on.
std::vector<LiveEvent> ReadLiveEvents(const ServerMessage& message);
/// The first of that type, or null.
LiveEvent FindLiveEvent(const ServerMessage& message, LeaderboardEventType type);
/// Whether it's on or not. The start is in seconds since 1970. Null if there is none.
LiveEvent FindEvent(const ServerMessage& message, const std::string& code, std::int64_t start);
/// To what he has gained by now, for all that are on.
void RaiseStandings(ServerMessage& message, ServerPlayer& player);
/// While he has a boost, what he has just gained counts for more.
void NoteBoost(ServerMessage& message, const ServerPlayer& before, ServerPlayer& player);
/// With what all its members have done by now for the events that have begun.
std::vector<MetaCard> GetCartelCards(const ServerMessage& message, const ServerCartel& cartel);
/// He has just been given points for what he began before the event was over. They count as won in its last second.
void CountLatePoints(ServerMessage& message, const EventItem& event, std::int64_t points);
/// The same for points that somebody finds in his post, and takes whenever he likes.
void CountPostedPoints(ServerMessage& message, const std::string& player, const EventItem& event, std::int64_t points);
/// Into the post box of a player, by his public id. The text is a key: "<Tag:0>" is the event's name, "<Tag:1>" the place.
void SendPrize(ServerMessage& message, const std::string& player, const EventItem& event, const char* text,
               const std::vector<std::string>& rewards, std::int64_t place = 0);
/// Sends all players what events that are over have brought them.
void PayEndedEvents(ServerMessage& message);
