// EventPhase.h: how far an event is, in the game's rules and in words.
#pragma once

#include <optional>

#include "frontend/events/EventItem.h"

struct EventPhase {
    EventItem::ActiveState state = EventItem::ActiveState::Unknown;
    EventItem::ActiveStateExt extended = EventItem::ActiveStateExt::Unknown; ///< the same as the player sees it
    ServerTime::Span left{}; ///< until what is announced begins, or what goes on ends, by the extended one; otherwise 0
};
/// At that moment of the server's clock. It's unknown until the server has told how long results show.
EventPhase GetPhase(const EventItem& event, DateTime now, bool isVIP);
/// Now, for this player.
EventPhase GetPhase(const EventItem& event);

/// "Ends in 2d 4h" for a screen, or empty. Without a time, its place "<VALUE>" stays. Colours are tokens, such as UIPalette::ToTextToken
/// gives.
std::string GetStateText(EventItem::ActiveStateExt state, std::optional<ServerTime::Span> left = {}, std::string_view colour1 = {},
                         std::string_view colour2 = {});
/// "Ends in 2d 4h" for who doesn't care about VIPs.
std::string GetStateText(EventItem::ActiveState state, std::optional<ServerTime::Span> left = {}, std::string_view colour1 = {},
                         std::string_view colour2 = {});

/// "Ends in 2d 4h" for a panel on the map, now. Empty while the event isn't announced yet, and once it's past.
std::string GetCountdownText(const EventItem& event);
/// "Collect within 1d 4h" after its end, while rewards of its bar wait for the player. Otherwise empty.
std::string GetCollectText(const EventItem& event);

/// How often the player can still play an event that allows it only so often.
struct LimitedPlays {
    std::int32_t current = 0; ///< 0 for other events
    std::int32_t total = 0;
    std::optional<ServerTime> nextTopUp; ///< when he has the total again; nothing if never
};
LimitedPlays GetLimitedPlayState(const EventItem& event);
