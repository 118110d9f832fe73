// What becomes of the figure that a player puts up in a match to be shot at by the other one.
#include "ai/brain/AIBrain.h"
#include "engine/Time.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"
#include "world/weapons/HitInfo.h"

namespace
{

/// Any hit kills it. Then it shrinks, first its width and then its height, and is gone.
class AIAction_HitDecoy final : public AIAction
{
    REFLECTED_OBJECT(AIAction_HitDecoy)

public:
    void InitialiseAction() override { OwnerBrain().hasHitAction = true; }
    int EvaluateWeight() override { return Evaluation(ActionWeights::BACKGROUND, "WAITS FOR HITS"); }
    void OnPoolObjectDestroy() override
    {
        if (CharController* figure = OwnerBrain().OwnerChar())
            figure->GetTransform().SetLocalScale(Vector3::one);
    }
    bool ActionProcessHit(HitInfo& hit) override
    {
        AIBrain& brain = OwnerBrain();
        hit.cancelDamage = true; // Nobody dies.
        if (!hit.IsHitTestTypeNormal() || !brain.OwnerChar() || brain.IsDead())
            return false;
        GameHUDManager::Instance()->DetachEnemyHUD(brain);
        brain.SetHealth(0);
        easeTimeXZT = easeTimeYT = 0;
        return true;
    }
    void BrainAwakeUpdate() override
    {
        if (!UpdateRemove())
            return;
        ScenarioManager* scenario = ScenarioManager::Instance();
        if (const auto spawn = scenario ? scenario->FindPlayerSpawn(OwnerBrain().GetMarkUp()) : nullptr)
            spawn->DestroySpawnNode();
    }

private:
    static constexpr float stepTime = 0.15f; ///< of each step, in seconds

    /// Whether it is small enough.
    bool UpdateRemove()
    {
        CharController* figure = OwnerBrain().OwnerChar();
        if (!OwnerBrain().IsDead() || !figure)
            return false;
        const auto scale = [](float time) { return 1 - 0.9f * (time / stepTime) * (time / stepTime); };
        const float width = scale(easeTimeXZT), height = scale(easeTimeYT);
        float& time = easeTimeXZT < stepTime ? easeTimeXZT : easeTimeYT;
        time = std::min(time + Time::delta, stepTime);
        figure->GetTransform().SetLocalScale({width, height, width});
        return easeTimeYT == stepTime;
    }

    float easeTimeXZT = 0; ///< since each step began, in seconds
    float easeTimeYT = 0;
};
DESCRIBE(AIAction_HitDecoy,
         AIAction){.fields = {TRANSIENT_FIELD(easeTimeXZT, .isPublic = false), TRANSIENT_FIELD(easeTimeYT, .isPublic = false)}};

const AIActionRegistration<AIAction_HitDecoy> decoy("hit_decoy");

} // namespace
