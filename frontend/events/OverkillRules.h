// OverkillRules.h: how overkill fills, and what filling it costs, for the game as for its server.
#pragma once

#include "frontend/events/EventMissionManager.h"

struct MetaCard;
struct MetaConsts;

/// The card is that of the player or his cartel which counts it; null if there is none for this event.
OverkillPoints WorkOutOverkill(const EventItem& event, const MetaCard* card, const MetaConsts& consts);
/// In seconds.
std::int32_t GetOverkillLength(const EventItem& event, const MetaConsts& consts);

/// Points that can be bought at once, and what they cost. None if nothing is on sale.
struct OverkillOffer {
    std::int64_t points = 0;
    std::string cost;
};
OverkillOffer GetOverkillOffer(const EventItem& event, const OverkillPoints& overkill, const MetaConsts& consts);
/// Of an offer of so many points, what a part of them costs: at least 1, and all of a cost that can't be divided.
std::string GetPartOfCost(const std::string& cost, std::int64_t points, std::int64_t part);
