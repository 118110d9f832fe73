/*
 * Keeps a brain's health and defence, hands hits to its actions and carries out what follows from
 * its death. A hit comes in through a HitBrain overload, or a helper that builds a lethal one, and
 * goes from action to action until one has dealt with it; SetDamage takes damage off defence
 * first, then off health. Death has two steps, each behind its own flag: DieOf runs the
 * consequences behind hasDied, and ReportDeath tells the mission behind isDeathReported. HitBrain
 * reports too, so a death that didn't pass through DieOf still gets there. SetFullHealth with a
 * positive amount clears both flags for another life.
 */
#include "ai/character/BrainHealth.h"

#include "ai/body/BrainBody.h"
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/brain/BrainTurn.h"
#include "ai/character/AIAction_Messaging.h"
#include "ai/character/BrainMarker.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/physics/Collider.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/EnemyHUD.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/characters/death/RagdollManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// Who has just appeared can't be hit, if the server says so.
bool IsTooNew(const BrainTurn& turn)
{
    return turn.isFirstFrame && MetaConstsManager::metaConsts->rejectFirstFrameHits;
}

} // namespace

int AIBrain::GetID() const
{
    return GetSceneObject().GetInstanceId();
}

float AIBrain::GetHealth() const
{
    return health->current;
}

float AIBrain::MaxHealth() const
{
    return health->max;
}

// Isn't clamped: SetFullHealth accepts an amount above max, so 150 of 100 gives 1.5. Before max is
// set it is 0, which avoids a division by zero.
float AIBrain::NormalisedHealth() const
{
    return health->max > 0 ? health->current / health->max : 0;
}

// Also true for a brain that was never given health, since current starts at 0. hasLived tells the
// two cases apart.
bool AIBrain::IsDead() const
{
    return health->current <= 0;
}

void AIBrain::SetHealth(float amount)
{
    // Damage may exceed what is left; health stops at 0 and doesn't go negative.
    health->current = std::max(0.f, amount);
    // Only ever set here, by any amount above 0. HitBrain needs it to tell a real death from a
    // brain without health.
    health->hasLived |= !IsDead();
}

void AIBrain::SetFullHealth(float amount, float max)
{
    // Must come before the two flags below, because IsDead() reads the new amount. With an amount
    // of 0 both keep their values, so a death isn't handled or reported twice.
    SetHealth(amount);
    health->max = max;
    health->defence = 0;
    health->hasDied &= IsDead(); // It may live again.
    health->isDeathReported &= IsDead();
}

void AIBrain::ResetHealth()
{
    SetFullHealth(health->max, health->max);
}

void AIBrain::SetDefence(float amount)
{
    health->defence = amount;
}

float AIBrain::Defence() const
{
    return health->defence;
}

void AIBrain::SetDamage(float damage)
{
    // A NaN would spread through the subtractions into defence, and no later hit could bring that
    // back to a number.
    if (std::isnan(damage)) {
        Log::Error(fmt::format("{} was hit with a damage that is no number.", GetName()));
        return;
    }
    // With 30 defence and 100 health, 50 damage loses 30 to defence, which drops to 0, and the
    // other 20 leaves 80 health.
    const float absorbed = std::min(damage, health->defence);
    health->defence -= absorbed;
    SetHealth(health->current - (damage - absorbed));
}

void AIBrain::UpdateHealthRegeneration()
{
    if (health->regeneration <= 0 || IsDead() || health->current >= health->max)
        return;
    // The gain is cut at max before it is counted, so the mission is credited with what was really
    // restored: at 98 of 100, with 10 per second over half a second, that is 2 and not 5.
    const float gain = std::min(health->current + health->regeneration * Time::delta, health->max) - health->current;
    MissionInstance* mission = MissionManager::Current();
    if (mission && IsPlayer())
        mission->plyDamageRestored += gain;
    health->current += gain;
}

// ---- Hits

bool AIBrain::CanHitBrain(HitInfo& hit)
{
    bool canHit = GetSceneObject().IsActive() && !IsTooNew(*turn);
    // Each action is asked, even after one has refused, since &= doesn't stop early. HitBrain
    // differs there: it stops at the first action that deals with the hit.
    if (canHit)
        ForEachAction([&](AIAction& action) { canHit &= action.CanActionProcessHit(hit); });
    return canHit;
}

