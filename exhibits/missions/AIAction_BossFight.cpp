// The action "bossfight", which the bosses of the sample's missions have.
#include "ai/brain/AIBrain.h"
#include "engine/NumberText.h"

namespace
{

/// An enemy whose health the player always sees, and whose fight changes as it shrinks: the level's script gets "HEALTH@60" at its marker
/// once it has less than 60 per cent.
class AIAction_BossFight final : public AIAction
{
    REFLECTED_OBJECT(AIAction_BossFight)

public:
    std::vector<float> phases; ///< in per cent, from the highest to the lowest

    int EvaluateWeight() override { return OwnerBrain().IsDead() ? ActionWeights::INACTIVE : ActionWeights::BACKGROUND; }
    void BrainAwakeUpdate() override
    {
        OwnerBrain().ForceHealthShow();
        // Each of them tells something new, even if one hit has passed several. What they set off may change the brain.
        while (HasBrain() && passed < phases.size() && OwnerBrain().NormalisedHealth() * 100 < phases[passed])
            OwnerBrain().SendToMarkUp("HEALTH@" + ToText(phases[passed++]));
    }
    std::string ActionStatus() override { return fmt::format("{}\nPhases passed: {}", AIAction::ActionStatus(), passed); }

private:
    std::size_t passed = 0;
};
DESCRIBE(AIAction_BossFight, AIAction){.fields = {FIELD(phases), TRANSIENT_FIELD(passed, .isPublic = false)}};

const AIActionRegistration<AIAction_BossFight> bossFight("bossfight");

} // namespace
