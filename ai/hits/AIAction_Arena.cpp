// What the arena's figures do when they are shot: pickups bring something, and the dead don't lie about for long.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/hits/ArenaPickup.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/characters/death/RagdollManager.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"

namespace
{

// Stands for no draw. Grant does nothing for it and doesn't report it to the mission.
constexpr char noType = ' ';

/// Of a text such as "c#3,b=1".
Map<char, float> ReadWeights(std::string_view text)
{
    Map<char, float> weights;
    for (const auto part : std::views::split(text, ',')) {
        const std::string_view entry(part.begin(), part.end());
        // An entry needs exactly one separator with something before it. "c3", "#3" and "c#3#1"
        // are skipped, and the entries around them still count.
        const std::size_t separator = entry.find_first_of("#=");
        if (separator == 0 || separator == std::string_view::npos || entry.find_first_of("#=", separator + 1) != std::string_view::npos)
            continue;
        // Only the first character is the key, so "cash#3" counts as 'c'. A number that is
        // negative or can't be read is dropped, and a later entry for the same key replaces the
        // earlier one.
        if (const std::optional<float> weight = FromText<float>(entry.substr(separator + 1)); weight && *weight >= 0)
            weights[entry.front()] = *weight;
    }
    return weights;
}

/// Each time it comes it is something else: 'b' kills all enemies, 'c' is cash, 'f' a frenzy, 'i' makes invulnerable, 'k' raises the
/// killing spree, and 'e' and 'm' only count.
class AIAction_ArenaPickup final : public AIAction
{
    REFLECTED_OBJECT(AIAction_ArenaPickup)

public:
    std::string pickupWeights = "c#1,b#1,i#1,f#1,e#1,m#1,k#1"; ///< how often each comes; the server may change that

    void InitialiseAction() override { OwnerBrain().hasHitAction = true; }
    void LateInit() override
    {
        pickupWeight = ReadWeights(pickupWeights);
        // These are factors, not weights of their own: "c#2,b#1" here and "c#3" there give 'c' 6
        // and leave 'b' at 1. A type missing from pickupWeights isn't added, and a factor of 0
        // takes one out of the draw.
        for (const auto& [type, factor] : ReadWeights(MetaConstsManager::metaConsts->arenaPickupsWeights))
            if (float* weight = pickupWeight.TryGet(type))
                *weight *= factor;
        arenaPickup = OwnerBrain().GetSceneObject().GetComponentInChildren<ArenaPickup>(true);
    }
    // Lets a figure that is set up again be collected again. The timeout needs no reset here,
    // since the hit that collects it sets it to 0.
    void PostCharacterSetup() override { isDead = false; }
    void OnSpawned() override
    {
        // Draws from the weights that LateInit has read. While there are none, the result is
        // noType.
        pickupType = GetRandomPickup();
        if (arenaPickup)
            arenaPickup->SetPickupType(pickupType);
    }
    int EvaluateWeight() override
    {
        if (!isDead)
            return Evaluation(ActionWeights::BACKGROUND, "WAITS");
        constexpr float patience = 2; // In seconds. By then it should have gone by itself.
        // Comparing the time before and after the step makes this true in one evaluation only:
        // 1.99 to 2.01 passes the limit, the next step starts beyond it. Otherwise the removal
        // would be repeated at each evaluation.
        const float before = std::exchange(timeoutRemoval, timeoutRemoval + Time::delta);
        if (before <= patience && timeoutRemoval > patience)
            RemovePickup();
        return Evaluation(ActionWeights::INACTIVE, "COLLECTED");
    }
    bool ActionProcessHit(HitInfo& hit) override
    {
        AIBrain& brain = OwnerBrain();
        // Test hits, hits after the collection and those of anyone but the player are left
        // unhandled.
        if (!hit.IsHitTestTypeNormal() || isDead || !hit.AttackerIsPlayer())
            return false;
        brain.SetDamage(hit.damage);
        if (!brain.IsDead())
            return true;
        // Set before Grant, so that a further hit arriving while the pickup takes effect is
        // refused above and can't grant it twice.
        isDead = true;
        timeoutRemoval = 0;
        if (hit.attackingProjCore)
            hit.attackingProjCore->AddIgnoreBrain(hit, brain);
        // RemovePickup dereferences this, possibly two seconds later, so the action shares
        // ownership of the hit. It must be set before the removal below, and the hit must itself
        // be held by a shared pointer.
        hitInfoLocal = hit.shared_from_this();
        Grant();
        // With an ArenaPickup the figure gets time to go by itself, and EvaluateWeight steps in if
        // that takes too long. Without one it is removed at once.
        if (arenaPickup)
            arenaPickup->Collected();
        else
            RemovePickup();
        return true;
    }
    std::string ActionStatus() override
    {
        std::string status = AIAction::ActionStatus() + "\n";
        for (const auto& [type, weight] : pickupWeight)
            status += fmt::format("{}={} ", type, weight);
        return fmt::format("{}\n\nSELECTED: {}", status, pickupType);
    }

private:
    char GetRandomPickup() const
    {
        float total = 0;
        for (const auto& [type, weight] : pickupWeight)
            total += weight;
        float draw = Rand::RandomFloat(total);
        for (const auto& [type, weight] : pickupWeight) {
            // Walks through the weights until the draw falls into one. With 'c' of 3 followed by
            // 'b' of 1, a draw of 3.5 is not below 3, becomes 0.5 and so picks 'b'. An empty map,
            // or rounding that leaves a rest at the end, yields noType.
            if (draw < weight)
                return type;
            draw -= weight;
        }
        return noType;
    }
    void Grant()
    {
        MissionInstance* mission = MissionManager::Current();
        const MetaConsts& consts = *MetaConstsManager::metaConsts;
        const auto equip = [](std::string_view buff, float value, float seconds) {
            BuffManager::Instance()->EquipBuff(buff, {.values = {value}, .sourceType = EquippedBuff::arenaPickup, .timeLimit = seconds});
        };
        // 'e' and 'm' match no branch and are only recorded below, as is 'c', which also raises
        // its own counter. Without a mission 'c' has no effect.
        if (pickupType == 'b')
            DoSmartBomb();
        else if (pickupType == 'c' && mission)
            ++mission->numArenaCashPickups;
        else if (pickupType == 'f')
            equip("buffFrenzy", 2, consts.arenaPickupFrenzyTime);
        else if (pickupType == 'i')
            equip("buffReduceDamage", 100, consts.arenaPickupInvulnerabilityTime);
        else if (pickupType == 'k')
            MissionManager::Instance()->IncKillingSpreeLevel();
        // The view covers just the one character in pickupType, which has no terminating zero.
        if (mission && pickupType != noType)
            mission->RecordPickupHit(std::string_view(&pickupType, 1));
    }
    static void DoSmartBomb()
    {
        PlayerController* player = PlayerController::GetActivePlayer();
        if (!player)
            return;
        const std::vector<Ref<AIBrain>> brains = AIBrainManager::Instance()->BrainList(); // Who dies may leave it.
        // The conditions are checked right before each kill, not when the list is copied, because
        // an earlier death in this loop may have changed or removed the next brain.
        for (const Ref<AIBrain>& brain : brains)
            if (brain && brain->GetSceneObject().IsActive() && !brain->IsDead() && !brain->IsDestructible() && brain->IsEnemy(false, false))
                brain->HitBrainWithKillDamage(DamageType::Splash, player->GetAIBrain());
    }
    void RemovePickup()
    {
        AIBrain& brain = OwnerBrain();
        if (CharController* figure = brain.OwnerChar())
            figure->SetFlaggedForRemoval();
        brain.DieOf(*hitInfoLocal);
    }

