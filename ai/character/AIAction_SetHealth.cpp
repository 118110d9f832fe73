// Actions that give a figure its health, without which it is dead.
#include "ai/brain/AIBrain.h"
#include "ai/character/BrainHealth.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/MissionBuffs.h"
#include "missions/MatchServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "tuning/MetaConsts.h"

namespace
{

/// Of that member of the squad, or of the card that his one is a better version of. 0 if there is none.
float FindSquadHealth(std::size_t slot)
{
    // A card with health 0 takes that of its base card, one step down and no further: base health
    // 150 at a scale of 2 gives 300. If there is no such base the result is 0, which both callers
    // take as "no squad health".
    const SquadCardDefinition* card = GetSquadDef(slot);
    if (card && card->health == 0)
        if (const auto* base = dynamic_cast<const SquadCardDefinition*>(card->GetBaseDef()))
            card = base;
    return card ? card->health * MetaConstsManager::metaConsts->playerSquadHealthScale : 0;
}

// Later sources replace earlier ones: 100, the mission's number, the buffs on it, the figure's
// health in a match, and last the squad card of a buddy. The multiplier is kept apart and applied
// to whichever of them remains.
class AIAction_SetHealth final : public AIAction
{
    REFLECTED_OBJECT(AIAction_SetHealth)

public:
    float healthMultiplier = 1;
    bool useMissionMult = true;

    void InitialiseAction() override
    {
        float health = 100;
        float multiplier = healthMultiplier;
        if (const MissionInstance* mission = MissionManager::Current()) {
            const MissionVariables& variables = mission->GetMissionData()->resolvedMissionVariables;
            // A mission that recommends no weapon has no such number. Menus round the weapon's damage before they compare it with that:
            // what is enough there fells him here.
            constexpr float rounding = 0.5f;
            // An enemyHealth of 80 becomes 79.5, but stays 80 in a match.
            if (const int missionHealth = variables.Var(MissionVariables::enemyHealth); missionHealth > 0)
                health = static_cast<float>(missionHealth) - (mission->IsPVP() ? 0 : rounding);
            health = BuffManager::Instance()->ModifyStat(health, BuffManager::EnemyHealthHash);
            // With a healthMultiplier of 2, a percentage of 150 makes 3, so 79.5 ends as 238.5. A
            // percentage of 0 or less changes nothing.
            if (const int percent = variables.Var(MissionVariables::enemyHealthPercent); useMissionMult && percent > 0)
                multiplier *= static_cast<float>(percent) / 100;
            // Where the match knows a health for this key, it replaces the buffed value as well.
            if (mission->IsPVP())
                health = MatchServices::figureHealth(OwnerBrain().replicaKey).value_or(health);
        }
        // Slot 1 is the buddy's, slot 0 the player's.
        if (const float squadHealth = OwnerBrain().IsBuddy() ? FindSquadHealth(1) : 0; squadHealth > 0)
            health = squadHealth;
        OwnerBrain().SetFullHealth(health * multiplier, health * multiplier);
    }
    int EvaluateWeight() override { return EvaluationForceRemove(); }
};
DESCRIBE(AIAction_SetHealth, AIAction){.fields = {FIELD(healthMultiplier), FIELD(useMissionMult)}};

class AIAction_SetHealthPlayer final : public AIAction
{
    REFLECTED_OBJECT(AIAction_SetHealthPlayer)

public:
    void InitialiseAction() override
    {
        const MetaConsts& consts = *MetaConstsManager::metaConsts;
        const float squadHealth = FindSquadHealth(0);
        // The tuned health stands in where the squad has no card or its health comes to 0.
        const float health = squadHealth > 0 ? squadHealth : consts.playerHealth;
        MissionInstance* mission = MissionManager::Current();
        AIBrain& brain = OwnerBrain();
        brain.SetFullHealth(health, health);
        // Health doesn't grow back in a match.
        brain.health->regeneration = mission && mission->IsPVP() ? 0 : consts.playerHealthRegenRate;
        // Must follow SetFullHealth, which sets the defence to 0. The stat is a percentage of the
        // health: 25 on a health of 200 gives a defence of 50.
        brain.SetDefence(health * BuffManager::Instance()->ModifyStat(0, BuffManager::PlyDefenceHash) / 100);
        if (!mission)
            return;
        // The mission's counts begin anew with the player's health.
        mission->plyDamageReceived = mission->plyDamageRestored = 0;
        mission->plyHealthStart = health;
        // No health can be -1, as SetHealth stops at 0, so this can't be mistaken for a real end
        // value.
        mission->plyHealthEnd = -1;
        mission->plyHitsReceived = mission->nmeHitShots = mission->nmeMissShots = 0;
    }
};
DESCRIBE(AIAction_SetHealthPlayer, AIAction){};

const AIActionRegistration<AIAction_SetHealth> setHealth("sethealth");
const AIActionRegistration<AIAction_SetHealthPlayer> setHealthPlayer("sethealth_player");

} // namespace
