/*
 * Runs a robot gun that sleeps until the player shoots at it. ActionProcessHit cancels the damage
 * and calls ActivateMe; BrainUpdate counts the time awake and calls DeActivateMe when it is over.
 * In between the inherited action aims and attacks, animation events raise and lower OKToFire, and
 * the weapon calls GatBotWeaponFire back after firing to point the muzzle and light the laser. The
 * activated flag steers nearly all of this, and WakesNoMore decides whether another waking is
 * allowed.
 */
#include "ai/combat/AIAction_GatBot.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Callback.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/looks/MuzzleFlash.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_GatBot> registration("gatbot");

constexpr const char* spinSound = "Wpn/GatBot_Spin_Loop";

void Show(SceneObject* object, bool isShown)
{
    if (object)
        object->SetActive(isShown);
}

} // namespace

// ---- Its life

void AIAction_GatBot::InitialiseAction()
{
    AIAction_AimAndFire::InitialiseAction();
    activationCount = 0;
    activationTimer = 0;
    targetCharOnly = doArcAndDistanceChecks = true;
    OwnerBrain().hasHitAction = true; // Or no shot would wake it.
}

void AIAction_GatBot::PostWeaponAdd()
{
    AIAction_AimAndFire::PostWeaponAdd();
    AIBrain& brain = OwnerBrain();
    muzzleFlash = Helper::FindInChildren<MuzzleFlashController>(&brain, "GatBotMuzzleFlash");
    laserSight = Helper::FindInChildren(&brain, "EnemyLaserSight");
    deadEffects = Helper::FindInChildren(&brain, "DeadEffects");
    awakeEffects = Helper::FindInChildren(&brain, "ActivationEffects");
    head = Helper::FindInChildren(&brain, "Head_Lower");
    // Hidden until waking, firing or the last shutdown shows them. A part that wasn't found is
    // null, which Show accepts.
    for (SceneObject* object : {laserSight.Get(), deadEffects.Get(), awakeEffects.Get()})
        Show(object, false);
    // Lets go of the weapon bound before, so that a second call doesn't leave the handler bound
    // twice.
    IgnoreWeapon();
    if (WeaponController* weapon = brain.GetWeapon())
        SetUpWeapon(*weapon);
    SetOKToFire(false);
    if (Animator* animator = brain.OwnerAnim())
        animator->SetFlag(Names::animVAR_okToDoExtendedIdle, true);
    // ActionProcessHit already cancels the damage of hits; with this much health, other losses
    // hardly count either.
    constexpr float endless = std::numeric_limits<float>::max();
    brain.SetFullHealth(endless, endless);
    // Set after the base call, so whatever these fields held before is overruled.
    range = 10;
    instantReload = true;
    forceFaceSpeed = 0;
    doAimingAdjust = false;
}

void AIAction_GatBot::SetUpWeapon(WeaponController& weapon)
{
    weapon.onPostFireEvent.Add(Bind<&AIAction_GatBot::GatBotWeaponFire>(this));
    // Remembered so that IgnoreWeapon unbinds from this very weapon, even if the brain holds
    // another by then.
    firingWeapon = &weapon;
    weapon.ownerType = WeaponOwner::Gatbot;
    weapon.aff = false;
    if (muzzleFlash) {
        Transform& place = weapon.GetTransform();
        // As a child of the flash, the weapon turns with it when GatBotWeaponFire turns the flash.
        place.SetParent(&muzzleFlash->GetTransform());
        place.SetLocalPosition({});
        place.SetLocalRotation(Quaternion::identity);
    }
    const MissionInstance* mission = MissionManager::Current();
    if (!mission || !weapon.GetWeaponStats())
        return;
    // The damage goes into a copy, so others that use the same stats keep theirs. It grows with
    // the mission's enemy health: an hpp of 0.5 and a health of 200 make 100 per shot.
    const auto stats = std::make_shared<WeaponStats>(*weapon.GetWeaponStats());
    const MissionVariables& variables = mission->GetMissionData()->resolvedMissionVariables;
    stats->shotDamage = hpp * static_cast<float>(variables.Var(MissionVariables::enemyHealth));
    weapon.SetWeaponStats(stats);
}

