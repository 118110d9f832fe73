// AIAction_AttackerWeapon.h: what all that the player does with his weapons has in common.
#pragma once

#include "ai/brain/AIAction.h"
#include "world/player/ControlTrigger.h"

class Animator;
class CharController;
class PlayerController;
class WeaponController;

/// Has no token of its own. AttackerAnimation.h has the states by which these take turns.
class AIAction_AttackerWeapon : public AIAction
{
    REFLECTED_OBJECT(AIAction_AttackerWeapon)

public:
    /// One of them at a time has his hands.
    int GetActionGroup() override { return 1; }
    /// What a press of its control would do now.
    virtual ControlTrigger CanTrigger(bool /*pressed*/, bool /*held*/) { return {.canStart = true}; }

protected:
    // Any of these may be null.
    CharController* GetCharController() const;
    PlayerController* GetPlayerController() const;
    WeaponController* GetWeapon() const;
    Animator* GetAnimator() const;
    /// The one that he is asked to take, if that is a gadget.
    WeaponController* GetRequestedWeaponGadget() const;

    // See AttackerAnimation::GetStateID.
    std::int32_t GetUpperbodyState() const;
    std::int32_t GetFullbodyState() const;
};
