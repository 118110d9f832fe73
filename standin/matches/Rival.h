// Rival.h: the opponent of who finds nobody else for a match: one of the made-up players. What he does is worked out whenever the player's
// game asks, so he needs no time of his own, and the server may end and begin again.
#pragma once

#include "standin/matches/MatchRules.h"

class CardCatalogue;
struct ServerMessage;

/// How he plays: sample/server/Rival.json, or a file of that name beside Faults.json.
struct RivalPlan {
    REFLECTED(RivalPlan)

    /// The public ids of the made-up players that he can be, from the weakest to the strongest. Empty for nobody: then players wait for
    /// each other.
    std::vector<std::string> players;
    PVPSessionBuffs buffs; ///< that he brings
    /// In each round: so many seconds after it began he kills. In vehicles he hurts before that. 0 for never; the last one goes on.
    std::vector<float> killsAfter;
    float missesEvery = 0; ///< in seconds, as the next two; 0 for never
    float tauntsEvery = 0;
    float silentAfter = 0; ///< since the match was started: he loses his connection

    static RivalPlan Read(const ServerMessage& message);
};

/// Of players with these levels, in ascending order, three near the player's take turns: which one comes after so many matches.
std::size_t ChooseRival(const std::vector<std::int32_t>& levels, std::int32_t level, std::int64_t matches);
/// Who has waited long enough gets him.
void JoinRival(const ServerMessage& message, MatchLobby& lobby, const RivalPlan& plan, const CardCatalogue& catalogue);
/// What he has done until then.
void PlayRival(MatchLobby& lobby, const RivalPlan& plan, DateTime now);
