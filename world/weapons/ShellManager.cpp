/*
 * Keeps a list of reusable shells, gives each launch one of them, and moves the active ones
 * forward every frame. CreateShell() takes an idle shell that can serve the shape or adds a new
 * one, and EachFrame() updates those that aren't controlled by hand. Beside the shells stand two
 * sets of raycast hits, current and stashed. Both sets and the list are emptied when a mission
 * starts and when a session begins to be released.
 */
#include "core/ObjectPool.h"
#include "engine/Log.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"

std::shared_ptr<Shell> ShellManager::CreateShell(WeaponController* weapon, HitTestType hitTestType, bool manualControl)
{
    return CreateShell(weapon, hitTestType, manualControl, Shell::GetShape(weapon, hitTestType, manualControl));
}

std::shared_ptr<Shell> ShellManager::CreateShell(WeaponController* weapon, HitTestType hitTestType, bool manualControl, Shell::Shape shape)
{
    // The last ones first: those that fly are usually older.
    const auto idle =
        std::find_if(shells.rbegin(), shells.rend(), [&](const auto& shell) { return !shell->active && shell->CanServe(shape); });
    // The list only grows when no idle shell fits. The pointer is copied, so the caller's shell
    // lives on even if Initialise() empties the list.
    const std::shared_ptr<Shell> shell = idle != shells.rend() ? *idle : shells.emplace_back(std::make_shared<Shell>());
    // A reused shell gets a fresh ID too, so an ID stands for one launch and not for one object.
    // Initialise() of the manager leaves the counter alone, so the numbers go on across missions.
    shell->Initialise(nextAvailableID++, weapon, hitTestType, manualControl, std::move(shape));
    return shell;
}

void ShellManager::Initialise()
{
    shells.clear();
    current = stashed = {};
}

void ShellManager::OnMissionStart(SessionMission& /*mission*/)
{
    Initialise();
}

void ShellManager::OnSessionReleaseBegin(GameSession& /*session*/)
{
    Initialise();
}

void ShellManager::EachFrame()
{
    // Those that are hit may fire back, or have the mission begin anew.
    for (std::size_t i = 0; i < shells.size(); ++i) {
        // Update() may append to the list or clear it, which would break iterators and references.
        // Hence the index, the size that is read anew each time, and this copy, which keeps the
        // shell alive until its step is over.
        const std::shared_ptr<Shell> shell = shells[i];
        if (!shell->active || shell->manualControl)
            continue;
        try {
            shell->Update(false, {});
        } catch (...) {
            Log::Exception("Shell");
            shell->ReleaseCores(); // Its step is half done: it would hit the same again and again, and never end.
        }
    }
}

std::shared_ptr<Shell> ShellManager::GetKillshotShell() const
{
    const auto found = std::ranges::find_if(shells, [](const auto& shell) { return shell->active && shell->killshot; });
    return found != shells.end() ? *found : nullptr;
}

void ShellManager::KillshotForceComplete()
{
    if (const auto shell = GetKillshotShell())
        shell->ForceInstantComplete();
}

void ShellManager::StopAllShells(const Shell* exceptThisOne)
{
    // Walks over a copy, so that the calls below may change the list without upsetting the loop.
    for (const auto& shell : std::vector(shells))
        if (shell->active && shell.get() != exceptThisOne) {
            shell->StopProjectileAfterlife();
            shell->ReleaseCores();
        }
}

// Picks the shell with the core whose state.life is lowest among those whose projectile comes from
// this pool, then destroys all projectiles of that shell. With lives of 3, 0.5 and 2, the shell
// with 0.5 goes. False means that nothing from the pool was found.
bool ShellManager::KillOldestProjectile(const ObjectPool& pool)
{
    Shell* oldest = nullptr;
    float leastLife = std::numeric_limits<float>::max();
    for (const auto& shell : shells) {
        for (int i = 0; shell->active && i < static_cast<int>(shell->cores.size()); ++i) {
            const Projectile* projectile = shell->GetProjectile(i);
            const auto* pooled = projectile ? projectile->GetSceneObject().GetComponent<PoolObject>() : nullptr;
            if (pooled && pooled->GetObjectPool().get() == &pool && shell->cores[i]->state.life < leastLife) {
                leastLife = shell->cores[i]->state.life;
                oldest = shell.get();
            }
        }
    }
    if (oldest)
        oldest->ForceDestroyProjectiles();
    return oldest;
}

// ---- What was hit

std::vector<RCHit>* ShellManager::GetRaycastHits(const Shell& shell, int blastIndex)
{
    return blastIndex >= 0 && blastIndex < maximumBlasts ? &GetHitLists(shell).ofBlasts[blastIndex] : nullptr;
}

// Adds the way that each active core has already flown to its hits: one 5 ahead of a core that has
// flown 30 ends at 35. The merged list holds its own copies and is shifted as well. A second call
// would add the distance again.
void ShellManager::CountFromLaunch(std::span<const std::shared_ptr<ProjectileCore>> cores)
{
    const auto shift = [&](std::vector<RCHit>& hits) {
        for (RCHit& hit : hits)
            if (hit.blastIndex < static_cast<int>(cores.size()) && cores[hit.blastIndex]->state.active)
                hit.distance += cores[hit.blastIndex]->state.distance;
    };
    std::ranges::for_each(current.ofBlasts, shift);
    shift(current.merged);
}

void ShellManager::StashKillShotRaycastHits()
{
    // Moves the hits over and leaves current empty for the next test. The marks are cleared below
    // so that the stashed hits can be used once more.
    stashed = std::exchange(current, {});
    const auto renew = [](std::vector<RCHit>& hits) {
        for (RCHit& hit : hits)
            hit.consumed = false;
    };
    std::ranges::for_each(stashed.ofBlasts, renew);
    renew(stashed.merged);
}
