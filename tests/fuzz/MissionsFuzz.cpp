#include "cards/CardCatalogue.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "missions/play/arena/MissionScoringProfile.h"
#include "player/MetaMissions.h"
#include "scripting/expressions/ExpressionContext.h"
#include "tests/fuzz/Fuzz.h"

/// The file of a region, as the game reads it when the player comes there.
FUZZ(Region)
{
    static const bool isReady = (World::Reset(), true);
    const MetaCampaignData campaign{.region = 1, .rifleMissions = "hills", .pvpMission = "duel"};
    RegionMissions region;
    try {
        region = RegionMissions::Read(input, &campaign, CardCatalogue());
    } catch (const JsonError&) {
        return;
    }
    for (const RegionMissions::Mission& mission : region.missions) {
        if (!isReady || region.Find(mission->UID, mission->missionID) != mission)
            std::abort();
        region.GetPrevMissions(*mission);
        try {
            ExpressionContext counts;
            DynamicExpressionEval(mission->objective1, counts, mission->GetObjectiveCaptureParameters(0)).PRValue("n");
        } catch (const std::invalid_argument&) { // Nobody can play that mission.
        }
    }
}

/// The recordings that opponents in the arena follow, as the server sends them.
FUZZ(ScoringProfiles)
{
    try {
        for (const MissionScoringProfileGroup& group : MissionScoringProfileManager::Read(input).profileGroups)
            for (const int score : {-1, 0, 1000})
                if (const MissionScoringProfile* profile = group.GetProfileByScore(score))
                    profile->GetScoringEntryAtTime(0.5f);
    } catch (const JsonError&) { // Then opponents' scores grow evenly.
    }
}
