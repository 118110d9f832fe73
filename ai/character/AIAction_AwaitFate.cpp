// Actions that hold a figure still while others decide about it.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIPathBrain.h"
#include "engine/animation/Animator.h"
#include "levelscript/cutscenes/CutsceneManager.h"

namespace
{

/// It stands frozen while the mission finds out whether it dies.
class AIAction_AwaitFate final : public AIAction
{
    REFLECTED_OBJECT(AIAction_AwaitFate)

public:
    int EvaluateWeight() override
    {
        const AIBrainStatus* status = OwnerBrain().BrainStatus();
        const bool awaits = !OwnerBrain().IsDead() && status && status->currentState == AIStatus::ImpendingDeath;
        if (!awaits)
            Freeze(false); // Who is killed meanwhile must be able to fall.
        return awaits ? ActionWeights::IMPENDINGDEATH : ActionWeights::INACTIVE;
    }
    void BrainAwakeUpdate() override
    {
        Freeze(true);
        OwnerBrain().SetAnimatorMovement({}, {});
    }
    void OnRemove() override { Freeze(false); }

private:
    void Freeze(bool freeze)
    {
        if (isFrozen == freeze)
            return;
        isFrozen = freeze;
        if (Animator* animator = OwnerBrain().OwnerAnim())
            animator->SetEnabled(!freeze);
    }

    bool isFrozen = false;
};
DESCRIBE(AIAction_AwaitFate, AIAction){.fields = {TRANSIENT_FIELD(isFrozen)}};

/// Nothing else has a turn while a cutscene plays.
class AIAction_Cutscene final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Cutscene)

public:
    bool totalControl = true; ///< only kept
    bool stopPathMove = true;

    int EvaluateWeight() override
    {
        if (OwnerBrain().IsDead() || !CutsceneManager::IsPlaying())
            return ActionWeights::INACTIVE;
        if (AIPathBrain* path = stopPathMove ? OwnerBrain().PathBrain() : nullptr)
            path->StopDead();
        return ActionWeights::FORCE_ACTIVE_NO_OTHERS;
    }
    void BrainAwakeUpdate() override { OwnerBrain().ApplyAnimPlaceAnimMovement(1); } // Its clips lead it through the scene.
};
DESCRIBE(AIAction_Cutscene, AIAction){.fields = {FIELD(totalControl), FIELD(stopPathMove)}};

const AIActionRegistration<AIAction_AwaitFate> awaitFate("awaitfate");
const AIActionRegistration<AIAction_Cutscene> cutscene("cutscene");

} // namespace
