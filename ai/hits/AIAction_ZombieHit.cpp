/*
 * Scales the damage of a hit on a zombie, lets the base class apply it, and then shows a flinch or
 * a death. TakeHit multiplies in the weapon card's bonus, then the head shot factor; whether the
 * brain was dead before the base call and is dead after it decides which reaction follows. Deaths
 * by head shot set up the animator and give the dissolve action its delay, while other deaths go
 * on to DoRagdoll. The dissolve action claims hits on the dead, runs its delay down, and removes
 * brain and ragdoll when its count of dissolvers is used up.
 */
#include "ai/hits/AIAction_ZombieHit.h"

#include "ai/brain/AIBrain.h"
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/death/RagdollDeath2.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

const AIActionRegistration<AIAction_ZombieHit> zombie("zombiehit");
const AIActionRegistration<AIAction_DissolveHit> dissolve("dissolvehit");

/// Values of AnimationConstants::animVAR_DeathType.
constexpr float fallsOnKnees = 101, losesHead = 102;

Color GetGlow(std::string_view type)
{
    if (type == "boomer")
        return {255, 0, 0, 1};
    return type == "spitter" ? Color{0, 255, 0, 1} : Color{0.4f, 0.24f, 0.03f, 1};
}

} // namespace

void AIAction_ZombieHit::LateInit()
{
    // Both members are set before the base LateInit, so whatever it reads is already the zombie's
    // value; a death sound without NME_Die in its name stays.
    if (deathSound.find("NME_Die") != std::string::npos)
        deathSound = "NSV/Zombie_Die";
    allowRagdoll = false; // It decides itself who falls.
    AIAction_Hit::LateInit();
}

void AIAction_ZombieHit::PostCharacterSetup()
{
    // Emptied first, so that a second setup doesn't list the same objects twice; HandleDeath
    // switches off what is listed here.
    effectsObj.clear();
    OwnerBrain().GetSceneObject().VisitSubtree([this](SceneObject& object) {
        if (object.GetName() != effects)
            return;
        effectsObj.emplace_back(&object);
        object.SetActive(true);
        if (auto* renderer = object.GetComponent<MeshRenderer>())
            if (Material* glow = renderer->GetOwnMaterial())
                glow->SetColor("_TintColor", GetGlow(type));
    });
}

void AIAction_ZombieHit::TakeHit(HitInfo& hit)
{
    const auto* card =
        hit.attackingWeapon ? CardDefinitionManager::CardDefinition<WeaponCardDefinition>(hit.attackingWeapon->GetBaseID()) : nullptr;
    // A bonus of 0 stands for no weapon or no card and leaves the damage alone. A bonus of 1.5
    // turns 40 into 60, and a head shot with the default factor then makes it 300.
    if (const float bonus = card ? card->GetDamageBonusOrFull("ZombieDamage") : 0; bonus != 0)
        hit.damage *= bonus;
    DoZombieProcessActionHit(hit);
}

void AIAction_ZombieHit::DoZombieProcessActionHit(HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    // Must be read before the base call, which can kill; otherwise each later hit on the body
    // would stage the death again.
    const bool wasDead = brain.IsDead();
    if (hit.IsHeadShot())
        hit.damage *= headDamageMult;
    AIAction_Hit::TakeHit(hit);
    if (!hit.IsHitTestTypeNormal() || wasDead)
        return;
    if (brain.IsDead())
        HandleDeath(hit);
    else
        HandleDirectionalHit();
}

void AIAction_ZombieHit::HandleDeath(HitInfo& hit)
{
    for (SceneObject* glow : effectsObj)
        if (glow)
            glow->SetActive(false);
    if (hit.IsHeadShot())
        return HandleHeadshot();
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetNumber(AnimationConstants::animVAR_DeathType, fallsOnKnees);
    DoRagdoll(hit, -1);
}

void AIAction_ZombieHit::HandleHeadshot()
{
    using Death = RagdollDeath2::RagdollDeathType;
    constexpr float secondsToFall = 1.5f;

    AIBrain& brain = OwnerBrain();
    brain.TurnOffHeadElements();
    // One draw decides for both ragdoll and animator, so that they show the same fall.
    const bool fallsForward = Rand::RandomFastFloat(1) < kneeDeathChance;
    if (RagdollDeath2* ragdoll = brain.GetRagdollDeath())
        ragdoll->normalDeathType = fallsForward ? Death::ZombieFallForward : Death::ZombieStoodHeadshot;
    if (Animator* animator = brain.OwnerAnim()) {
        animator->SetNumber(AnimationConstants::animVAR_DeathType, fallsForward ? fallsOnKnees : losesHead);
        animator->SetFlag(AnimationConstants::animTR_Death);
    }
    // ActionProcessHit starts the timer only when it has run out, so hits during these 1.5 seconds
    // don't cut them down to dissolveDelay.
    if (auto* dissolveHit = brain.FindAction<AIAction_DissolveHit>())
        dissolveHit->SetDissolveDelay(secondsToFall);
}

void AIAction_ZombieHit::HandleDirectionalHit()
{
    Animator* animator = OwnerBrain().OwnerAnim();
    if (!animator || (!multiHitReact && animator->GetFlag(AnimationConstants::animVAR_inHitAnim)) ||
        Rand::RandomFastFloat(1) >= hitReactChance)
        return;
    // The cast gives 0, 1 or 2, and the limit catches a draw of exactly 3. A draw of 1.7 becomes 1
    // and is sent as 0.5.
    const int direction = std::min(static_cast<int>(Rand::RandomFastFloat(3)), 2); // Left, middle or right.
    animator->SetNumber(AnimationConstants::animVAR_HitDirection, static_cast<float>(direction) / 2);
    animator->SetNumber(AnimationConstants::animVAR_HitLowHigh, 0);
    animator->SetFlag(AnimationConstants::animTR_HitAnim);
}

// ---- The dead

bool AIAction_DissolveHit::ActionProcessHit(HitInfo& hit)
{
    if (!OwnerBrain().IsDead())
        return false;
    if (dissolveDelayTimer <= 0 && hit.IsHitTestTypeNormal())
        dissolveDelayTimer = dissolveDelay;
    return true;
}

void AIAction_DissolveHit::BrainUpdate()
{
    if (dissolveDelayTimer > 0)
        dissolveDelayTimer -= Time::delta;
}

void AIAction_DissolveHit::DissolveComplete()
{
    if (--activeDissolvers <= 0)
        OwnerBrain().RemoveBrainAndRagdoll();
}

#include "ai/hits/AIAction_ZombieHit.described.h"