void AIBrain::HitBrain(HitInfo& hit)
{
    if (!GetSceneObject().IsActive() || IsTooNew(*turn))
        return;
    CharController* figure = OwnerChar();
    if (figure && hit.freezeWeaponTime > 0)
        figure->FreezeWeapons(hit.freezeWeaponTime);
    // Taken before the actions run, so that a hit on a brain already dead isn't reported as a new
    // death.
    const bool wasDead = IsDead();
    bool isDealtWith = false;
    // The || skips the remaining actions once one has returned true, so their order decides who
    // handles the hit.
    ForEachAction([&](AIAction& action) { isDealtWith = isDealtWith || action.ActionProcessHit(hit); });
    if (!wasDead && IsDead() && health->hasLived) // It may have another life by now, or none.
        ReportDeath(hit);
}

// Clears the flag for good, not just for this hit, so later hits in the same frame get through as
// well.
void AIBrain::HitBrainAllowFirstFrameKill(HitInfo& hit)
{
    turn->isFirstFrame = false;
    HitBrain(hit);
}

// Overwrites the hit point with the head, or with the brain's own position if it has no figure.
// The attacking weapon is filled in only if the killer has a figure; otherwise the hit keeps what
// it had.
void AIBrain::HitBrain(HitInfo& hit, AIBrain* killer)
{
    CharController* figure = OwnerChar();
    hit.hitPoint = figure ? figure->GetHeadPos() : GetTransform().GetPosition();
    if (CharController* attacker = killer ? killer->OwnerChar() : nullptr)
        hit.attackingWeapon = attacker->GetWeapon();
    HitBrain(hit);
}

void AIBrain::HitBrainWithKillDamage(DamageType type, AIBrain* killer)
{
    const auto hit = std::make_shared<HitInfo>();
    hit->damageType = type;
    // Scales with health, so 80 health gives 80000 damage and defence would have to absorb more
    // than 79920 to save it. The lower bound of 1 keeps the hit from being empty when health is 0.
    hit->damage = std::max(1.f, health->current * 1000);
    HitBrain(*hit, killer);
}

void AIBrain::RegisterProjectileHit(const ProjectileCore& core)
{
    const std::shared_ptr<Shell> shell = core.shell.lock();
    // Shells are told apart by rising ids, so several projectiles of one shell share a baseline,
    // and a late one from an older shell doesn't start a new one. With 3 hits so far, two from
    // shell 7 set the baseline to 3 and numHits to 5: two hits by that shell. If the shell is
    // gone, the hit counts as new and the id falls back to -1.
    if (!shell || shell->id > health->lastHitShellID) {
        health->numHitsOnNewShell = health->numHits;
        health->lastHitShellID = shell ? shell->id : -1;
    }
    ++health->numHits;
}

// ---- Death

void AIBrain::SetImpendingDeath()
{
    if (AIBrainStatus* status = BrainStatus())
        status->NotifyStatusChange(AIStatus::ImpendingDeath, true);
}

// Sends the kill through a dummy shell, so it takes the same path as a shot. HitBrain's own
// conditions still apply: an inactive brain, or one too new to be hit, survives this.
void AIBrain::KillMe()
{
    const auto shell = ShellManager::Instance()->CreateShell(nullptr, HitTestType::Normal, true);
    if (!shell)
        return;
    shell->DummyInit("");
    shell->HitInfoExecute(DamageType::Normal, std::numeric_limits<float>::max(), nullptr, [&](HitInfo& hit) {
        const bool wasDead = IsDead();
        HitBrain(hit);
        // The shell lists the brain only if this very hit killed it.
        if (!wasDead && IsDead())
            shell->AddBrainKilled(*this, hit);
    });
    shell->DummyRelease();
}

void AIBrain::DelayedKill(float delay)
{
    // The brain and the delay are parameters and not captures: a coroutine copies its parameters
    // into its frame, while the captures of this temporary lambda would be gone after the first
    // suspension.
    StartRoutine([](Ref<AIBrain> brain, float seconds) -> Task<> {
        co_await Seconds{seconds};
        // It may have died of something else during the wait.
        if (brain->IsDead())
            co_return;
        CharController* figure = brain->OwnerChar();
        const Transform* head = figure ? figure->GetHead() : nullptr;
        const auto hit = std::make_shared<HitInfo>();
        hit->hitPoint = brain->GetTransform().GetPosition();
        hit->damage = 1'000'000;
        hit->receivingCollider = head ? head->GetSceneObject().GetComponent<Collider>() : nullptr;
        brain->HitBrain(*hit);
    }(this, delay));
}