void AIAction_GatBot::PostCharacterSetup()
{
    AIAction_AimAndFire::PostCharacterSetup();
    SceneObject& object = OwnerBrain().GetSceneObject();
    Helper::SetLayer(object, Layers::Default, true);
    // Looked up apart from the brain's own animator: GatBotActive goes to this one, while the
    // flags for firing, idling and having a target go to the other.
    animControllerGB = object.GetComponentInChildren<Animator>(true);
}

void AIAction_GatBot::PostAnimSetup()
{
    AIAction_AimAndFire::PostAnimSetup();
    // Asks WakesNoMore again, so that a bot that is finished doesn't get its idling back with a
    // new animation setup.
    OwnerBrain().OwnerAnim()->SetFlag(Names::animVAR_okToDoExtendedIdle, !WakesNoMore());
}

void AIAction_GatBot::OnRemove()
{
    // The handler is bound to this object, so it has to be gone before the object is.
    IgnoreWeapon();
    AIAction_AimAndFire::OnRemove();
}

void AIAction_GatBot::OnPoolObjectDestroy()
{
    IgnoreWeapon();
    // The loop is stopped here because this path doesn't pass through DeActivateMe.
    Sound::Stop(spinSound, &OwnerBrain().GetSceneObject());
    AIAction_AimAndFire::OnPoolObjectDestroy();
}

void AIAction_GatBot::IgnoreWeapon()
{
    // The field is emptied as it is read, so a repeated call finds null and does nothing.
    if (WeaponController* weapon = std::exchange(firingWeapon, nullptr))
        weapon->onPostFireEvent.Remove(Bind<&AIAction_GatBot::GatBotWeaponFire>(this));
}

// ---- Awake and asleep

bool AIAction_GatBot::ActionProcessHit(HitInfo& hit)
{
    hit.cancelDamage = true;
    // Damage is cancelled for any hit that comes here, but it takes a normal one from the player
    // to wake the bot.
    if (hit.IsHitTestTypeNormal() && hit.AttackerIsPlayer())
        ActivateMe();
    return true;
}

void AIAction_GatBot::ActivateMe()
{
    // A hit while it is awake changes nothing: the timer isn't set back, so shooting at it doesn't
    // keep it up longer.
    if (activated || WakesNoMore())
        return;
    activated = true;
    activationTimer = 0;
    Sound::Play(spinSound, &OwnerBrain().GetSceneObject());
    Show(awakeEffects, true);
    if (!animControllerGB)
        return;
    animControllerGB->SetFlag(Names::animVAR_GatBotActive, true);
    ++activationCount;
    GetNextHeadScan(-1);
}

void AIAction_GatBot::DeActivateMe()
{
    if (!activated)
        return;
    activated = false;
    AIBrain& brain = OwnerBrain();
    Sound::Stop(spinSound, &brain.GetSceneObject());
    Sound::Play("Wpn/GatBot_Spin_Release", &brain.GetSceneObject());
    if (WeaponController* weapon = brain.GetWeapon())
        weapon->StopFiring(true);
    // Lowered here, without waiting for a stopfiring event from the clip.
    SetOKToFire(false);
    // Zero sends the head to the front. BrainUpdate goes on calling TurnHead during sleep, which
    // is how it gets there.
    GetNextHeadScan(0);
    Show(awakeEffects, false);
    Show(laserSight, false);
    if (!animControllerGB)
        return;
    animControllerGB->SetFlag(Names::animVAR_GatBotActive, false);
    // What follows belongs to the last shutdown; a bot that can wake again keeps its idling.
    if (!WakesNoMore())
        return;
    Show(deadEffects, true);
    if (Animator* animator = brain.OwnerAnim())
        animator->SetFlag(Names::animVAR_okToDoExtendedIdle, false);
}

void AIAction_GatBot::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    // A startfiring that arrives after the bot has fallen asleep gives false, so a clip still
    // playing can't let it fire. The other event gives false in either state.
    if (event == "startfiring" || event == "stopfiring")
        SetOKToFire(activated && event == "startfiring");
}

