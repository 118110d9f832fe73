// EventPlays.h: the missions of live events that players play, and what these bring them.
#pragma once

#include <string>

#include "frontend/events/EventItem.h"

class CardRules;
struct MetaCard;
struct MetaEndMissionData;
struct MetaMissionData;
struct ServerMessage;

/// That which a player is playing. Kept by his public id.
struct EventPlay {
    REFLECTED(EventPlay)

    std::string code; ///< of the event
    std::int64_t start = 0;
    std::int64_t matchStart = 0; ///< these in seconds since 1970
    std::int32_t stage = 0;
    std::int64_t mostMedals = 0; ///< whatever his game says

    std::string boss;            ///< by its pack; empty for none
    std::int64_t bossHealth = 0; ///< as it was when he began: so much he can take at most, whoever is quicker
    std::int64_t mostDamagePerSecond = 0;
    std::int64_t begun = 0; ///< in seconds since 1970
};

/// Takes his stake. Throws a ServerRefusal if he can't play it now.
void BeginEventMission(ServerMessage& message, CardRules& rules, const MetaMissionData& mission, std::int32_t energy,
                       const std::string& boss);
/// Also for who has given it up. Medals count even if the event has ended meanwhile.
void EndEventMission(ServerMessage& message, CardRules& rules, const MetaEndMissionData& end);

/// What he or his cartel has done fills its overkill. Nothing while it's on.
void FillOverkill(ServerMessage& message, const CardRules& rules, const EventItem& event, std::int64_t points);
