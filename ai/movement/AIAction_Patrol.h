// AIAction_Patrol.h: walks along a path of the level.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class AIAction_MoveTo;
class AIAction_PatrolPause;
class AIAction_SeekCover;
class WayPointPath;

/// From one waypoint to the next. AIAction_PatrolPause tells what happens there.
class AIAction_Patrol final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Patrol)

public:
    std::string pathName; ///< with "AUTOPATH" in it, the one whose name contains that of the figure's spawn point
    bool autoAdvanceOnNodeReached = true;
    float lowRPRate = 0.2f; ///< on level ground it looks for its way that often, in seconds

    /// From its first waypoint on. False if there is no such path, or if it has none.
    bool SetNewPath(std::string_view newPathName) { return SetNewPath(newPathName, 0, false, false, {}); }
    /// From that one on. With instantMove it is there at once, and turned to the target if the waypoint wants it.
    bool SetNewPath(std::string_view newPathName, int newPathIndex, bool instantMove, bool faceTarget, Vector3 target);
    /// Null if there is none.
    WayPointPath* GetPath() const { return wpPath.get(); }
    /// It has come there without its feet. Everybody hears of it.
    void ArriveAt(int index);
    /// As the path has it.
    void SetInitialPathNodeIndex();
    /// Goes to a waypoint, or to the current one for -1.
    void SetNewPathNodeTarget(int index);
    /// Chooses the one that follows. It sets out in its next active frame.
    void GetNextPathNode(bool sendMessage);
    /// Chooses the waypoint that follows, and counts as having gone there.
    void GotoNextPathNode(bool sendMessage);
    /// To a waypoint's script.
    void SendPathNodeMessage(int index, std::string_view message) const;

    // Null if there is none.
    SMk_Waypoint* GetWayPoint_Index(int index) const;
    SMk_Waypoint* GetWayPoint_Current() const { return GetWayPoint_Index(pathNodeIndex); }
    SMk_Waypoint* GetWayPoint_Previous() const { return GetWayPoint_Index(previousNodeIndex); }
    SMk_Waypoint* GetWayPoint_Next() const { return GetWayPoint_Index(nextPathNodeIndex); }
    int GetCurrentPathIndex() const { return pathNodeIndex; }
    int GetNextPathIndex() const { return nextPathNodeIndex; }
    /// How far it looks up or down because of its waypoints, in degrees.
    float PitchFacing() const { return pitchFacing; }

    void InitialiseAction() override;
    void LateInit() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    void BrainActiveUpdate() override;
    void HandleLocationReached() override;
    std::string ActionStatus() override;

private:
    void FindPath();
    int GetBestInitialPathNode() const;
    /// At the current one.
    void Arrive();
    /// The index of the one that follows, or nothing.
    std::optional<int> ChooseNextNode();
    void UpdatePitchFacing();

    TRANSIENT AIAction_MoveTo* actionMoveTo = nullptr;
    TRANSIENT AIAction_PatrolPause* actionPatrolPathPause = nullptr;
    TRANSIENT AIAction_SeekCover* actionSeekCover = nullptr;

    TRANSIENT std::shared_ptr<WayPointPath> wpPath;
    TRANSIENT std::vector<std::shared_ptr<SMk_Waypoint>> patrolPath;
    TRANSIENT int pathNodeIndex = 0; ///< to which it goes, or where it stands
    TRANSIENT int previousNodeIndex = -1;
    TRANSIENT int nextPathNodeIndex = 0;
    TRANSIENT bool initialUpdate = true; ///< is still to come
    TRANSIENT float pitchFacing = 0;
    TRANSIENT bool steersCamera = false; ///< it is the player's
};
