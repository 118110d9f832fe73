/*
 * Ties the player's character to the brain, the HUD and his PlayerController. On setup it limits
 * how far he may aim to the sides and up or down, and the character's overrides can change his
 * direction and the sideways limit. A hit passes through ActionProcessHit in a fixed order:
 * immunity, evasion, tagging of the attacker, the damage buff, the shield, and only then his
 * health. Damage to his health restarts timeSinceLastDamage, on which BrainUpdate bases the
 * regeneration. The click methods hand input on to the controller, and do nothing without one.
 */
#include "world/player/actions/AIAction_Player.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/character/BrainOverrides.h"
#include "ai/hits/ShieldDestruction.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "core/Layers.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerGadget.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

const AIActionRegistration<AIAction_Player> player("player");

} // namespace

void AIAction_Player::InitialiseAction()
{
    OwnerBrain().weaponOwnerType = WeaponOwner::Player;
    OwnerBrain().SetLayerHint(static_cast<int>(Layers::Weapon));
    SetWeaponAimAngles(MetaConstsManager::metaConsts->playerSettings_aimDirAngleLimit);
    GameHUDManager::Instance()->OnCreatePlayer(*this);
}

void AIAction_Player::OnRemove()
{
    GameHUDManager::Instance()->OnReleasePlayer();
}

void AIAction_Player::SetWeaponAimAngles(float viewAngle)
{
    PlayerController* controller = GetPlayerController();
    if (!controller)
        return;
    const float pitchLimit = MetaConstsManager::metaConsts->playerSettings_aimPitchAngleLimit;
    // The absolute value makes the range symmetric whatever the sign: 60 and -60 both give -60 to
    // 60.
    controller->SetAimAngleLimits(-std::abs(viewAngle), std::abs(viewAngle), -1);
    controller->SetPitchAngleLimits(-pitchLimit, pitchLimit, 1);
    if (const auto& spawn = OwnerBrain().MarkUpSpawner())
        controller->SetInitialAimPitch(spawn->markupRot.x);
}

void AIAction_Player::PostCharacterSetup()
{
    const auto [direction, clamp] = std::pair(OwnerBrain().overrides->aimDirection, OwnerBrain().overrides->aimClamp);
    // -1 stands for no override. With neither set, the limits stay as they are.
    if (direction == -1 && clamp == -1)
        return;
    if (direction != -1) {
        Transform& place = OwnerBrain().GetTransform();
        const Vector3 now = place.GetRotation().GetEuler();
        // Only the heading is replaced: angles of (5, 30, 0) and a direction of 90 give (5, 90,
        // 0).
        place.SetLocalRotation(Quaternion::Euler(now.x, static_cast<float>(direction), now.z));
    }
    // Also runs if only the direction is overridden, and then sets the default limit.
    SetWeaponAimAngles(clamp != -1 ? static_cast<float>(clamp) : MetaConstsManager::metaConsts->playerSettings_aimDirAngleLimit);
}

// ---- His health

void AIAction_Player::BrainUpdate()
{
    timeSinceLastDamage += Time::delta;
    // The buff changes the wait before the regeneration. With a wait of 5 seconds, damage after 4
    // starts it again from 0.
    const float pause = BuffManager::Instance()->ModifyStat(MetaConstsManager::metaConsts->playerHealthTimeBeforeRegen,
                                                            BuffManager::HealthRecoverySpeedHash);
    if (timeSinceLastDamage > pause)
        OwnerBrain().UpdateHealthRegeneration();
    GameHUDManager::Instance()->ShowHealth(OwnerBrain().NormalisedHealth());
}

bool AIAction_Player::Evades(const HitInfo& hit) const
{
    const bool isSplash = hit.damageType == DamageType::Splash;
    if (!isSplash && hit.damageType != DamageType::Normal)
        return false;
    const float chance =
        BuffManager::Instance()->ModifyStat(0, isSplash ? BuffManager::ChanceEvadeExplosionHash : BuffManager::ChanceEvadeShotHash);
    // The chance is in percent: at 25 a draw of 10 evades and one of 40 doesn't. At 0 no draw from
    // 0 upwards can evade.
    if (Rand::RandomFloat(100) >= chance)
        return false;
    GameHUDManager::Instance()->AddBuffPanelIfEquipped(isSplash ? "buffEvadeExplosion" : "buffEvadeShot", DisplayType::Percent_0DP);
    return true;
}

bool AIAction_Player::TryHitShield(HitInfo& hit) const
{
    // A ranging test is treated as if he had no shield.
    ShieldDestruction* shield = hit.hitTestType == HitTestType::RangingTest ? nullptr : OwnerBrain().GetShield();
    if (!shield || !shield->GetSceneObject().IsActive())
        return false;
    const bool isStopped = !shield->CanShootThrough(hit.hitTestType);
    // Read before OnProjectileHit, which may change it. If the shot goes through, 50 damage
    // against 30 health leaves 20 for him, and against 80 it leaves 0, not -30.
    const float health = shield->GetHealth();
    shield->OnProjectileHit(hit);
    hit.damage = isStopped ? 0 : std::max(hit.damage - health, 0.f);
    return isStopped;
}

