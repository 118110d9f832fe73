// AIAction_MoveAnim.h: how a figure's clips make it walk.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

class AIAction_MoveTo;

/// Chooses between standing, walking and running, and makes a speed of the way that the clips go.
class AIAction_MoveAnim final : public AIAction
{
    REFLECTED_OBJECT(AIAction_MoveAnim)

public:
    // The depth of its movement.
    static constexpr float MOVESPEED_STOP = 0;
    static constexpr float MOVESPEED_WALK = 1;
    static constexpr float MOVESPEED_RUN = 2;

    float slowTurnMod = -1;      ///< above 0: what is left of its speed while it turns, from 0 to 1
    bool distCheck3D = false;    ///< see AIPathBrain::use3DDistanceCheck; only with slowTurnMod
    float fBlendTime = 0.5f;     ///< in which the depth changes, in seconds
    float forceMoveSpeed = -1;   ///< above 0 it goes at that speed, whatever its clips do; in metres a second
    bool writeFBLR = false;      ///< the controller is told in which direction it goes, as seen from itself
    float smoothDampFBLR = 0.5f; ///< in which that changes, in seconds
    int specialMoveType = 100;
    bool useSetOffAnims = true; ///< it turns by a clip as it sets off
    bool moveAnimActive = true;
    bool usePanicRun = false;

    TRANSIENT Vector3 vDeltaLerp; ///< where it strafes, as seen from itself; of length 1 or less
    TRANSIENT bool strafeMove = false;

    void SetTargetMoveAnimDepth(float depth);
    void CapTargetMoveAnimDepth(float depth);
    void DoRun() { SetTargetMoveAnimDepth(MOVESPEED_RUN); }
    void DoWalk() { SetTargetMoveAnimDepth(MOVESPEED_WALK); }
    void DoStop() { SetTargetMoveAnimDepth(MOVESPEED_STOP); }
    /// Without setting off, if it is alert.
    void DoRunImmediate();
    /// Towards that place. It can also only tell the controller where that is.
    void SetOff(Vector3 target, bool updateDirectionInfoOnly);

    void InitialiseAction() override;
    void LateInit() override;
    void PostCharacterSetup() override;
    void PostAnimSetup() override;
    int EvaluateWeight() override;
    void BrainUpdate() override;
    void BrainAwakeUpdate() override;
    void BrainAwakeLateUpdate() override;
    void ChangeOfBrainStatus(AIStatus status, bool initialisation) override;
    std::string ActionStatus() override;

private:
    void UpdateExtendedIdle();
    void WriteDirection();

    TRANSIENT AIAction_MoveTo* actionMoveTo = nullptr;
    TRANSIENT float fCurrentBlend = 0;
    TRANSIENT float fTargetBlend = 0;
    TRANSIENT float fBlendAcc = 0;
    TRANSIENT float extendedIdleTimer = 2; ///< in seconds
    TRANSIENT Vector3 currentFBLR;
    TRANSIENT Vector3 velFBLR;
};

/// Lets clips lead the figure that say so by "animMotionType". Then it doesn't follow its path.
class AIAction_MoveAnimInPlace final : public AIAction
{
    REFLECTED_OBJECT(AIAction_MoveAnimInPlace)

public:
    bool forceInPlace = false; ///< also before any clip says so

    void LateInit() override { PostAnimSetup(); }
    void PostAnimSetup() override;
    int EvaluateWeight() override;
    void BrainAwakeLateUpdate() override;
};