void AIAction_GatBot::SetOKToFire(bool isOK)
{
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetFlag(Names::animVAR_OKToFire, isOK);
}

// ---- Its frame

int AIAction_GatBot::EvaluateWeight()
{
    if (!activated)
        return Evaluation(ActionWeights::INACTIVE, "ASLEEP");
    const int weight = AIAction_AimAndFire::EvaluateWeight();
    // Replaces whatever the base call left here, so an awake bot counts as having aimed.
    aimResult = true;
    return weight;
}

void AIAction_GatBot::BrainUpdate()
{
    AIAction_AimAndFire::BrainUpdate();
    TurnHead();
    if (activated) {
        Show(laserSight, laserSightTimer > 0);
        laserSightTimer = std::max(laserSightTimer - Time::delta, 0.f);
        activationTimer += Time::delta;
        if (activationTimer > activationTime)
            DeActivateMe();
    }
    // Asked again because DeActivateMe may just have run. A timer that isn't above zero stays as
    // it is, and no new target is forced.
    if (activated && retargetTimer > 0) {
        retargetTimer -= Time::delta;
        if (retargetTimer <= 0) {
            retargetTimer = Rand::RandomFloat(retargetMin, retargetMax);
            ForceRetarget();
        }
    }
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetFlag(Names::animVAR_HasTarget, targetTransform);
}

void AIAction_GatBot::GetNextHeadScan(float forcedAngle)
{
    headScanTimer = Rand::RandomFloat(headScanMin, headScanMax);
    const float swing = Rand::RandomFloat(90, 180);
    // Adds to the former goal, so the numbers can pass 360: from 300, a swing of 120 leads to 420.
    // TurnHead copes, as it works with the difference between the angles.
    headScanTargetAngle += Rand::RandomInt(0, 100) > 49 ? swing : -swing;
    // Zero or more replaces the random goal; a negative number keeps it.
    if (forcedAngle >= 0)
        headScanTargetAngle = forcedAngle;
    // SmoothDamp keeps its speed in this field, so the new swing starts from rest.
    headScanAngleAcc = 0;
}

/// Asleep, it only turns back to the front.
void AIAction_GatBot::TurnHead()
{
    using namespace Zub::Math;
    if (activated && headScanTimer > 0) {
        headScanTimer -= Time::delta;
        if (headScanTimer <= 0)
            GetNextHeadScan(-1);
    }
    // The goal is the present angle plus the way to it, so the head takes the short way round:
    // from 170 to -170 it heads for 190, and doesn't turn back by 340.
    const float way = RadToDeg(AngleDiff(DegToRad(currentHeadScanAngle), DegToRad(headScanTargetAngle)));
    currentHeadScanAngle = SmoothDamp(currentHeadScanAngle, currentHeadScanAngle + way, headScanAngleAcc, scanTime, Time::delta);
    if (head)
        head->GetTransform().SetLocalRotation(Quaternion::Euler(0, currentHeadScanAngle, 0));
}

void AIAction_GatBot::GatBotWeaponFire(int /*shotsFired*/, WeaponController& weapon)
{
    const Transform* target = targetTransform;
    // Without a target there is neither laser nor flash, and the weapon keeps its direction.
    if (!target)
        return;
    laserSightTimer = laserOnTime;
    if (muzzleFlash) {
        // The height is left out, so the flash turns but doesn't tilt.
        const Vector3 way = Zub::Math::XZ(target->GetPosition() - OwnerBrain().GetTransform().GetPosition());
        muzzleFlash->GetTransform().SetRotation(Quaternion::LookRotation(way));
        muzzleFlash->Flash(0.1f);
    }
    // Comes after the flash has turned, since the weapon may hang from it and would be swung off
    // its aim. Unlike the flash, it also points up or down at the target.
    weapon.GetTransform().LookAt(target->GetPosition());
}

std::string AIAction_GatBot::ActionStatus()
{
    return fmt::format("{}\nAwake: {}, for {:.1f} s, time {} of {}", AIAction_AimAndFire::ActionStatus(), activated, activationTimer,
                       activationCount, maxActivations);
}

#include "ai/combat/AIAction_GatBot.described.h"
