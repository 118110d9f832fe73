// Rival.h: the opponent of who finds nobody else for a match: one of the made-up players. What he does is worked out whenever the player's
// game asks, so he needs no time of his own, and the server may end and begin again.
#pragma once

#include "standin/matches/MatchRules.h"

class CardCatalogue;
struct ServerMessage;

/// How he plays: sample/server/Rival.json, or a file of that name beside Faults.json.
struct RivalPlan {
    REFLECTED(RivalPlan)

    std::string player;            ///< the public id of the made-up player that he is. Empty for nobody: then players wait for each other
    PVPSessionBuffs buffs;         ///< that he brings
    std::vector<float> killsAfter; ///< in each round: so many seconds after it began he hits. 0 for never; the last one goes on
    float missesEvery = 0;         ///< in seconds, as the next two; 0 for never
    float tauntsEvery = 0;
    float silentAfter = 0; ///< since the match was started: he loses his connection

    static RivalPlan Read(const ServerMessage& message);
};

/// Who has waited long enough gets him.
void JoinRival(const ServerMessage& message, MatchLobby& lobby, const RivalPlan& plan, const CardCatalogue& catalogue);
/// What he has done until then.
void PlayRival(MatchLobby& lobby, const RivalPlan& plan, DateTime now);
