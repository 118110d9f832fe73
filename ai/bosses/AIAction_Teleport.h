// AIAction_Teleport.h: figures that vanish, and come back elsewhere.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Callback.h"
#include "engine/Math.h"

class AIAction_Patrol;
class AIAction_PatrolPause;
class WayPointPath;

/// Others begin it. Its figure's clips show each step by the parameters "trTeleportOut", "trTeleportIn" and "teleporting".
class AIAction_Teleport : public AIAction
{
    REFLECTED_OBJECT(AIAction_Teleport)

public:
    /// They follow each other in this order, and the last one stays until the next time.
    enum class TeleportPhase : std::int32_t {
        Inactive = 0, ///< it has never begun
        prepping = 1,
        transitionOut = 2, ///< it vanishes
        moving = 3,        ///< it is gone, and already where it will come back
        transitionIn = 4,
        complete = 5
    };
    /// Where it is put while it is gone.
    enum class TeleportType : std::int32_t {
        None = -1,
        ToPathNode = 0, ///< that of CalculateTeleportPathNode
        ToCoverPoint = 1,
        ToLocation = 2 ///< somebody else does it
    };

    // How long each phase takes, in seconds.
    float transitionOutDelay = 2;    ///< prepping
    float transitionOutDuration = 3; ///< transitionOut
    float moveDelay = 2;             ///< moving
    float fadeInDelay = 2;           ///< transitionIn

    bool startWithTeleportIn = false; ///< it comes into the level that way
    bool haltTeleportIn = false;      ///< it stays away
    std::string waypointVFX1;         ///< effects that its clips call by these names
    std::string waypointVFX2;
    std::string waypointVFX3;

    // Called as each phase begins. Any may be empty.
    TRANSIENT Callback<void()> onBeginPrepping;
    TRANSIENT Callback<void()> onTeleportPrepComplete; ///< right before the next one
    TRANSIENT Callback<void()> onBeginTransitionOut;
    TRANSIENT Callback<void()> onBeginMoving;
    TRANSIENT Callback<void()> onBeginTransitionIn;
    TRANSIENT Callback<void()> onTeleportComplete;

    // ---- Beginning it

    virtual void BeginTeleport();
    /// It vanishes at once.
    void ActivateTeleport() { ActivateTransitionState(TeleportPhase::transitionOut); }
    /// It comes back, where it is now.
    void ActivateTransitionIn();
    /// Nothing happens if it's that one already.
    void ActivateTransitionState(TeleportPhase phase);
    /// Chooses where to: a path whose name contains the wildcard, or the current one if that is empty, and one of its waypoints from the
    /// first index to the second, or any if the first is below 0. False if there is none, and then the last choice stays.
    bool CalculateTeleportPathNode(std::string_view pathWildcard, int startIndex, int endIndex, const WayPointPath* currentPath,
                                   bool allowTeleportToCurrentPath);

    TeleportPhase GetTeleportPhase() const { return teleportPhase; }
    bool IsTeleporting() const { return isTeleporting; }
    /// Not while it vanishes, is gone, or comes back.
    bool IsTeleportPhaseHittable() const;

    void PostCharacterSetup() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    std::string ActionName() override { return "AIAction_Teleport"; }
    std::string ActionStatus() override;

protected:
    /// It comes into the level.
    virtual void InitialiseTeleport();
    virtual void PhaseBegins(TeleportPhase phase);
    /// While it is gone.
    virtual void Moving();
    /// Whether the time of this phase is over.
    bool IsPhaseOver();
    /// As if it had gone there.
    void PutOnWaypoint(const std::string& path, int node) const;

    TRANSIENT AIAction_Patrol* patrol = nullptr; ///< null if it has none, like the next
    TRANSIENT AIAction_PatrolPause* patrolPause = nullptr;
    TRANSIENT TeleportType teleportType = TeleportType::None;

private:
    TeleportPhase teleportPhase = TeleportPhase::Inactive;
    float transitionDelay = 0; ///< that is left of this phase, in seconds
    bool isTeleporting = false;
    bool doneInitialTeleport = false;
    std::string pathID; ///< where to, like the next
    int pathNodeIndex = -1;
};

/// Goes along its path from waypoint to waypoint in this way, as long as nothing there holds it.
class AIAction_TeleportWeb final : public AIAction_Teleport
{
    REFLECTED_OBJECT(AIAction_TeleportWeb)

public:
    bool teleportOnGo = true; ///< by itself

    /// False without a path.
    bool TeleportToNewPointOnCurrentPath();

    void PostCharacterSetup() override;
    void BrainUpdate() override;
    std::string ActionName() override { return "AIAction_TeleportWeb"; }
    std::string ActionStatus() override;

protected:
    void InitialiseTeleport() override;
    void PhaseBegins(TeleportPhase phase) override;

private:
    bool doCheckForGo = false; ///< it stands at a waypoint
};

/// Glides to its goal while nobody sees it.
class AIAction_Phase final : public AIAction_Teleport
{
    REFLECTED_OBJECT(AIAction_Phase)

public:
    float phaseSpeed = 30; ///< in metres per second

    void ActivatePhaseToLocation(Vector3 target);

    int EvaluateWeight() override;
    std::string ActionName() override { return "AIAction_Phase"; }

protected:
    void Moving() override;

private:
    Vector3 phaseTarget;
};
