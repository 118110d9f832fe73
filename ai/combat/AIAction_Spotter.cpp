// An action that marks enemies for the player.
#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "ui/hud/EnemyTagManager.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

/// One after the other.
class AIAction_Spotter final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Spotter)

public:
    bool standing = false;
    float spotDelayInitial = -1; ///< until the first one, in seconds; below 0 it's as long as for the others
    float spotDelay = 5;

    // With -1 and a spotDelay of 5 the first enemy is marked after 5 seconds. An initial delay of
    // 0 is kept, and marks one in the first update.
    void InitialiseAction() override { spotDelayTimer = spotDelayInitial >= 0 ? spotDelayInitial : spotDelay; }
    void PostCharacterSetup() override { PostAnimSetup(); }
    void PostAnimSetup() override
    {
        if (Animator* animator = OwnerBrain().OwnerAnim())
            animator->SetNumber(AnimationConstants::animVAR_Standing, standing ? 1.f : 0.f);
    }
    int EvaluateWeight() override
    {
        return OwnerBrain().IsDead() ? Evaluation(ActionWeights::INACTIVE, "DEAD") : Evaluation(ActionWeights::BACKGROUND, "SPOTS");
    }
    void BrainAwakeUpdate() override
    {
        // Such a cutscene halts the countdown without resetting it, so the remaining time runs on
        // afterwards. One that leaves the player in control doesn't stop it.
        if (CutsceneManager::IsPlaying() && !CutsceneManager::Instance()->allowPlayerControl)
            return;
        spotDelayTimer -= Time::delta;
        if (spotDelayTimer > 0)
            return;
        // Restarted before the search, so when there is nobody to tag, a full delay still passes
        // before the next look. Time beyond zero is dropped, and one update tags at most one
        // enemy.
        spotDelayTimer = spotDelay;
        EnemyTagManager& tags = *EnemyTagManager::Instance();
        if (AIBrain* enemy = tags.GetUntaggedEnemy(false)) {
            tags.TagEnemy(*enemy);
            // Keeps the name, not the brain, so the status text stays valid when that enemy is
            // gone.
            lastTargetted = enemy->GetName();
        }
    }
    std::string ActionStatus() override
    {
        return fmt::format("{}\nIn {:.1f} s, then each {} s\nLast: {}", AIAction::ActionStatus(), spotDelayTimer, spotDelay, lastTargetted);
    }

private:
    float spotDelayTimer = 0; ///< in seconds
    std::string lastTargetted = "NONE";
};
DESCRIBE(AIAction_Spotter,
         AIAction){.fields = {FIELD(standing), FIELD(spotDelayInitial), FIELD(spotDelay),
                              TRANSIENT_FIELD(spotDelayTimer, .isPublic = false), TRANSIENT_FIELD(lastTargetted, .isPublic = false)}};

const AIActionRegistration<AIAction_Spotter> spotter("spotter");

} // namespace
