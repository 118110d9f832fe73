// WayPointPath.h: the ways of a level, and the places that they lead past.
#pragma once

#include <vector>

#include "levelscript/markers/SMk_Base.h"

class SMk_Interact;

class SMk_Waypoint final : public SMk_Base
{
    REFLECTED_OBJECT(SMk_Waypoint)

public:
    enum class SMk_WayPointType : std::int32_t {
        PassThrough = 0,
        PauseOption = 1,
        PauseForced = 2,
        PauseConditional = 3, ///< until the marker's messager has its condition met
        ExitPoint = 4,
        Action = 5,
        PauseForever = 6,
        Interact = 7,
        Teleport = 8,
        ExitMessage = 9,
        Remove = 10,
        Leap = 11,
        PauseTimed = 12,
        LeapLand = 13,
        FireThenMove = 14,
        MeleeAttack = 15,
        SwapPath = 16
    };

    struct WPBehaviourFlags {
        static constexpr int FaceNodeDir = 1;
        static constexpr int MoveAndFireToNode = 2;
        static constexpr int Crouch = 8;
        static constexpr int Stand = 16;
        static constexpr int PlayerInteract = 32;
        static constexpr int MoveAndFire = 64;
        static constexpr int PitchFacing = 128;
        static constexpr int AutomatePitch = 256;
        static constexpr int AutoHeight = 512;
        static constexpr int FaceTargetDir = 1024;
        static constexpr int BlendToNodeHeight = 2048;
        static constexpr int TankTurn = 4096;
        static constexpr int Flight = 8192;
        static constexpr int VagueStop = 16384;
        static constexpr int GoRandom = 32768;
        static constexpr int HasScript = 65536;
    };

    /// All of them. False for none.
    bool IsFlagSet(int flags) const;
    /// Whether a figure ends exactly on it.
    bool BlendToPosition() const;
    bool BlendToFacing(bool isAlert) const;
    bool StopAtNode() const;
    /// How near a figure must come to have arrived.
    float GetRadius() const;
    /// Turns towards the target if it has FaceTargetDir.
    void UpdateTargetFacing(Vector3 target);

    float markupYRot = 0; ///< in degrees
    SMk_WayPointType navigateType = SMk_WayPointType::PassThrough;
    int behaviourFlags = 0;
    std::string wpScript; ///< runs when a figure arrives

    TRANSIENT std::shared_ptr<SMk_Interact> smkWaypointInteract; ///< what a figure uses here, or null
};

/// Its waypoints, and which of them follows which. Nodes are counted from 0.
class WayPointPath final : public SMk_Base
{
    REFLECTED_OBJECT(WayPointPath)

public:
    enum class PathType : std::int32_t {
        Loop = 0,
        PingPong = 1,
        Web = 2, ///< to any other
        OneWay = 3,
        Destination = 4,
        Spline = 5, ///< a SplineFollower rides on it, as on the next two
        SplineLoop = 6,
        Flight = 7,
        WebOnce = 8 ///< to each one once
    };

    /// -1 if the marker is none of them.
    int GetWaypointIndex(const MarkUp& waypoint) const;
    /// Where a figure begins. -1 if there is nowhere to go, like the next.
    int SetInitialPathNodeIndex();
    int GetNextPathNodeIndex(int nodeIndex);
    /// Only WebOnce has an end.
    bool AtPathEnd() const;

    /// Figures pause that long at the nodes of a web that don't say so themselves, in seconds.
    void SetWebPathRandomDelays(float minimum, float maximum);
    /// From now on it's a web of the nodes from the first index to before the second. Of all if it isn't below the second.
    void SetRandomWeb(int minIndex, int maxIndex);
    /// Lays a curve through the waypoints.
    void SetupSplinePath(bool isLooping);

    std::string pathID;
    PathType pathType = PathType::Loop;
    bool useCurveFacing = false; ///< who rides on the curve turns as the waypoints do
    bool usePitchFacing = false;
    float tangentSmooth = 0; ///< how smoothly
    std::vector<std::shared_ptr<SMk_Waypoint>> waypointList;
};