// True only if the hit was applied to his health. hit.damage is changed on the way, so the caller
// sees what was left of it, which is 0 if he is immune or evades.
bool AIAction_Player::ActionProcessHit(HitInfo& hit)
{
    AIBrain& brain = OwnerBrain();
    PlayerController* controller = GetPlayerController();
    if (!controller)
        return false;
    if (controller->IsImmune()) {
        hit.damage = 0;
        brain.ResetHealth();
        return false;
    }
    if (hit.IsHitTestTypeNormal()) {
        // Comes before the shield, so an evaded hit doesn't touch it.
        if (Evades(hit)) {
            hit.damage = 0;
            return false;
        }
        // Only normal damage from a weapon names an attacker, so an explosion tags nobody. The
        // shield comes later, so a shot that it stops can still get its owner tagged.
        AIBrain* attacker = hit.damageType == DamageType::Normal && hit.attackingWeapon ? hit.attackingWeapon->GetOwnerBrain() : nullptr;
        if (attacker && attacker->CanTag() && !EnemyTagManager::Instance()->IsTagged(*attacker) &&
            BuffManager::Instance()->ModifyStat(0, BuffManager::TagOnAttackHash) > 0) {
            GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffTagOnAttack", DisplayType::Percent_0DP);
            EnemyTagManager::Instance()->TagEnemy(*attacker);
        }
    }
    // Applied before the shield, which thus meets the changed damage.
    hit.damage = BuffManager::Instance()->ModifyStat(hit.damage, BuffManager::PlyDamageHash);
    // TryHitShield stands first because it has to act: other kinds of hit test may reach the
    // shield too, but end here without touching his health. A dead player also stops here, so the
    // death below isn't played again.
    if (TryHitShield(hit) || !hit.IsHitTestTypeNormal() || brain.IsDead())
        return false;

    brain.SetDamage(hit.damage);
    timeSinceLastDamage = 0;
    GameHUDManager::Instance()->ShowHealth(brain.NormalisedHealth());
    const bool isFemale = brain.IsFemale();
    // He was alive a moment ago, so it is this hit that killed him.
    if (brain.IsDead()) {
        if (Animator* animator = GetAnimator())
            animator->SetFlag(AnimationConstants::animTR_KillPlayer);
        Sound::Play(isFemale ? "NSV/PLR_Die_Female" : "NSV/PLR_Die", &brain.GetSceneObject());
        brain.DieOf(hit);
        if (HasBrain() && brain.BrainStatus())
            brain.BrainStatus()->NotifyStatusChange(AIStatus::Dead, true);
    } else if (!hit.IsArmourHit()) {
        // Not on death, which has its own sound, nor for a hit on armour.
        Sound::Play(isFemale ? "NSV/PLR_Takehit_Female" : "NSV/PLR_Takehit", &brain.GetSceneObject());
    }
    return true;
}

// ---- For the HUD

void AIAction_Player::OnUpdateUI()
{
    if (PlayerController* controller = GetPlayerController())
        controller->OnUpdateUI();
}

ControlTrigger AIAction_Player::OnClickFire(bool pressed, bool held)
{
    PlayerController* controller = GetPlayerController();
    if (!controller)
        return {};
    const ControlTrigger trigger = controller->SetWeaponFireRequested(pressed, held);
    const HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider();
    // With no slider, or one that isn't zoomed, the shot counts as fired from the hip. A press
    // that can't start a shot sends no event.
    if (trigger.canStart && !(slider && slider->IsZoomed()))
        GameHUDManager::Instance()->ProcessEvent("OnHipFire");
    return trigger;
}

ControlTrigger AIAction_Player::OnClickReload(bool pressed, bool held)
{
    PlayerController* controller = GetPlayerController();
    return controller ? controller->SetWeaponReloadRequested(pressed, held) : ControlTrigger();
}

ControlTrigger AIAction_Player::OnClickThermal(bool pressed, bool held)
{
    if (PlayerController* controller = GetPlayerController())
        controller->SetThermalRequested(pressed, held);
    // Empty even when the request was passed on, so the caller can't tell from it whether anything
    // began.
    return {};
}

bool AIAction_Player::OnClickWeapon(std::string_view weapon)
{
    PlayerController* controller = GetPlayerController();
    const WeaponController* wanted = controller ? controller->GetWeapon(weapon) : nullptr;
    if (!wanted)
        return false;
    if (wanted->IsGadget()) {
        auto* gadget = OwnerBrain().FindAction<AIAction_AttackerGadget>();
        // The gadget is asked as if its control were pressed and held, and is turned down if it
        // couldn't start now. Other weapons skip this test and go straight to RequestWeaponUI.
        if (!gadget || !gadget->CanTrigger(true, true).canStart)
            return false;
    }
    return controller->RequestWeaponUI(weapon, false);
}

void AIAction_Player::OnProjectileCameraActive(bool active, Projectile* projectile, AIBrain* target)
{
    if (PlayerController* controller = GetPlayerController())
        controller->OnProjectileCameraActive(active, projectile, target);
}

#include "world/player/actions/AIAction_Player.described.h"
