#include "world/weapons/Shell.h"

void Shell::Fire(const ShellLaunch& /*launch*/) {}

bool Shell::IsKillshot() const
{
    return false;
}

std::shared_ptr<ProjectileCore> Shell::GetProjectileCore(int /*index*/) const
{
    return {};
}

Projectile* Shell::GetProjectile(int /*index*/) const
{
    return nullptr;
}

bool Shell::HasBrainKilled(const AIBrain& /*brain*/) const
{
    return false;
}

void Shell::AddBrainKilled(AIBrain& /*brain*/, HitInfo& /*hit*/) {}
void Shell::DummyInit(std::string_view /*ownerID*/) {}

void Shell::HitInfoExecute(DamageType /*type*/, float /*damage*/, const HitInfo* /*reference*/,
                           const std::function<void(HitInfo& hit)>& /*action*/)
{
}

void Shell::DummyRelease() {}

std::shared_ptr<Shell> ShellManager::CreateShell(WeaponController* /*weapon*/, HitTestType /*hitTestType*/, bool /*manualControl*/)
{
    return {};
}

std::shared_ptr<Shell> ShellManager::GetKillshotShell() const
{
    return {};
}

void ShellManager::KillshotForceComplete() {}
void ShellManager::StashKillShotRaycastHits() {}

#include "world/weapons/Shell.described.h"
