// AIAction_PatrolPause.h: what a figure does at the waypoints of its path.
#pragma once

#include <memory>

#include "ai/brain/AIAction.h"

class AIAction_AimAndFire;
class AIAction_MoveTo;
class AIAction_SeekCover;
class Messager;

/// It waits for a while, for ever or for the level's script, or does something there.
class AIAction_PatrolPause final : public AIAction
{
    REFLECTED_OBJECT(AIAction_PatrolPause)

public:
    bool pauseConditionMet = false;       ///< it waits while the condition of the waypoint's script is met, not until then
    bool pauseOnReload = false;           ///< it stands while its clip is empty
    bool waitForActionEnd = false;        ///< until no clip says that it is busy
    bool usePlayerTargetFallback = false; ///< without a target, waypoints turn to the player

    /// The next one may be null.
    void HandleLocationReached(SMk_Waypoint& waypoint, SMk_Waypoint* next);
    /// Turns the waypoint itself to the figure's target, if it wants that.
    void UpdateWayPointFacing(SMk_Waypoint& waypoint);

    bool IsPatrolPaused() const { return pauseTimer > 0; }
    /// Of the waypoint's script.
    bool WaitingForCondition() const;
    /// In seconds.
    void SetPauseTimer(float newTime) { pauseTimer = newTime; }
    /// The time of the pause begins to run.
    void SetPauseActive();
    /// False if nothing held it.
    bool ForcePathContinue();
    /// To that of the waypoint at which it pauses.
    void SendPathNodeMessage(std::string_view message) const;

    void LateInit() override;
    int EvaluateWeight() override;
    void BrainActiveUpdate() override;
    std::string ActionStatus() override;

private:
    using AIAction::HandleLocationReached;

    static Messager* GetScript(const SMk_Waypoint& waypoint);
    /// Whether the waypoint's script holds it. It is the active one from now on.
    bool TakeScript(const SMk_Waypoint& waypoint);
    bool IsHeldBy(const Messager& script) const;
    void Pause(SMk_Waypoint& waypoint);
    bool IsWeaponEmpty() const;
    int EvaluateScript();
    void BlendToPositionComplete_Interact();
    void BlendToPositionComplete_Idle();
    void UpdatePitchFacing();

    TRANSIENT AIAction_AimAndFire* actionAimAndFire = nullptr;
    TRANSIENT AIAction_MoveTo* actionMoveTo = nullptr;
    TRANSIENT AIAction_SeekCover* actionSeekCover = nullptr;

    TRANSIENT float pauseTimer = 0;          ///< in seconds; while it is above 0, it doesn't go on
    TRANSIENT bool updatePauseTimer = false; ///< its time runs
    TRANSIENT Ref<Messager> activeTriggerMessage;
    TRANSIENT std::shared_ptr<SMk_Waypoint> activeWaypoint;
    TRANSIENT float pitchFacing = 0; ///< in degrees
};