    Map<char, float> pickupWeight;
    Ref<ArenaPickup> arenaPickup; ///< null if it only looks like one thing
    char pickupType = noType;
    bool isDead = false;
    float timeoutRemoval = 0; ///< since it was collected, in seconds
    std::shared_ptr<HitInfo> hitInfoLocal;
};
DESCRIBE(AIAction_ArenaPickup, AIAction){
    .fields = {FIELD(pickupWeights), TRANSIENT_FIELD(pickupWeight, .isPublic = false), TRANSIENT_FIELD(arenaPickup, .isPublic = false),
               TRANSIENT_FIELD(pickupType, .isPublic = false), TRANSIENT_FIELD(isDead, .isPublic = false),
               TRANSIENT_FIELD(timeoutRemoval, .isPublic = false), TRANSIENT_FIELD(hitInfoLocal, .isPublic = false)}};

/// Takes a body away after some time, or when it flies off.
class AIAction_ArenaDeathRemoval final : public AIAction
{
    REFLECTED_OBJECT(AIAction_ArenaDeathRemoval)

public:
    float removalTime = 5; ///< in seconds

    void LateInit() override { OwnerBrain().ResetRagdoll(); }
    int EvaluateWeight() override
    {
        // The reverse of the pickup's weights: in the background once the brain is dead, inactive
        // while it lives.
        return OwnerBrain().IsDead() ? Evaluation(ActionWeights::BACKGROUND, "DEAD") : Evaluation(ActionWeights::INACTIVE, "ALIVE");
    }
    void BrainAwakeUpdate() override
    {
        const PlayerController* player = PlayerController::GetActivePlayer();
        // The time doesn't run while the kill shot is shown, so the body isn't taken away in the
        // middle of it. isRemoved keeps the removal from happening twice.
        if (isRemoved || (player && player->killShotTaken))
            return;
        timeDead += Time::delta;
        const MetaConsts& consts = *MetaConstsManager::metaConsts;
        const Vector3 position = OwnerBrain().GetTransform().GetPosition();
        const float maxStep = consts.physicsArenaDeathDistCheck;
        // Compares with the position of the last update and stores the new one in the same step.
        // The first time there is none, so the distance is 0 and the body isn't far. With a limit
        // of 5, a jump of 7 metres between two updates removes it. A limit of 0 or less turns the
        // check off.
        const bool isFar = maxStep > 0 && Distance(position, std::exchange(deathPos, position).value_or(position)) > maxStep;
        // A NaN position needs its own test, because a distance computed from it is NaN too and
        // never compares as greater than the limit.
        if (timeDead <= removalTime && !isFar && !(consts.physicsNaNCheck && std::isnan(position.x)))
            return;
        isRemoved = true;
        OwnerBrain().RemoveBrainAndRagdoll();
    }
    std::string ActionStatus() override { return fmt::format("{}\n{}/{}", AIAction::ActionStatus(), timeDead, removalTime); }

private:
    float timeDead = 0;              ///< in seconds, but for those of the kill camera
    std::optional<Vector3> deathPos; ///< in the last frame. Nothing while it lives
    bool isRemoved = false;
};
DESCRIBE(AIAction_ArenaDeathRemoval,
         AIAction){.fields = {FIELD(removalTime), TRANSIENT_FIELD(timeDead, .isPublic = false),
                              TRANSIENT_FIELD(deathPos, .isPublic = false), TRANSIENT_FIELD(isRemoved, .isPublic = false)}};

const AIActionRegistration<AIAction_ArenaPickup> pickup("arenapickup");
const AIActionRegistration<AIAction_ArenaDeathRemoval> deathRemoval("arenadeathremoval");

} // namespace
