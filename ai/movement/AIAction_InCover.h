// AIAction_InCover.h: what a figure does at its cover.
#pragma once

#include <memory>

#include "ai/brain/AIAction.h"

class AIAction_MoveTo;
class AIAction_SeekCover;
class SMk_Cover;

/// It crouches or stands there, does something, or leaves the level.
class AIAction_InCover final : public AIAction
{
    REFLECTED_OBJECT(AIAction_InCover)

public:
    float actionDelay = 0;   ///< from reaching a cover with an action to telling its spawn point's script, in seconds
    bool autorespawn = true; ///< whoever leaves by an exit may come again
    bool forceCrouch = false;
    float moveCoverMin = -1; ///< above 0: after so many seconds it looks for another one
    float moveCoverMax = -1; ///< or after up to as many; below 0 that's the same

    /// It isn't there any more.
    void InvalidateCover()
    {
        inCover = false;
        moveCoverTimer = 0; // Or it would call him back from where he has been sent.
    }
    bool IsInCover() const { return inCover; }
    /// Its script hears that somebody has come.
    static void TellCover(const SMk_Cover& cover);

    void InitialiseAction() override;
    void PostCharacterSetup() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    std::string ActionStatus() override;

private:
    void InitialiseCover();
    void LeaveLevel();
    void UpdateCoverPointFacing();
    bool UpdateCoverMove();

    TRANSIENT AIAction_MoveTo* actionMoveTo = nullptr;
    TRANSIENT AIAction_SeekCover* actionSeekCover = nullptr; ///< or one that derives from it
    TRANSIENT bool inCover = false;
    TRANSIENT float standingAnimDepth = 1;  ///< 1 to stand, 0 to crouch
    TRANSIENT float currentActionDelay = 0; ///< in seconds, like the next
    TRANSIENT float moveCoverTimer = 0;
};
