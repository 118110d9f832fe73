// What one sees of a hit: the figure's fall, its blood, and how it bleeds on.
#include "ai/brain/AIBrain.h"
#include "ai/hits/AIAction_Hit.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/sound/Sound.h"
#include "platform/SettingsManager.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/characters/death/RagdollManager.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponEffects.h"

namespace
{

Vector3 OverGround(Vector3 direction)
{
    // Without its height the push stays level, and with length 1 the caller's magnitude alone sets
    // its strength: {3, 5, 4} becomes {0.6, 0, 0.8}.
    return Normalize(Vector3{direction.x, 0, direction.z});
}

/// Scraps of what the victim wears fly off, and lighter ones among them: a magpie's feathers are indigo and lilac.
struct Scraps {
    explicit Scraps(AIBrain& victim)
    {
        const SkinnedMeshRenderer* figure = victim.GetFirstSkinnedMeshRenderer();
        const std::vector<Ref<Material>>& materials = victim.GetSkinMaterials();
        // The mesh's own material comes first, then the first skin material; with neither, the
        // scraps are white.
        const Material* worn = figure ? figure->GetMaterial() : materials.empty() ? nullptr : materials.front().Get();
        cloth = worn ? worn->GetColor("_Color") : Color::white;
        // Dividing by the strongest channel brings the colour to full brightness, and the mean
        // with white makes it pale: {0.2, 0.1, 0.4} becomes {0.5, 0.25, 1} and then {0.75, 0.625,
        // 1}. The 0.01 keeps black from dividing by zero, which gives a middle grey.
        light = (Color::white + cloth / std::max({cloth.r, cloth.g, cloth.b, 0.01f})) / 2;
        cloth.a = light.a = 1;
    }
    /// The effect may be null.
    void Colour(SceneObject* effect) const
    {
        if (!effect)
            return;
        for (auto* particles : effect->GetComponentsInChildren<ParticleSystem>(true)) {
            // This replaces the whole start colour, so the second colour and the mode have to be
            // set after it.
            particles->main.startColor = light;
            particles->main.startColor.colorMin = cloth;
            particles->main.startColor.mode = MinMaxGradient::Mode::TwoColors;
        }
    }

    Color cloth, light;
};

} // namespace

// ---- The fall

void AIAction_Hit::DoRagdoll(HitInfo& hit, float forceScale)
{
    AIBrain& brain = OwnerBrain();
    RagdollDeath2* ragdoll = brain.GetRagdollDeath();
    if (!ragdoll)
        return;
    const RagdollManager& manager = RagdollManager::Get();
    const std::string body = hit.GetHitRagdollRigidbodyName();
    // Tested before the struck part, since a blast pushes from its centre and needs no part.
    if (hit.damageType == DamageType::Splash)
        return ragdoll->ApplyExplosiveHitToRagdoll(hit.hitOwnerPos, hit.splashRadius, flyUpBoost);
    if (body.empty())
        return ragdoll->ApplyHitToRagdoll("", {}, &brain); // It slumps.
    // Here the push follows the way the figure faces, not the shot, and neither forceScale nor a
    // critical hit changes it.
    if (ragdollExitHeli)
        return ragdoll->ApplyExitHitToRagdoll(body, OverGround(brain.GetTransform().GetForward()) * (manager.exitForce * scaleForce),
                                              &brain);
    // Replaces whatever scale the caller passed, even the -1 that stands for none.
    if (hit.attackingWeapon && hit.attackingWeapon->IsDualWield() && hit.attackingWeapon->useBlastRagdollMultiplier)
        forceScale = blastMult;
    float magnitude = manager.forceMagnitude;
    // The two scales don't add up: one above 0 wins, and a critical hit counts only without it.
    if (forceScale > 0)
        magnitude *= forceScale;
    else if (hit.hitModifier.criticalHit)
        magnitude *= MetaConstsManager::metaConsts->criticalHitRagdollScale;
    Vector3 force = OverGround(hit.hitFromDir) * (magnitude * scaleForce * hit.forcedRagdollImpactScale);
    // The push is turned round and goes to the head instead of the struck part, so the figure tips
    // over against the direction of the shot.
    if (fallForward) {
        force = -force;
        ragdoll->doCrouchCheck = false;
    }
    ragdoll->ApplyHitToRagdoll(fallForward ? "Head" : body, force, &brain);
}

