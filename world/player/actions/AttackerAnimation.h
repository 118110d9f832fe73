// AttackerAnimation.h: the names by which the player's actions and the controllers of his arms know each other.
//
//     if (AttackerAnimation::GetStateID(animator, AttackerAnimation::layerID_upperbody) == AttackerAnimation::animID_Upperbody_Aim)
#pragma once

#include <span>

#include "engine/animation/Animator.h"
#include "world/weapons/WeaponAnimTypeID.h"

namespace AttackerAnimation
{

constexpr int layerID_fullbody = 0;
constexpr int layerID_upperbody = 1;
constexpr int layerID_leftArm = 2; ///< fires the second one of a pair

// ---- States

constexpr std::int32_t animID_Upperbody_Aim = Animator::HashOf("Aim");
constexpr std::int32_t animID_Upperbody_Fire = Animator::HashOf("Fire");
constexpr std::int32_t animID_Upperbody_Reload = Animator::HashOf("Reload");
constexpr std::int32_t animID_Upperbody_ReloadTac = Animator::HashOf("ReloadTactical"); ///< while there are shots left
constexpr std::int32_t animID_Upperbody_Draw = Animator::HashOf("Draw");
constexpr std::int32_t animID_Upperbody_Holster = Animator::HashOf("Holster");
constexpr std::int32_t animID_Upperbody_Bolt = Animator::HashOf("Bolt");
constexpr std::int32_t animID_Upperbody_Idle = Animator::HashOf("Idle");
constexpr std::int32_t animID_Upperbody_ArmsDown = Animator::HashOf("ArmsDown");

constexpr std::int32_t animID_Fullbody_Move = Animator::HashOf("Move");
constexpr std::int32_t animID_Fullbody_Death = Animator::HashOf("Death");
constexpr std::int32_t animID_Fullbody_KillShot = Animator::HashOf("KillShot");
constexpr std::int32_t animID_Fullbody_Cutscene = Animator::HashOf("Cutscene");
constexpr std::int32_t animID_Fullbody_CutsceneOutro = Animator::HashOf("Cutscene_Outro");
constexpr std::int32_t animID_Fullbody_BreachEnter = Animator::HashOf("Breach_Enter");
constexpr std::int32_t animID_Fullbody_BreachAdvance = Animator::HashOf("Breach_Advance");

// ---- Triggers

constexpr std::int32_t animTR_Aim = Animator::HashOf("trAim");
constexpr std::int32_t animTR_Fire = Animator::HashOf("trFire");
constexpr std::int32_t animTR_AltFire = Animator::HashOf("trAltFire");
constexpr std::int32_t animTR_KillShot = Animator::HashOf("trKillShot");

// ---- Flags. The state of a reload, of a bolt, of an idle moment and of lowered arms lasts as long as its flag is set

constexpr std::int32_t animVAR_Reload = Animator::HashOf("reload");
constexpr std::int32_t animVAR_ReloadTactical = Animator::HashOf("reloadTactical");
constexpr std::int32_t animVAR_Draw = Animator::HashOf("draw");
constexpr std::int32_t animVAR_Holster = Animator::HashOf("holster");
constexpr std::int32_t animVAR_Bolt = Animator::HashOf("bolt");
constexpr std::int32_t animVAR_Idle = Animator::HashOf("idle");
constexpr std::int32_t animVAR_ArmsDown = Animator::HashOf("armsDown");
constexpr std::int32_t animVAR_Supercharge = Animator::HashOf("supercharge");

// ---- Numbers

constexpr std::int32_t animVAR_BlendADS = Animator::HashOf("blendADS");
constexpr std::int32_t animVAR_BlendSupercharge = Animator::HashOf("blendSupercharge");
constexpr std::int32_t animVAR_ReloadSpeed = Animator::HashOf("reloadSpeed");
constexpr std::int32_t animVAR_FireSpeed = Animator::HashOf("fireSpeed");
constexpr std::int32_t animVAR_IdleType = Animator::HashOf("idleType");
constexpr std::int32_t animVAR_MoveSync = Animator::HashOf("moveSync");
constexpr std::int32_t animVAR_MoveSyncAlt = Animator::HashOf("moveSyncAlt");
constexpr std::int32_t animVAR_MoveSpeed = Animator::HashOf("moveSpeed");

// ---- The state that counts: the one to which a layer is on its way, from the first moment on. All zero, or 0, without an animator

AnimatorStateInfo GetState(const Animator* animator, int layer);
std::int32_t GetStateID(const Animator* animator, int layer);
/// In seconds at its usual speed, of a state's clip, or of the first one that it blends. 0 if there is none.
float GetClipLength(const Animator& animator, int layer, std::int32_t state);

constexpr bool IsUpperbodyInterruptible(std::int32_t state)
{
    return state == animID_Upperbody_Aim || state == animID_Upperbody_Idle || state == animID_Upperbody_ArmsDown;
}
constexpr bool IsUpperbodySightsValid(std::int32_t state)
{
    return state == animID_Upperbody_Aim || state == animID_Upperbody_Idle || state == animID_Upperbody_Fire;
}
constexpr bool IsUpperbodyReloading(std::int32_t state)
{
    return state == animID_Upperbody_Reload || state == animID_Upperbody_ReloadTac;
}
constexpr bool IsFullbodyKillShot(std::int32_t state)
{
    return state == animID_Fullbody_KillShot;
}
constexpr bool IsFullbodyCutscene(std::int32_t state)
{
    return state == animID_Fullbody_Cutscene || state == animID_Fullbody_CutsceneOutro;
}
constexpr bool IsFullbodyBreach(std::int32_t state)
{
    return state == animID_Fullbody_BreachEnter || state == animID_Fullbody_BreachAdvance;
}

// ---- What of a weapon's model shows: see WeaponController::SetWeaponAnims

using WeaponAnims = std::span<const WeaponAnimTypeID>;

WeaponAnims GetIdleAnims(int shotsInClip);
/// Before the shot, which may be the last one.
WeaponAnims GetFireAnims(int shotsInClip);
WeaponAnims GetReloadAnims(bool isTactical);
WeaponAnims GetBoltAnims();

} // namespace AttackerAnimation
