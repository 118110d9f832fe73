// MissionAnalytics.h: what analytics learn of a mission.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Map.h"

class JsonMembers;
class MissionInstance;

class MissionAnalytics
{
public:
    explicit MissionAnalytics(const MissionInstance& mission) : mission(mission) {}

    void AnalyticsInit() const;
    /// After each frame: tells when the player can first do as he likes.
    void UpdateFlowAnalytics();

    // ---- Its end, of which some is gathered before the server is asked, and some once it has answered

    void BuildMissionEndAnalytics_PreRequest(bool win);
    void BuildMissionEndAnalytics_PostRequest(bool win);
    void AnalyticsSend() const;

private:
    std::string AnalyticsMissionType() const;
    void AnalyticsEventInfo(JsonMembers& told) const;
    void TellArenaScores(JsonMembers& told) const;
    static Map<std::string, std::string> AnalyticsPlayerWeaponData();
    Map<std::string, std::string> AnalyticsPlayerSquadData() const;
    Map<std::string, int> AnalyticsObjectiveData() const;
    /// The player's weapon is what it recommends.
    bool MeetsRecommendation() const;

    const MissionInstance& mission;
    std::int64_t analyticsPreRequestCash = 0, analyticsPreRequestClanPoints = 0;
    bool recommendedStatsMet = false;
    bool loggedPlayerHasControlAnalytics = false;
    int framesInGame = 0;                   ///< until it has settled
    int playerHasControlAnalyticsCount = 0; ///< frames, one after the other
};
