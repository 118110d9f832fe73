// BoardPlaces.h: who stands where on a board. Whatever tells of places or points asks here, so that all say the same.
#pragma once

#include "player/MetaCard.h"
#include "standin/CardGains.h"
#include "standin/ServerBoard.h"
#include "standin/players/ServerCartel.h"

/// A player, or a cartel on a board of cartels.
struct BoardPlace {
    GainInSpan gain;
    std::string id;
    const ServerPlayer* player = nullptr;
    std::optional<ServerCartel> cartel = {}; ///< nothing on a board of players
};
/// The best first; of equal ones who was there earlier. Who has gained nothing has no place.
std::vector<BoardPlace> RankAll(const ServerMessage& message, const ServerBoard& board);

/// What the cards say of an event that began in that second. Null if nothing.
const MetaCardLB* FindStanding(const std::vector<MetaCard>& cards, const std::string& commodity, const std::string& event,
                               std::int64_t start);
/// What a cartel has on the board of an event: its card tells what players have added to it, and its made-up members go on all the time.
MetaCardLB GetStanding(const ServerMessage& message, const ServerCartel& cartel, const ServerBoard& board);
