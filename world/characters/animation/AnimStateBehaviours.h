// AnimStateBehaviours.h: what the states of figures' animators tell of themselves, to their other layers, their brain and the player.
//
//     {"name": "Reload", "clip": "...", "behaviours": {"AnimWeaponActionsSMB": {"actionTypeOnExit": "RELOAD"}}}
//
// Those that need a brain do nothing without one. Parameters are given in quotes.
#pragma once

#include <string>

#include "engine/animation/StateBehaviour.h"

// ---- What a figure does

/// It does something by "animActionType" until the state is left.
class AnimActionSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimActionSMB)

public:
    enum class AnimActionType : std::int32_t { NONE = -1, ACTION = 0 };

    AnimActionType actionTypeOnEnter = AnimActionType::NONE;

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenLeft(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

/// "inHitAnim" is set until the state is left. Hits of meanwhile don't begin it anew.
class AnimHitSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimHitSMB)

public:
    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenLeft(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

/// Chooses a blow by "attackDepth".
class AnimMeleeSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimMeleeSMB)

public:
    int numberOfAttackVariations = 1;

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

class CanMoveSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(CanMoveSMB)

public:
    bool canMove = false;

    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

/// "stopDelay" becomes negative once so many seconds are over as it said at first.
class AnimIdleTimerSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimIdleTimerSMB)

public:
    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;

private:
    float timer = -1; ///< in seconds
};

/// Once at the end of the state, the figure returns to the controller that it had before.
class SwitchAnimSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(SwitchAnimSMB)

public:
    bool returnToPreviousAnimController = true;

    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

/// What the figure rides on goes through its own state as the figure goes through this one.
class AnimSynchConnectedSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimSynchConnectedSMB)

public:
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

/// The clips move the figure while "cutsceneNormalisedTime" follows the cutscene.
class SMB_SynchTest final : public StateBehaviour
{
    REFLECTED_OBJECT(SMB_SynchTest)

public:
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenRootMoves(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

// ---- Its weapon

class AnimWeaponActionsSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimWeaponActionsSMB)

public:
    /// OKTOFIRE lets the figure fire until the state is left, the last two change it for good.
    enum class AnimWeaponActionType : std::int32_t { NONE = -1, RELOAD = 0, OKTOFIRE = 1, HOLDFIRE = 2, ALLOWFIRE = 3 };

    AnimWeaponActionType actionTypeOnEnter = AnimWeaponActionType::NONE;
    AnimWeaponActionType actionTypeOnExit = AnimWeaponActionType::NONE;
    AnimWeaponActionType actionTypeOnUpdate = AnimWeaponActionType::NONE; ///< in each frame
    bool isCrouchAnim = false;                                            ///< stays until the machine is left

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenLeft(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenMachineLeft(Animator& animator, int layer) override;
};

/// Whoever has just woken turns to his target.
class AwakeAndFireSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AwakeAndFireSMB)

public:
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

// ---- What it does while it waits

/// Now and then, after some runs of the state, sends "trExtendedIdle", with a number for which one by "extendedIdleType".
class ExtendedIdleSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(ExtendedIdleSMB)

public:
    int extendedIdleVariations = 2;

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;

private:
    float dueTime = 0; ///< in runs
    int currentIdle = 0;
    bool isSent = false;
};

/// As ExtendedIdleSMB for figures of levels, after a number of runs that its author chooses.
class ExtendedIdleInGameSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(ExtendedIdleInGameSMB)

public:
    int minLoops = 3;
    int maxLoops = 3; ///< one less than that, if it is above the other
    int extendedIdleVariations = 2;
    bool selectRandomAnimOnEnter = false;

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;

private:
    float DrawDueTime() const;

    float dueTime = 0; ///< in runs
    int currentIdle = 0;
    bool isSent = false;
};

// ---- The player's arms, and figures of the menus

/// Lets him aim, or not, and chooses what shows of him.
class AnimPlayerActionSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimPlayerActionSMB)

public:
    enum class AimType : std::int32_t { NORMAL = 0, NOAIMING = 1 };

    AimType aimTypeOnEnter = AimType::NORMAL;
    AimType aimTypeOnExit = AimType::NORMAL;
    bool allowUpperBodyAnim = true;
    bool updateIKWeight = false; ///< "animControlledIKWeight" tells how far all hands are drawn to their weapons
    bool showLegs = false;
    bool useMainCamera = false;

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenLeft(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

/// "blendSupercharge" follows "supercharge".
class AnimPlayerFireSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimPlayerFireSMB)

public:
    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

/// How far a menu's figure reaches for its weapon with the left hand.
class AnimEnemyUI_IK_SMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimEnemyUI_IK_SMB)

public:
    bool ikActive = true;
    float ikWeight = 1; ///< from 0 to 1

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

// ---- Others

class AnimPlayAudio_SMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimPlayAudio_SMB)

public:
    bool playAudioOnEnter = true;
    std::string audioOnEnter;
    bool stopAudioOnExit = false; ///< that of the beginning
    bool playAudioOnExit = true;
    std::string audioOnExit;

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenLeft(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

/// Writes into the log which clips the animator has in place of others.
class SMB_StopInfo final : public StateBehaviour
{
    REFLECTED_OBJECT(SMB_StopInfo)

public:
    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};