void AIBrain::DieOf(HitInfo& hit)
{
    SetHealth(0);
    // Everything below happens once per life, however often actions call this. Health is set to 0
    // before that check, so a repeated call still leaves it dead.
    if (std::exchange(health->hasDied, true))
        return;
    if (body->ragdollDeath)
        RagdollManager::Get().RegisterDeath(*this);
    if (const auto spawner = marker->spawner) {
        spawner->HandleDeath();
        spawner->NotifySpawnNodeOfDeath(*this);
    }
    CleanUpMarkUps();
    if (CharController* figure = OwnerChar())
        figure->Kill();
    if (body->pathBrain)
        body->pathBrain->SetCanMove(false);
    GameHUDManager::Instance()->DetachEnemyHUD(*this);
    // Comes before the report, so that the mission gets the hit with its bonus already updated.
    hit.UpdateHitBonusOnBrainKilled(this);
    ReportDeath(hit);
}

void AIBrain::ReportDeath(HitInfo& hit)
{
    // The flag is set before the conditions below are looked at. Without a mission, or while the
    // shell that killed it is still active, nothing is passed on here, and a second call for the
    // same death won't do so either.
    if (std::exchange(health->isDeathReported, true))
        return;
    const auto shot = hit.attackingProjCore ? hit.attackingProjCore->shell.lock() : nullptr;
    MissionInstance* mission = MissionManager::Current();
    if (!mission || (shot && shot->IsActive()))
        return;
    mission->OnBrainKilled(*this, hit);
    MissionObjectives::UpdateCriteriaHit(*this, hit);
}

// Removes it without the rest of DieOf: hasDied stays as it was, the spawner isn't notified, no
// ragdoll is queued and the mission gets no report. Health goes to 0 first, so that what follows
// finds it dead.
void AIBrain::InstantDestroy()
{
    SetHealth(0);
    if (auto* messaging = FindAction<AIAction_Messaging>())
        messaging->CheckForDeathMessage();
    CleanUpMarkUps();
    GameHUDManager::Instance()->DetachEnemyHUD(*this);
    if (CharController* figure = OwnerChar())
        figure->SetFlaggedForRemoval();
}

// Leaves health alone, so by itself this doesn't kill. It hides the figure at once, then takes the
// brain out of the ragdoll's and the death queue's hands.
void AIBrain::RemoveBrainAndRagdoll()
{
    if (CharController* figure = OwnerChar()) {
        figure->SetSkinAndWeaponRenderState(false, false, true);
        figure->SetFlaggedForRemoval();
    }
    ResetRagdoll();
    if (RagdollManager* deaths = RagdollManager::Instance())
        deaths->RemoveBrainFromDeathQueue(*this);
    // Who has died in this frame won't have another turn to tell it.
    if (auto* messaging = FindAction<AIAction_Messaging>())
        messaging->CheckForDeathMessage();
}

void AIBrain::ResetRagdoll()
{
    if (body->ragdollDeath)
        body->ragdollDeath->ResetRagdollDeath();
}

bool AIBrain::AnimEventRagdollMe()
{
    if (body->ragdollDeath)
        body->ragdollDeath->EnableRagdoll();
    return true;
}

void AIBrain::ActivateRagdollFromAnim(float chance)
{
    // The draw is made only for a dead brain with a ragdoll; AnimEventRagdollMe asks for neither
    // death nor luck.
    if (IsDead() && body->ragdollDeath && chance >= Rand::RandomFastFloat(1))
        body->ragdollDeath->EnableRagdoll();
}

void AIBrain::PauseAtDeathEnd()
{
    if (body->deathAnimator)
        body->deathAnimator->PauseAtDeathEnd();
}

void AIBrain::ProceedToDeathEnd()
{
    if (body->deathAnimator)
        body->deathAnimator->ProceedToDeathEnd();
}

void AIBrain::HandleTriggeredRemoval()
{
    if (const auto spawner = marker->spawner)
        spawner->HandleTriggeredRemoval();
}

void AIBrain::ForceHealthShow()
{
    if (marker->hud)
        marker->hud->ForceHealthShow();
}

#include "ai/character/BrainHealth.described.h"
