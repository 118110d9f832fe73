// WayPointPath.h: the ways of a level, and the places that they lead past.
#pragma once

#include "levelscript/markers/MarkUpPath.h"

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
    bool IsFlagSet(int flags) const { return flags != 0 && (behaviourFlags & flags) == flags; }
    bool AnyFlagSet(int flags) const { return (behaviourFlags & flags) != 0; }
    bool Crouch() const { return IsFlagSet(WPBehaviourFlags::Crouch); }
    bool IsMelee() const { return navigateType == SMk_WayPointType::MeleeAttack; }
    bool FireThenMove() const { return navigateType == SMk_WayPointType::FireThenMove; }
    bool IsAction() const { return navigateType == SMk_WayPointType::Action; }
    /// Whether a figure ends exactly on it.
    bool BlendToPosition() const { return !IsFlagSet(WPBehaviourFlags::VagueStop); }
    bool BlendToFacing(bool isAlert) const
    {
        return IsFlagSet(WPBehaviourFlags::FaceNodeDir) || (isAlert && IsFlagSet(WPBehaviourFlags::FaceTargetDir));
    }
    bool StopAtNode() const;
    /// How near a figure must come to have arrived. -1 if that is up to the figure.
    float GetRadius() const { return radius < -1 ? 2 : radius; }
    /// Turns the marker towards the target, on the level.
    void FaceTowardsTargetPosition(Vector3 target);
    /// The same only if it has FaceTargetDir.
    void UpdateTargetFacing(Vector3 target);

    float markupYRot = 0; ///< in degrees
    SMk_WayPointType navigateType = SMk_WayPointType::PassThrough;
    int behaviourFlags = 0;
    std::string wpScript; ///< runs when a figure arrives

    TRANSIENT std::shared_ptr<SMk_Interact> smkWaypointInteract; ///< what a figure uses here, or null
};

class WayPointPath final : public MarkUpPath
{
    REFLECTED_OBJECT(WayPointPath)

public:
    /// -1 if the marker is none of them.
    int GetWaypointIndex(const MarkUp& waypoint) const;
    /// Where a figure begins. -1 if there is nowhere to go, like the next.
    int SetInitialPathNodeIndex();
    /// The first call for WebOnce gives the node where the figure begins.
    int GetNextPathNodeIndex(int nodeIndex) override;
    /// Only WebOnce has an end.
    bool AtPathEnd() const;
    /// WebOnce begins anew, in another order.
    void CreateRandomPathNodeOrder();

    /// Figures pause that long at the nodes of a web that don't say so themselves, in seconds.
    void SetWebPathRandomDelays(float minimum, float maximum);
    /// From now on it's a web of the nodes from the first index to before the second. Of all if it isn't below the second.
    void SetRandomWeb(int minIndex, int maxIndex);

    std::vector<std::shared_ptr<SMk_Waypoint>> waypointList;

private:
    ScratchList<SMk_Base*> GetNodes() const override;
    bool IsCorner(int node) const override;
    int GetCount() const { return static_cast<int>(waypointList.size()); }
    bool HasWebLimits() const { return minWebIndex >= 0 && minWebIndex < maxWebIndex; }
    /// Of WebOnce; -1 once all were visited.
    int GetNodeInOrder();

    // A web is limited to the nodes from the first to before the second.
    TRANSIENT int minWebIndex = -1;
    TRANSIENT int maxWebIndex = -1;
    TRANSIENT std::vector<int> randomPathNodeOrder;
    TRANSIENT int randomPathNodeIndex = -1; ///< in that order
};
