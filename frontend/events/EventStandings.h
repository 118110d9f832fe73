// EventStandings.h: how many points an event has brought so far. The server notes them in the cards of the player and of his cartel.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Map.h"
#include "frontend/events/EventItem.h"
#include "server/MetaID.h"

struct MetaLBSlot;

/// Of the player, or of his whole cartel. Never below 0.
std::int64_t GetTotalTrackedCommodity(const EventItem& event);

/// What each has added, by the ids under which analytics know players. Empty if nobody has, or if it isn't known.
using EventContributions = Map<MetaID, std::int64_t>;
/// In the player's cartel, or he alone. These fill the event's bar, which may count something else than the board.
EventContributions GetPlayerContributions(const EventItem& event);
/// In any cartel that is known. The commodity is that of the event, or another one.
EventContributions GetContributions(const EventItem& event, const MetaID& cartel, std::string_view commodity = {});
/// The player's own. 0 if he has none.
std::int64_t GetPlayerContribution(const EventItem& event);
/// Of the events that are on, those to which he has added something, by their codes.
std::vector<std::pair<std::string, std::int64_t>> GetPlayerContributionToLiveEvents();
/// Of a hidden target: the missions in which he has found it, by the ids of set and mission with ":" between them.
std::vector<std::string> GetFoundTargets(const EventItem& event);

/// Whether that place on a board is the player's own, or that of his cartel.
bool GetIsPlayer(const MetaLBSlot& slot, LeaderboardCategory category);

/// What lists of a cartel's members show of the event.
struct CartelViewData {
    std::string commodity; ///< the friendly id of what counts
    std::string text;
    std::string sprite;
};
/// Nothing if the event isn't to be shown there.
std::optional<CartelViewData> ExtractCartelViewUIData(const EventItem& event);