void AIAction_Hit::DoRagdoll_DAC(HitInfo& hit, float forceScale)
{
    const RagdollDeath2* ragdoll = OwnerBrain().GetRagdollDeath();
    if (ragdoll && !ragdoll->IsRagdolled() && !ragdoll->HasComeToRest())
        DoRagdoll(hit, forceScale);
}

// ---- Its blood

const std::string& AIAction_Hit::GetVFX(const std::string& baseVFX, hitVFXType type) const
{
    // An override replaces an effect but can't add one where the projectile names none. The result
    // refers to the override or to baseVFX itself, so that string must outlive its use.
    const std::string* own = baseVFX.empty() ? nullptr : vfxOverrides.TryGet(type);
    return own ? *own : baseVFX;
}

void AIAction_Hit::DoImpactVFX_Hit(const ProjectileInfo* projectile, const HitInfo& hit)
{
    if (!projectile)
        return;
    // Armour shows neither blood nor scraps whatever the setting says, and its effect takes no
    // override.
    const bool showsBlood = !hit.IsArmourHit() && SettingsManager::Instance()->GetShowBlood();
    const std::string& effect = hit.IsArmourHit() ? projectile->hitEffectArmour
                                : showsBlood      ? GetVFX(projectile->hitEffectBlood, hitVFXType::Blood)
                                                  : GetVFX(projectile->hitEffectNoBlood, hitVFXType::NoBlood);
    SceneObject* shown = effect.empty() ? nullptr : WeaponEffects::CreateVFX(effect, hit.hitPoint, -hit.hitFromDir, nullptr);
    if (showsBlood)
        Scraps(OwnerBrain()).Colour(shown);
    if (!projectile->hitFleshSound.empty())
        Sound::Play(projectile->hitFleshSound, &OwnerBrain().GetSceneObject());
}

void AIAction_Hit::DoImpactVFX_Death(const ProjectileInfo* projectile, HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    if (projectile && SettingsManager::Instance()->GetShowBlood()) {
        const Scraps scraps(brain);
        // Without a parent the effect stays where it was made; the squirt is tied to the struck
        // part and moves with the falling body.
        const auto create = [&](const std::string& effect, Transform* parent) {
            if (!effect.empty())
                scraps.Colour(WeaponEffects::CreateVFX(effect, hit.hitPoint, -hit.hitFromDir, parent));
        };
        create(GetVFX(projectile->hitEffectBloodKillFront, hitVFXType::BloodFront), nullptr);
        if (const Collider* part = hit.GetReceivingCollider(false)) {
            create(GetVFX(projectile->hitEffectBloodKillSquirt, hitVFXType::BloodSquirt), &part->GetTransform());
            const std::string& decal = GetVFX(projectile->hitEffectBloodKillDecal, hitVFXType::BloodDecal);
            const std::string& puddle = GetVFX(projectile->hitEffectBloodPool, hitVFXType::BloodPuddle);
            // The decal needs its own name, that of the puddle, and a figure to lie on; if one is
            // lacking, the skin keeps its blood colour too.
            if (CharController* figure = decal.empty() || puddle.empty() ? nullptr : brain.OwnerChar()) {
                scraps.Colour(WeaponEffects::CreateVFXDecal(decal, puddle, hit.hitPoint, -hit.hitFromDir, brain.GetRagdollDeath(),
                                                            &part->GetTransform(), figure, figure->GetSkinMaterials()));
                for (const Ref<Material>& material : figure->GetSkinMaterials())
                    material->SetColor("_BloodColor", scraps.light);
            }
        }
    }
    // Stands outside the test for blood, so the head goes even if blood is switched off or there
    // is no projectile.
    if (allowHeadRemoval && hit.IsHeadShot())
        brain.TurnOffHeadElements();
}

