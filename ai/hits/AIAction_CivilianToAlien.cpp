/*
 * Runs a civilian that is really an alien and swaps the two when it is killed or revealed. TakeHit
 * or MessageActivateTransform records the reason in transformSource, and the clips of the
 * "transform" death then call TransformToAlien and RemoveCivilianCharacter. The reason decides
 * what follows: a revealed alien lives on with the civilian's health, while one that was shot is
 * killed by a copy of the hit that killed the civilian. That kill may wait on a timer counted down
 * in EvaluateWeight, so the civilian's brain has to outlast the swap. A second small action picks
 * the civilian's animation.
 */
#include "ai/hits/AIAction_CivilianToAlien.h"

#include "ai/brain/AIBrain.h"
#include "ai/character/BrainHealth.h"
#include "ai/character/BrainMarker.h"
#include "ai/character/BrainOverrides.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "core/Layers.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/DeathMatrixManager.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponEffects.h"

namespace
{

/// Chooses how a civilian stands and goes.
class AIAction_CivilianAnimSelect final : public AIAction
{
    REFLECTED_OBJECT(AIAction_CivilianAnimSelect)

public:
    std::string animStandard = "CivilianPatrolB2";
    std::string animCower = "CivilianPatrolB"; ///< of who stays where he is, or has reached his cover

    std::string GetOverrideAnim() override
    {
        const AIBrain& brain = OwnerBrain();
        const auto& spawn = brain.MarkUpSpawner();
        const auto* cover = brain.FindActionOfKind<AIAction_SeekCover>();
        // A civilian with a static spawn point cowers from the start, the others once they are
        // within 1 of their chosen cover. Without a cover action only the spawn point counts.
        const bool cowers = (spawn && spawn->moveType == SMk_Spawn::SMk_MoveType::Static) || (cover && cover->WithinChosenCoverRadius(1));
        return cowers ? animCower : animStandard;
    }
};
DESCRIBE(AIAction_CivilianAnimSelect, AIAction){.fields = {FIELD(animStandard), FIELD(animCower)}};

const AIActionRegistration<AIAction_CivilianToAlien> transform("civiliantoalien");
const AIActionRegistration<AIAction_CivilianAnimSelect> animSelect("civiliananimselect");

} // namespace

void AIAction_CivilianToAlien::InitialiseAction()
{
    AIAction_Hit::InitialiseAction();
    // Set after the base call, so that this value has the last word.
    deathTypeOverride = "transform";
}

void AIAction_CivilianToAlien::PostCharacterSetup()
{
    AIBrain& brain = OwnerBrain();
    ScenarioManager* scenario = ScenarioManager::Instance();
    // A civilian with the ID "guard" looks for "guard_Transform". If there is none, this stays
    // null and TransformToAlien returns false.
    alienSpawn = scenario ? scenario->FindSpawnByMarkupID(brain.GetMarkUpID() + "_Transform") : nullptr;
    brain.isDisguised = true;
    brain.overrides->tagID = tagIDDisguise;
    brain.ForceTaggingRefresh();
    // This class is itself an AIAction_Hit and takes over that work, so the plain one goes, or two
    // actions would compete for the same hits.
    brain.RemoveAction(*reflect::TypeOf<AIAction_Hit>());
    brain.isEnemy = true;
}

void AIAction_CivilianToAlien::DisguiseCompromised()
{
    AIBrain& brain = OwnerBrain();
    brain.overrides->tagID = tagID;
    brain.marker->canTag = true;
    if (const auto& spawn = brain.MarkUpSpawner())
        spawn->tagOverride = tagOverride;
    // Comes last, after the tag ID, the permission to tag and the spawn point's override have all
    // changed.
    brain.ForceTaggingRefresh();
}

// ---- The civilian is hit

bool AIAction_CivilianToAlien::CanHitHeadCollider(HitInfo& hit)
{
    const RagdollDeath2* ragdoll = OwnerBrain().GetRagdollDeath();
    const Rigidbody* head = ragdoll ? ragdoll->GetRigidbodyByName("Head") : nullptr;
    // The ray starts one step before the hit point and is 2 long, so with a direction of length 1
    // it covers one unit on either side: a hit at 10 is tested from 9 to 11. If the ragdoll has a
    // head collider its answer is final; the name of the collider that was hit counts only without
    // one.
    if (const auto* shape = head ? head->GetSceneObject().GetComponent<Collider>() : nullptr)
        return shape->Cast({hit.hitPoint - hit.hitFromDir, hit.hitFromDir}, 2).has_value();
    const Collider* part = hit.GetReceivingCollider(true);
    return part && part->GetName() == "Head";
}

void AIAction_CivilianToAlien::TakeHit(HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    // Taken before the base applies the damage, because only the hit that turns a living civilian
    // into a dead one may start the change.
    const bool wasDead = brain.IsDead();
    hit.forcedRagdollImpactScale = 0;
    // After the swap the civilian takes no more damage. A cancellation that was already set is
    // kept.
    hit.cancelDamage |= hasTransformed;
    AIAction_Hit::TakeHit(hit);
    if (wasDead || !brain.IsDead() || hasTransformed)
        return;
    lastHitInfo = hit.shared_from_this();
    // Adds a head hit only where none has been recorded and the damage is normal, so an existing
    // result isn't overwritten.
    if (!hit.drcHit && hit.damageType == DamageType::Normal && CanHitHeadCollider(hit)) {
        hit.drcCollisionTag = HitTag::Head;
        hit.drcHit = true;
    }
    transformSource = TransformSource::Death;
}

