// How a brain loses its health, and what follows from its death.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/character/AIAction_Messaging.h"
#include "ai/movement/AIPathBrain.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/physics/Collider.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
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

int AIBrain::GetID() const
{
    return GetSceneObject().GetInstanceId();
}

float AIBrain::GetHealth() const
{
    return health;
}

float AIBrain::MaxHealth() const
{
    return maxHealth;
}

// Without a maximum the share is 0, which avoids a division by zero.
float AIBrain::NormalisedHealth() const
{
    return maxHealth > 0 ? health / maxHealth : 0;
}

bool AIBrain::IsDead() const
{
    return health <= 0;
}

// Health never falls below 0 here. hasLived is only ever switched on, so a brain that starts at 0
// is dead without having lived.
void AIBrain::SetHealth(float amount)
{
    health = std::max(0.f, amount);
    hasLived |= !IsDead();
}

// Begins a life, or a death, with a clean slate. With an amount above 0 both death flags are
// cleared, so that the next death is handled and reported; with 0 they stay as they were. The
// defence is lost, so SetDefence has to come after this.
void AIBrain::SetFullHealth(float amount, float max)
{
    SetHealth(amount);
    maxHealth = max;
    defence = 0;
    hasDied &= IsDead(); // It may live again.
    isDeathReported &= IsDead();
}

void AIBrain::SetDamage(float damage)
{
    // A NaN would pass through std::min into the defence, and std::max in SetHealth would turn the
    // resulting health into 0: the figure would drop dead.
    if (std::isnan(damage)) {
        Log::Error(fmt::format("{} was hit with a damage that is no number.", GetName()));
        return;
    }
    // The defence is used up before the health: a damage of 50 against a defence of 30 leaves no
    // defence and takes 20 from the health.
    const float absorbed = std::min(damage, defence);
    defence -= absorbed;
    SetHealth(health - (damage - absorbed));
}

void AIBrain::UpdateHealthRegeneration()
{
    if (healthRegeneration <= 0 || IsDead() || health >= maxHealth)
        return;
    // The gain is cut at the maximum before it is counted, so the mission hears only of what was
    // really restored. At 99.9 of 100, a rate of 5 and a frame of 0.1 seconds give 0.1, not 0.5.
    const float gain = std::min(health + healthRegeneration * Time::delta, maxHealth) - health;
    MissionInstance* mission = MissionManager::Current();
    if (mission && IsPlayer())
        mission->plyDamageRestored += gain;
    health += gain;
}

// ---- Hits

void AIBrain::HitBrain(HitInfo& hit, AIBrain* killer)
{
    CharController* figure = OwnerChar();
    // This hit has no point of impact of its own, so it is placed at the head, or at the brain's
    // position if there is no figure.
    hit.hitPoint = figure ? figure->GetHeadPos() : GetTransform().GetPosition();
    if (CharController* attacker = killer ? killer->OwnerChar() : nullptr)
        hit.attackingWeapon = attacker->GetWeapon();
    HitBrain(hit);
}

void AIBrain::HitBrainWithKillDamage(DamageType type, AIBrain* killer)
{
    const auto hit = std::make_shared<HitInfo>();
    hit->damageType = type;
    // A health of 250 gives a damage of 250000, which leaves plenty over for the defence. The
    // lower bound of 1 keeps it a real hit when the health is already 0.
    hit->damage = std::max(1.f, health * 1000);
    HitBrain(*hit, killer);
}

void AIBrain::RegisterProjectileHit(const ProjectileCore& core)
{
    const std::shared_ptr<Shell> shell = core.shell.lock();
    // Shell ids are compared by size, so only a later shell starts a new count. numHitsOnNewShell
    // keeps the total from before it: with 4 hits so far, three projectiles of a new shell make
    // numHits 7, and 7 - 4 are the shell's own. If the shell is gone, the hit starts a count by
    // itself, and -1 lets the next shell do so too.
    if (!shell || shell->id > lastHitShellID) {
        numHitsOnNewShell = numHits;
        lastHitShellID = shell ? shell->id : -1;
    }
    ++numHits;
}

