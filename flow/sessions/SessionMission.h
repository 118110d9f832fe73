// SessionMission.h: what a session must know of the mission that it plays. Missions implement it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/MenuModes.h"

class RequestHandle;
class SessionScenario;

class SessionMission
{
public:
    SessionMission() = default;
    virtual ~SessionMission() = default;
    SessionMission(const SessionMission&) = delete;

    /// The same mission as if nobody had played it yet.
    virtual std::shared_ptr<SessionMission> BeginAnew() const = 0;
    /// What happens in its level. Merged assets come beside those of the last scenario; others replace them.
    virtual std::shared_ptr<SessionScenario> MakeScenario(bool startScenario, bool mergeAssets) const = 0;

    // ---- What it is

    /// The key of its level.
    virtual std::string MissionLocation() const = 0;
    /// See MissionWords.
    virtual std::string MissionType() const = 0;
    virtual bool IsPVP() const = 0;
    /// Whether the world waits for a player who leaves the program.
    virtual bool CanPauseMissionType() const = 0;
    /// Content that it needs beside that of its region.
    virtual std::vector<std::string> ResolvedExtraContentPacks() const = 0;
    virtual std::string FlowAnalyticsKey() const = 0;

    std::string regionHash; ///< where it stands in the campaign: the region, the set of missions in there, and its place in that
    std::string missionHash;
    std::string stageHash;

    // ---- What becomes of it

    virtual std::shared_ptr<RequestHandle> RequestStartMission() = 0;
    /// While it is played, once in each frame.
    virtual void UpdateMission() {}
    virtual void LateUpdateMission() {}
    /// It has been won or lost, and its end begins.
    virtual void OnMissionCompleteStarted(bool /*win*/, MenuModes /*nextMode*/) {}
    /// Tells the server how it ended, and what happened in it.
    virtual std::shared_ptr<RequestHandle> RequestEndMission(bool win) = 0;
    /// The server has answered.
    virtual void OnEndMissionAnswered(bool /*win*/) {}
    /// Asks for what others have scored. Null if that doesn't matter.
    virtual std::shared_ptr<RequestHandle> RequestMissionEndScores() { return nullptr; }
    /// The session is done with it. Its result may be shown.
    virtual void OnMissionCompleteFinished() {}

    bool missionStarted = false;
    bool missionEnding = false; ///< from the moment in which it was won or lost
    std::string failReason;     ///< "restart" if the player gave it up to begin again
    bool showMissionComplete = true;

    // ---- What decides where the player goes afterwards

    /// The key of a story that is told when it was lost, or "".
    virtual std::string GetStoryFail() const { return {}; }
    /// Whether the player had reached that objective before he played it this time.
    virtual bool CachedObjectiveState(int /*objective*/) const { return false; }
    /// The type of weapon that it asks for, or "".
    virtual std::string MinimumWeaponType() const { return {}; }
    /// Counts all scores, and returns the player's place: 0 for the best.
    virtual int UpdateMissionScorecard() { return 0; }
};