// ---- How it bleeds on

void AIAction_Hit::CheckForTimedHit(const HitInfo& hit)
{
    constexpr float ticks = 20;

    AIBrain& brain = OwnerBrain();
    if (!CanBleed() || !brain.IsEnemy(false, false))
        return;
    const Rand::RandClass draws = Rand::GetRandState(); // A test doesn't get here, but foretells what the next victim draws.
    const float fraction = BuffManager::Instance()->ModifyStat(0, BuffManager::EnemyTimedDamageHash);
    Rand::SetRandomState(draws);
    if (fraction <= 0)
        return;
    GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffChanceBleedOut", DisplayType::Percent_1DP_Trim);
    // A new wound sets the remainder anew instead of adding to it. A fraction of 0.5 and a hit of
    // 80 leave 40, in ticks of 2.
    bleeding.remaining = fraction * hit.damage;
    const float tick = bleeding.remaining / ticks;
    // An older wound with ticks at least as strong keeps its hit and its place, and just goes on
    // with the new remainder: a tick of 2 isn't replaced by one of 1.
    if (bleeding.hit && bleeding.hit->damage >= tick)
        return;
    // The ticks work on a copy, so that their type, damage and place don't alter the hit of the
    // shot that caused them.
    bleeding.hit = hit.CopyForAnother();
    bleeding.hit->damageType = DamageType::BleedOut;
    bleeding.hit->damage = tick;
    bleeding.offset = hit.hitPoint - brain.GetTransform().GetPosition();
    // One shell serves all wounds until ReleaseTimedHit gives it back.
    if (bleeding.shell)
        return;
    bleeding.shell = ShellManager::Instance()->CreateShell(hit.attackingWeapon, hit.hitTestType, true);
    if (!bleeding.shell)
        return;
    bleeding.shell->DummyInit("");
    bleeding.shell->AddBrainHit(brain); // A wound is no shot that has missed.
}

void AIAction_Hit::UpdateTimedHit()
{
    constexpr float interval = 0.25f;

    if (!bleeding.shell)
        return;
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead() || !bleeding.shell->IsActive()) // A last shot ends all others, and nobody would count what they do.
        return ReleaseTimedHit();
    bleeding.timer += Time::delta;
    if (bleeding.timer < interval)
        return;
    // TakeHit runs inside the call below and can replace or clear the wound, so these copies keep
    // hit and shell alive until the end of this method.
    const auto tick = bleeding.hit;
    const auto shell = bleeding.shell;
    // Taken off before the hit is dealt: with 2 left and a tick of 2, the wound closes here
    // without another hit.
    bleeding.remaining -= tick->damage;
    if (bleeding.remaining <= 0)
        return ReleaseTimedHit();
    // Keeping the rest holds the pace at uneven frame rates: 0.3 seconds leave 0.05 for the next
    // tick. At most one tick falls in a frame.
    bleeding.timer -= interval;
    tick->hitPoint = brain.GetTransform().GetPosition() + bleeding.offset;
    shell->HitInfoExecute(tick->damageType, tick->damage, tick.get(), [this](HitInfo& each) { TakeHit(each); });
    if (!brain.IsDead())
        return;
    shell->AddBrainKilled(brain, *tick);
    ReleaseTimedHit();
}

void AIAction_Hit::ReleaseTimedHit()
{
    // The wound is emptied before its shell is released, so a second call finds no shell and does
    // nothing.
    const Bleeding last = std::exchange(bleeding, {});
    if (last.shell)
        last.shell->DummyRelease();
}