// ---- Death

void AIBrain::SetImpendingDeath()
{
    if (AIBrainStatus* status = BrainStatus())
        status->NotifyStatusChange(AIStatus::ImpendingDeath, true);
}

void AIBrain::KillMe()
{
    // The kill goes through a shell made for it, so that it is entered there like that of a shot.
    // If no shell can be had, nothing happens.
    const auto shell = ShellManager::Instance()->CreateShell(nullptr, HitTestType::Normal, true);
    if (!shell)
        return;
    shell->DummyInit("");
    shell->HitInfoExecute(DamageType::Normal, std::numeric_limits<float>::max(), nullptr, [&](HitInfo& hit) {
        // Only a hit that turns a living brain into a dead one is entered as a kill.
        const bool wasDead = IsDead();
        HitBrain(hit);
        if (!wasDead && IsDead())
            shell->AddBrainKilled(*this, hit);
    });
    shell->DummyRelease();
}

void AIBrain::DelayedKill(float delay)
{
    // Brain and delay are parameters, not captures: the coroutine keeps its parameters, while
    // captures would vanish with the temporary lambda at the first wait.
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
    // The rest runs once per life, until SetFullHealth gives health again and clears the flag.
    if (std::exchange(hasDied, true))
        return;
    if (body.ragdollDeath)
        RagdollManager::Get().RegisterDeath(*this);
    // The local copy stays set for the second call even if the first empties the member.
    if (const auto spawner = markupSpawner) {
        spawner->HandleDeath();
        spawner->NotifySpawnNodeOfDeath(*this);
    }
    CleanUpMarkUps();
    if (CharController* figure = OwnerChar())
        figure->Kill();
    if (aiPathBrain)
        aiPathBrain->SetCanMove(false);
    GameHUDManager::Instance()->DetachEnemyHUD(*this);
    // The bonus is worked out before ReportDeath hands the same hit to the mission.
    hit.UpdateHitBonusOnBrainKilled(this);
    ReportDeath(hit);
}

void AIBrain::ReportDeath(HitInfo& hit)
{
    // The flag is set even if nothing is told below, for want of a mission or because the shot's
    // shell is still active. A later call won't make up for it.
    if (std::exchange(isDeathReported, true))
        return;
    const auto shot = hit.attackingProjCore ? hit.attackingProjCore->shell.lock() : nullptr;
    MissionInstance* mission = MissionManager::Current();
    if (!mission || (shot && shot->IsActive()))
        return;
    mission->OnBrainKilled(*this, hit);
    MissionObjectives::UpdateCriteriaHit(*this, hit);
}

// An end without a hit: DieOf isn't called, so there is no ragdoll, no word to the spawner and no
// report to the mission. The health must be 0 first, as CheckForDeathMessage asks IsDead.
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
    if (body.ragdollDeath)
        body.ragdollDeath->ResetRagdollDeath();
}

bool AIBrain::AnimEventRagdollMe()
{
    // Unlike ActivateRagdollFromAnim, this asks neither for death nor for chance.
    if (body.ragdollDeath)
        body.ragdollDeath->EnableRagdoll();
    return true;
}

void AIBrain::ActivateRagdollFromAnim(float chance)
{
    // Each call draws afresh, so a repeated event may succeed where the first did not.
    if (IsDead() && body.ragdollDeath && chance >= Rand::RandomFastFloat(1))
        body.ragdollDeath->EnableRagdoll();
}

void AIBrain::PauseAtDeathEnd()
{
    if (body.deathAnimator)
        body.deathAnimator->PauseAtDeathEnd();
}

void AIBrain::ProceedToDeathEnd()
{
    if (body.deathAnimator)
        body.deathAnimator->ProceedToDeathEnd();
}

void AIBrain::HandleTriggeredRemoval()
{
    if (const auto spawner = markupSpawner)
        spawner->HandleTriggeredRemoval();
}

void AIBrain::ForceHealthShow()
{
    if (enemyHUD)
        enemyHUD->ForceHealthShow();
}