// ---- The alien takes its place

void AIAction_CivilianToAlien::MessageActivateTransform()
{
    if (transformSource != TransformSource::None)
        return;
    // Set before the effect starts, since TransformToAlien reads it when the clips call it. It
    // also makes a second message return above.
    transformSource = TransformSource::Reveal;
    AIBrain& brain = OwnerBrain();
    if (DeathAnimatorController* death = brain.GetDeathAnimatorController())
        death->ActivateDeathEffect(
            nullptr, this,
            DeathMatrixManager::Instance()->GetDeathMatrixIndex(&brain, "transform", DeathMatrixManager::HitModifierTypes::NoModifier));
}

bool AIAction_CivilianToAlien::TransformToAlien()
{
    // The flag is set by the first call, whether or not the spawn succeeds. Further calls repeat
    // the first result and never spawn a second alien.
    if (std::exchange(hasTransformed, true))
        return alienBrain;
    AIBrain& brain = OwnerBrain();
    alienBrain = alienSpawn && alienSpawn->Spawn(nullptr, "") ? alienSpawn->GetLastSpawnedBrain() : nullptr;
    if (!alienBrain)
        return false;
    // This matters for a revealed alien. After a death InitialiseSpawnedEnemy replaces the value.
    alienBrain->SetHealth(brain.GetHealth());
    if (RagdollDeath2* ragdoll = brain.GetRagdollDeath())
        ragdoll->SetPuppetCollisionLayer(Layers::VehicleWheelsAndTracks);
    const Vector3 place = brain.GetTransform().GetPosition();
    alienBrain->GetTransform().SetPosition(place);
    alienBrain->GetTransform().SetRotation(brain.GetTransform().GetRotation());
    WeaponEffects::CreateSpotVFX(vfxCoverUpName, place, {});
    if (transformSource == TransformSource::Death) {
        InitialiseSpawnedEnemy();
    } else if (transformSource == TransformSource::Reveal) {
        if (const auto& spawn = brain.MarkUpSpawner())
            spawn->classID = "criteriaClass";
        brain.SendToMarkUp("TRANSFORMED");
    } else {
        Log::Error(fmt::format("{} became an alien, but nobody has shot or revealed it.", brain.GetName()));
    }
    return true;
}

/// It falls dead at once, but only counts as killed a moment later.
void AIAction_CivilianToAlien::InitialiseSpawnedEnemy()
{
    constexpr float secondsToLive = 0.5f;

    // Keeps ordinary damage from killing the alien before its time. KillSpawnedEnemy lowers it to
    // 1 again.
    alienBrain->SetHealth(std::numeric_limits<float>::max());
    if (Animator* animator = alienBrain->OwnerAnim()) {
        animator->SetNumber(AnimationConstants::animVAR_Standing, 1);
        animator->SetNumber(AnimationConstants::animVAR_DeathType, 1);
        animator->SetFlag(AnimationConstants::animTR_SetOff, false);
        animator->SetFlag(AnimationConstants::animTR_ImmediateRun, false);
        animator->SetFlag(AnimationConstants::animTR_DeathInstant);
    }
    // With time standing still the timer would never run out, so the kill comes at once, as it
    // does during the final kill shot.
    if (Time::delta <= 0 || *PlayerController::finalKillShotActive)
        KillSpawnedEnemy();
    else
        deathTimer = secondsToLive;
}

void AIAction_CivilianToAlien::KillSpawnedEnemy()
{
    // Taking the hit out of the member lets the kill happen once at most: a second call finds null
    // and returns.
    const auto first = std::exchange(lastHitInfo, nullptr);
    if (!alienBrain || !first || alienBrain->MarkUpSpawner() != alienSpawn) // Its figure may live elsewhere by now.
        return;
    alienBrain->SetHealth(1);
    // Works on a copy, so that the changes below don't reach the hit that killed the civilian.
    const auto hit = first->CopyForAnother();
    hit->attackingProjCore = nullptr; // That shot is over: the mission hears of this kill at once.
    hit->hitBrain = alienBrain;
    hit->forcedRagdollImpactScale = 0;
    hit->damage = 10'000'000;
    alienBrain->health->isDeathReported = true; // The objectives have counted the civilian: here only the score follows.
    alienBrain->HitBrainAllowFirstFrameKill(*hit);
    // Reported only if the hit really left the alien dead.
    if (MissionInstance* mission = MissionManager::Current(); mission && alienBrain->IsDead())
        mission->OnBrainKilled(*alienBrain, *hit);
}

void AIAction_CivilianToAlien::RemoveCivilianCharacter()
{
    // After a shot the civilian is only hidden, because its EvaluateWeight still has to count down
    // to the alien's death. Removing the brain here would lose that kill. In the other cases
    // nothing is left for it to do.
    if (transformSource == TransformSource::Death)
        OwnerBrain().SetRender(false, false);
    else
        OwnerBrain().RemoveBrainAndRagdoll();
}

int AIAction_CivilianToAlien::EvaluateWeight()
{
    // Counted before the weight is chosen, as the civilian is already dead and inactive by then.
    // With frames of 0.2 s, 0.5 goes to 0.3, 0.1 and -0.1, so the third evaluation kills, and
    // later ones skip this block.
    if (deathTimer > 0) {
        deathTimer -= Time::delta;
        if (deathTimer <= 0)
            KillSpawnedEnemy();
    }
    return hasTransformed || OwnerBrain().IsDead() ? ActionWeights::INACTIVE : ActionWeights::BACKGROUND;
}

#include "ai/hits/AIAction_CivilianToAlien.described.h"
