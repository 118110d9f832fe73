// What the player's hands do between his shots.
#include "core/Rand.h"
#include "engine/Time.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerWeapon.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/weapons/WeaponController.h"

using namespace AttackerAnimation;

namespace
{

/// He looks at his weapon when he has aimed at nothing for a while.
class AIAction_AttackerWeaponIdle final : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_AttackerWeaponIdle)

public:
    // In seconds: how long that is, by lot.
    float idleTimeMin = 5;
    float idleTimeMax = 10;
    int numIdleAnims = 2;

    // Being busy is asked before inProgress, so a zoom or a UI request drops the weight to
    // inactive even in the middle of an idle animation. Otherwise his time at rest must pass
    // nextIdleTime, and then the aim clip must come round to its start.
    int EvaluateWeight() override
    {
        PlayerController* player = GetPlayerController();
        if (!player || !player->CanFullbodyAnimUseWeapon(animID_Upperbody_Idle) || player->RequestedAnyUIAction() ||
            player->sightsZoomBlend > 0)
            return StartAnew();
        if (inProgress)
            return Evaluation(ActionWeights::IDLE, "In Progress");
        if (nextIdleTime < 0) {
            idleTime = 0;
            nextIdleTime = Rand::RandomFloat(idleTimeMin, idleTimeMax);
            lastAimTime = -1;
        }
        if (GetUpperbodyState() != animID_Upperbody_Aim || player->IsMoving())
            return StartAnew();
        // Counts only while he stands still in the aim state. StartAnew sets it back to 0 but
        // keeps the drawn nextIdleTime: with 7 drawn, a step after 6 seconds means waiting the
        // full 7 again.
        idleTime += Time::delta * player->timeScalar;
        if (idleTime <= nextIdleTime)
            return Evaluation(ActionWeights::INACTIVE, "Aiming");
        // The whole part counts the loops, so 3.25 leaves 0.25. If the last value was 0.97 and
        // this one is 0.02, the clip has wrapped. lastAimTime starts at -1, below any fraction, so
        // the first look can't pass for a wrap.
        const float runs = GetAnimator()->GetCurrentState(layerID_upperbody).normalizedTime;
        const float aimTime = runs - std::floor(runs);
        if (aimTime < lastAimTime) // The clip begins again, from which the others go on.
            return Evaluation(ActionWeights::IDLE, "Idle");
        lastAimTime = aimTime;
        return Evaluation(ActionWeights::INACTIVE, "Waiting");
    }
    void ActivateAction() override
    {
        // Keeps the weight up once the upper body leaves the aim state, which would otherwise
        // count as busy.
        inProgress = true;
        if (Animator* animator = GetAnimator()) {
            animator->SetFlag(animVAR_Idle);
            animator->SetNumber(animVAR_IdleType, static_cast<float>(Rand::RandomInt(numIdleAnims)));
        }
    }
    void BrainActiveUpdate() override
    {
        const Animator* animator = GetAnimator();
        if (!animator)
            return;
        const AnimatorStateInfo state = animator->GetCurrentState(layerID_upperbody);
        // Until the animator has entered the idle state the name differs and nothing ends. Then
        // one full run of the clip ends it.
        if (state.name == animID_Upperbody_Idle && state.normalizedTime >= 1)
            DeactivateAction();
    }
    void DeactivateAction() override
    {
        inProgress = false;
        // Below 0, it makes the next EvaluateWeight draw a new wait and forget the last aim time.
        nextIdleTime = -1;
        if (Animator* animator = GetAnimator())
            animator->SetFlag(animVAR_Idle, false);
    }

private:
    int StartAnew()
    {
        idleTime = 0;
        return Evaluation(ActionWeights::INACTIVE, "Busy");
    }

    TRANSIENT bool inProgress = false;
    TRANSIENT float idleTime = 0;      ///< in seconds
    TRANSIENT float nextIdleTime = -1; ///< below 0 if it isn't drawn yet
    TRANSIENT float lastAimTime = -1;  ///< as a part of the clip
};
DESCRIBE(AIAction_AttackerWeaponIdle, AIAction_AttackerWeapon){
    .fields = {FIELD(idleTimeMin), FIELD(idleTimeMax), FIELD(numIdleAnims), TRANSIENT_FIELD(inProgress, .isPublic = false),
               TRANSIENT_FIELD(idleTime, .isPublic = false), TRANSIENT_FIELD(nextIdleTime, .isPublic = false),
               TRANSIENT_FIELD(lastAimTime, .isPublic = false)}};

const AIActionRegistration<AIAction_AttackerWeaponIdle> idle("attackerweaponidle");

} // namespace
