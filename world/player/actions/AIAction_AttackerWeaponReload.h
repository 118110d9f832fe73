// AIAction_AttackerWeaponReload.h: the player reloads, when he wants to and when his weapon is empty.
#pragma once

#include "world/player/actions/AIAction_AttackerWeapon.h"

struct AnimatorStateInfo;

class AIAction_AttackerWeaponReload : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_AttackerWeaponReload)

public:
    int EvaluateWeight() override;
    ControlTrigger CanTrigger(bool pressed, bool held) override;
    void ActivateAction() override;
    void DeactivateAction() override;
    void BrainActiveUpdate() override;
    void BrainActiveLateUpdate() override;

private:
    struct Answer {
        int weight = 0;
        std::string_view reason;
        bool isDisabled = false; ///< its control shows that
    };

    Answer CheckReload(bool isRequested) const;
    /// The player's luck may spare him the work.
    bool CheckInstantReload();
    void BeginAnimation(Animator& animator, WeaponController& weapon);
    void FillClip(WeaponController& weapon);

    TRANSIENT bool inProgress = false;
    TRANSIENT bool animRequested = false;
    TRANSIENT bool isTactical = false; ///< quicker, as a shot is left
};
