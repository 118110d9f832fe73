// AnimationConstants.h: the names by which code and the controllers of figures know each other.
//
//     animator.SetFlag(AnimationConstants::animTR_Reload);
#pragma once

#include "engine/animation/Animator.h"

/// Parameters of controllers. A controller has those that its figure needs.
namespace AnimationConstants
{

// ---- Triggers

constexpr std::int32_t animTR_Death = Animator::HashOf("trDeath");
// The hash is worked out at compile time from the quoted text alone, so that text must match the
// parameter's name in the controller. A constant can be renamed without harm, but another text
// means another parameter, and the compiler can't tell that no controller has it.
constexpr std::int32_t animTR_DeathInstant = Animator::HashOf("trDeathInstant");
constexpr std::int32_t animTR_DeathStop = Animator::HashOf("trDeathStop");
// Sent by ExtendedIdleSMB together with "extendedIdleType", which says which of the variations is
// meant.
constexpr std::int32_t animTR_ExtendedIdle = Animator::HashOf("trExtendedIdle");
constexpr std::int32_t animTR_WalkInIdle = Animator::HashOf("trWalkInIdle");
constexpr std::int32_t animTR_Action = Animator::HashOf("trAction");
constexpr std::int32_t animTR_Reload = Animator::HashOf("trReload");
constexpr std::int32_t animTR_SetState = Animator::HashOf("trSetState");
constexpr std::int32_t animTR_Cutscene = Animator::HashOf("trCutscene");
constexpr std::int32_t animTR_Cutscene_Outro = Animator::HashOf("trCutsceneOutro");
constexpr std::int32_t animTR_KillPlayer = Animator::HashOf("trKillPlayer");
// Has the number "runExtra" beside it, under anim_RunExtra. The two hashes differ, so the
// trigger's constant can't stand in for the number's.
constexpr std::int32_t animTR_RunExtra = Animator::HashOf("trRunExtra");
constexpr std::int32_t animTR_AwakeReact = Animator::HashOf("trAwakeReact");
constexpr std::int32_t animTR_InterruptReload = Animator::HashOf("trInterruptReload");
constexpr std::int32_t animTR_ImmediateRun = Animator::HashOf("trImmediateRun");
constexpr std::int32_t animTR_SetOff = Animator::HashOf("trSetOff");
constexpr std::int32_t animTR_Breach = Animator::HashOf("trBreach");
constexpr std::int32_t animTR_BreachContinue = Animator::HashOf("trBreachContinue");
constexpr std::int32_t animTR_BreachReact = Animator::HashOf("trBreachReact");
constexpr std::int32_t animTR_Attack = Animator::HashOf("trAttack");
constexpr std::int32_t animTR_AttackRanged = Animator::HashOf("trAttackRanged");
constexpr std::int32_t animTR_Throw = Animator::HashOf("trThrow");
constexpr std::int32_t animTR_Aim = Animator::HashOf("trAim");
constexpr std::int32_t animTR_FlyLaunch = Animator::HashOf("trFlyLaunch");
constexpr std::int32_t animTR_FlyLaunchImmediate = Animator::HashOf("trFlyLaunchImmediate");
constexpr std::int32_t animTR_HitAnim = Animator::HashOf("trHit");
constexpr std::int32_t animTR_Spawn = Animator::HashOf("trSpawn");
constexpr std::int32_t animTR_StartActive = Animator::HashOf("trStartActive");
constexpr std::int32_t animTR_SpawnWait = Animator::HashOf("trSpawnWithWait");
constexpr std::int32_t animTR_React = Animator::HashOf("trReact");
// ActivateDeathEffect sets this only after "deathEffectType" is written, so that the controller
// finds the right number when it follows the trigger.
constexpr std::int32_t animTR_ActivateDeathAnimEffect = Animator::HashOf("trActivateDeathAnimEffect");
// Is held and taken back like a flag: ActivateDeathEffect sets it from the start, PauseAtDeathEnd
// clears it so that the end has to wait, and ProceedToDeathEnd sets it again.
constexpr std::int32_t animTR_ActivateDeathEnd = Animator::HashOf("trDeathEnd");
// This and the next are triggers in spite of their animVAR_ prefix. The section and the "tr" of
// the text tell the kind, not the constant's name.
constexpr std::int32_t animVAR_TeleportOut = Animator::HashOf("trTeleportOut");
constexpr std::int32_t animVAR_TeleportIn = Animator::HashOf("trTeleportIn");
constexpr std::int32_t animTR_ActivateVulnerableHit = Animator::HashOf("trVulnerableHit");

// ---- Flags

constexpr std::int32_t animVAR_okToDoExtendedIdle = Animator::HashOf("okToDoExtendedIdle");
constexpr std::int32_t animVAR_UsePanicRun = Animator::HashOf("usePanicRun");
constexpr std::int32_t animVAR_CanMove = Animator::HashOf("canMove");
constexpr std::int32_t animVAR_UseAnimCanMove = Animator::HashOf("useAnimCanMove");
constexpr std::int32_t animVAR_IsCrouchAnim = Animator::HashOf("isCrouchAnim");
constexpr std::int32_t animVAR_UseStopAnims = Animator::HashOf("useStopAnims");
constexpr std::int32_t animVAR_AnimShowLegs = Animator::HashOf("animShowLegs");
constexpr std::int32_t animVAR_AnimMainCamera = Animator::HashOf("animMainCamera");
constexpr std::int32_t animVAR_AnimUI_IK = Animator::HashOf("animUI_IK");
constexpr std::int32_t animVAR_FlyActive = Animator::HashOf("flyActive");
// AnimHitSMB holds it for as long as its state lasts, so while it is set a further hit doesn't
// start the animation again.
constexpr std::int32_t animVAR_inHitAnim = Animator::HashOf("inHitAnim");
constexpr std::int32_t animVAR_CoverReload = Animator::HashOf("coverReload");
constexpr std::int32_t animVAR_StrafeMode = Animator::HashOf("strafeMode");
constexpr std::int32_t animVAR_OKToFire = Animator::HashOf("okToFire");
constexpr std::int32_t animVAR_AllowAimMovement = Animator::HashOf("allowAimMovement");
constexpr std::int32_t animVAR_RunAndGun = Animator::HashOf("runAndGun");
constexpr std::int32_t animVAR_PreventUpperBody = Animator::HashOf("preventUpperBody");
constexpr std::int32_t animVAR_HasShield = Animator::HashOf("hasShield");
constexpr std::int32_t animVAR_LoopAction = Animator::HashOf("loopAction");
// Differs from the text of the next constant by its capital letter alone. Each belongs to
// controllers that spell it so, and the two constants shouldn't be merged.
constexpr std::int32_t animVAR_propActivae = Animator::HashOf("Active");
constexpr std::int32_t animVAR_GatBotActive = Animator::HashOf("active");
// Listed with the flags though its prefix and text are those of a trigger.
constexpr std::int32_t animTR_propDestroy = Animator::HashOf("trDestroy");
// "bFire" is the flag, while "trFire" further down is a trigger under animTR_WeaponFire. Take care
// which of them a weapon's controller has.
constexpr std::int32_t animVAR_WeaponFire = Animator::HashOf("bFire");
constexpr std::int32_t animVAR_WeaponReload = Animator::HashOf("bReloading");
// Another parameter than "supercharge", which AnimPlayerFireSMB lets "blendSupercharge" follow.
constexpr std::int32_t animVAR_WeaponSupercharge = Animator::HashOf("bSuperCharged");
// A note from one step of a death to a later one: DAC_RemoveEnemy sets it, DAC_DoGenericResets
// reads it, removes the brain and clears it. ActivateDeathEffect clears it too, so that no death
// begins with the note of the last.
constexpr std::int32_t animVAR_RemoveInPostDeath = Animator::HashOf("removeInPostDeath");
constexpr std::int32_t animVAR_HasTarget = Animator::HashOf("hasTarget");
constexpr std::int32_t animVAR_Summon = Animator::HashOf("bSummon");
constexpr std::int32_t animVAR_Summon2 = Animator::HashOf("bSummon2");
constexpr std::int32_t animVAR_SummonAttack = Animator::HashOf("bSummonAttack");
constexpr std::int32_t animVAR_Teleporting = Animator::HashOf("teleporting");
constexpr std::int32_t animVAR_EtherealActive = Animator::HashOf("etherealActive");

// ---- Numbers

constexpr std::int32_t anim_CutsceneNormalisedTime = Animator::HashOf("cutsceneNormalisedTime");
// Goes with trExtendedIdle. "extendedIdleDepth" below is a different parameter, in spite of the
// likeness.
constexpr std::int32_t animVAR_ExtendedIdleType = Animator::HashOf("extendedIdleType");
constexpr std::int32_t animVAR_DirLR = Animator::HashOf("moveLR");
constexpr std::int32_t animVAR_DirFB = Animator::HashOf("moveFB");
constexpr std::int32_t animVAR_StartStopAngle = Animator::HashOf("startStopAngle");
constexpr std::int32_t animVAR_BlendTo = Animator::HashOf("blendToTarget");
constexpr std::int32_t animVAR_AbseilBlend = Animator::HashOf("abseilBlend");
constexpr std::int32_t animVAR_AwakeTurn = Animator::HashOf("awakeTurn");
// Not the same as "turnMult" of animVAR_TurnMult or "inPlaceTurnMult" of
// animVAR_InPlaceTurnMultiplier. These are three parameters with three hashes, and a value written
// to one doesn't reach the others.
constexpr std::int32_t animVAR_TurnMultiplier = Animator::HashOf("turnMultiplier");
constexpr std::int32_t animVAR_DistanceToTarget = Animator::HashOf("distanceToTarget");
constexpr std::int32_t animVAR_SetOffAngle = Animator::HashOf("setOffAngle");
constexpr std::int32_t animVAR_stopAnimBlend = Animator::HashOf("stopAnimBlend");
// AnimatorMovement multiplies the way of the clips by this before the brain gets it. A value of 0
// or less counts as 1, so 0 doesn't hold a figure in its place.
constexpr std::int32_t animVAR_MoveScale = Animator::HashOf("moveScale");
constexpr std::int32_t animVAR_MoveBlend = Animator::HashOf("moveBlend");
// Separate from "animMotionType", which animVAR_MotionType names further down.
constexpr std::int32_t animVAR_TriggerMotionType = Animator::HashOf("animTriggerMotionType");
constexpr std::int32_t animVAR_WalkSprint = Animator::HashOf("walkSprint");
constexpr std::int32_t anim_RunExtra = Animator::HashOf("runExtra");
constexpr std::int32_t animVAR_FootstepCurve = Animator::HashOf("FootstepCurve");
// Read the text with care: "CurveAimWeight" is one parameter and "aimWeight" of animVAR_AimWeight
// another.
constexpr std::int32_t animVAR_CurveAimWeight = Animator::HashOf("CurveAimWeight");
constexpr std::int32_t animVAR_BlendIdleMove = Animator::HashOf("blendIdleMove");
constexpr std::int32_t animVAR_BlendIdleMoveUpperbody = Animator::HashOf("blendIdleMoveUpperbody");
constexpr std::int32_t animVAR_BlendArmsDown = Animator::HashOf("blendArmsDown");
constexpr std::int32_t animVAR_BlendMoveAndFire = Animator::HashOf("blendMoveAndFire");
constexpr std::int32_t animVAR_BlendWalkRun = Animator::HashOf("blendWalkRun");
// For states with updateIKWeight, AnimPlayerActionSMB takes from this how far the hands are drawn
// to their weapons.
constexpr std::int32_t animVAR_AnimIKWeight = Animator::HashOf("animControlledIKWeight");
constexpr std::int32_t animVAR_ClampToFloor = Animator::HashOf("clampToFloor");
constexpr std::int32_t animVAR_WalkOrRun = Animator::HashOf("walkOrRun");
// AnimMeleeSMB picks one of its numberOfAttackVariations blows by this.
constexpr std::int32_t animVAR_AttackDepth = Animator::HashOf("attackDepth");
constexpr std::int32_t animVAR_WalkMix = Animator::HashOf("blendWalkMix");
constexpr std::int32_t animVAR_ExtendedIdleDepth = Animator::HashOf("extendedIdleDepth");
constexpr std::int32_t animVAR_HitLowHigh = Animator::HashOf("hitLowHigh");
constexpr std::int32_t animVAR_HitDirection = Animator::HashOf("hitDirection");
constexpr std::int32_t animVAR_zombieWalkH = Animator::HashOf("zombieWalkH");
constexpr std::int32_t animVAR_zombieWalkV = Animator::HashOf("zombieWalkV");
constexpr std::int32_t animVAR_LeapVerticalSpeed = Animator::HashOf("verticalSpeed");
constexpr std::int32_t animVAR_Alerted = Animator::HashOf("alerted");
constexpr std::int32_t animVAR_BreachType = Animator::HashOf("breachType");
constexpr std::int32_t animVAR_SpawnType = Animator::HashOf("spawnType");
constexpr std::int32_t animVAR_LeftRight = Animator::HashOf("leftRight");
// Holds seconds when the state of AnimIdleTimerSMB is entered. With 2 in it, it turns negative
// after two seconds, so its sign tells whether the wait is over.
constexpr std::int32_t animVAR_StopDelay = Animator::HashOf("stopDelay");
constexpr std::int32_t animVAR_Standing = Animator::HashOf("stoodUp");
constexpr std::int32_t animVAR_AimWeight = Animator::HashOf("aimWeight");
constexpr std::int32_t animVAR_TurnMult = Animator::HashOf("turnMult");
constexpr std::int32_t animVAR_AimHide = Animator::HashOf("aimHide");
constexpr std::int32_t animVAR_UIWalkInStagger = Animator::HashOf("walkInStagger");
// A number by its section, although the constant's name speaks of a bool. The same goes for
// "isVulnerable" two lines below.
constexpr std::int32_t animVAR_SpecialBool1 = Animator::HashOf("specialOnOff1");
constexpr std::int32_t animVAR_SkinSwapIndex = Animator::HashOf("skinSwapIndex");
constexpr std::int32_t animVAR_isVulnerable = Animator::HashOf("isVulnerable");

// ---- Whole numbers

constexpr std::int32_t animActionType = Animator::HashOf("animActionType");
constexpr std::int32_t animVAR_JumpIdle = Animator::HashOf("jumpIdle");
constexpr std::int32_t animVAR_zombieMoveType = Animator::HashOf("zombieMoveType");
constexpr std::int32_t animVAR_Cutscene_Index = Animator::HashOf("cutsceneAnimIndex");
constexpr std::int32_t animVAR_SuccessState = Animator::HashOf("successState");
// Takes the pose values from the end of this namespace, such as 1 for poseMG0 or 21 for
// poseUA_Hero2. They have gaps, as after 2 comes 4, so they can't be counted through.
constexpr std::int32_t animVAR_poseSelect = Animator::HashOf("poseSelect");
// Chooses the death effect. It has to be written before trActivateDeathAnimEffect is set.
constexpr std::int32_t animVAR_VFXDeathEffectType = Animator::HashOf("deathEffectType");
constexpr std::int32_t animVAR_LandType = Animator::HashOf("landType");

// ---- A number for some, a whole one for others

constexpr std::int32_t animVAR_MotionType = Animator::HashOf("animMotionType");
// DAC_TriggerCharacterDeathAnim writes it as a float, just before it sends trDeath.
constexpr std::int32_t animVAR_DeathType = Animator::HashOf("deathType");

// ---- Only controllers know these

constexpr std::int32_t animTR_WalkInIdleOnly = Animator::HashOf("trWalkInIdleOnly");
constexpr std::int32_t animTR_Reset = Animator::HashOf("trJustSpawned");
constexpr std::int32_t animVAR_InPlaceTurnMultiplier = Animator::HashOf("inPlaceTurnMult");
constexpr std::int32_t animVAR_HasStopAnims = Animator::HashOf("hasStopAnims");
constexpr std::int32_t animTR_LeapEnter = Animator::HashOf("trLeapEnter");
constexpr std::int32_t animTR_LeapExit = Animator::HashOf("trLeapExit");
// "leapExit" and the trigger "trLeapExit" above are two parameters, told apart only by the prefix
// in the text.
constexpr std::int32_t animVAR_LeapExit = Animator::HashOf("leapExit");
constexpr std::int32_t animVAR_inLeap = Animator::HashOf("inLeap");
constexpr std::int32_t animTR_WeaponFire = Animator::HashOf("trFire");
// Has the same text as animTR_ResetProp, so both constants have the same value. They can't both be
// cases of one switch, and a change of one text leaves the other constant behind.
constexpr std::int32_t animTR_ResetAnimatorDeath = Animator::HashOf("trReset");
constexpr std::int32_t animTR_ResetProp = Animator::HashOf("trReset");
constexpr std::int32_t animVAR_TeleportBuildUp = Animator::HashOf("trTeleportBuildUp");

// ---- Other names

constexpr std::string_view animState_CardIdle = "CardIdle"; ///< the state of figures that stand on cards

/// Values of animVAR_poseSelect, for figures beside missions.
constexpr std::int32_t poseMG0 = 1, poseMG1 = 2, poseHG0 = 4, poseNPC0 = 7, poseNPC1 = 8, poseKM0 = 10, poseRM0 = 13, poseRL0 = 14,
                       poseUA0 = 15, poseUA_Hero1 = 20, poseUA_Hero2 = 21;

} // namespace AnimationConstants
