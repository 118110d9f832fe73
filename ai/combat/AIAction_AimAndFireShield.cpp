/*
 * Alternates an armed character between hiding and firing, driven by one countdown: while
 * hideDelay is above zero he hides, and once it has run out the inherited aim-and-fire update
 * takes over. A reload can draw a new delay, which sends him back down. The shield runs beside
 * this: PostCharacterSetup hangs it on his hand, and DropShield hands it over to physics, either
 * on his death from EvaluateWeight or through the public overload that takes a hit. Both sides
 * read rbShield, propObject and the HasShield flag of the animator to know whether he still holds
 * one.
 */
#include "ai/combat/AIAction_AimAndFireShield.h"

#include "ai/brain/AIBrain.h"
#include "ai/hits/ShieldDestruction.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "core/SceneManager.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Rigidbody.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "world/characters/CharController.h"
#include "world/characters/EnemyManager.h"
#include "world/characters/Props.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_AimAndFireShield> registration("aimandfireshield");

} // namespace

// ---- Its life

void AIAction_AimAndFireShield::InitialiseAction()
{
    AIAction_AimAndFire::InitialiseAction();
    hideDelay = 0;
    if (!reloadOnHide)
        GetNewDelay();
}

void AIAction_AimAndFireShield::GetNewDelay()
{
    hideDelay = Rand::RandomFloat(hideDelayMin, hideDelayMax);
}

void AIAction_AimAndFireShield::PostCharacterSetup()
{
    // A prop already held means that the setup is done, so a second call neither spawns another
    // shield nor repeats the base setup.
    if (propObject)
        return;
    AIAction_AimAndFire::PostCharacterSetup();
    if (const auto& spawn = OwnerBrain().MarkUpSpawner())
        for (const std::string& id : spawn->GetEnemyEquipmentList())
            if (SceneObject* prop = EnemyManager::Instance()->InstantiateProp(id, true))
                TakeShield(*prop);
    // The first clip gets its random size here and doesn't wait for a reload.
    if (HasClipRange())
        FillClip();
}

void AIAction_AimAndFireShield::TakeShield(SceneObject& prop)
{
    AIBrain& brain = OwnerBrain();
    CharController* figure = brain.OwnerChar();
    // Without a figure or that bone the prop hangs from the brain's own transform. The zero offset
    // then puts its origin exactly on whichever parent it got.
    Transform* hand = figure ? figure->GetAnimBone(AnimBoneID::LeftProp) : nullptr;
    Transform& place = prop.GetTransform();
    place.SetParent(hand ? hand : &brain.GetTransform(), false);
    place.SetLocalPosition({});
    place.SetLocalRotation(Quaternion::identity);
    brain.RegisterPropObject(prop);
    auto* body = prop.GetComponentInChildren<Rigidbody>(true);
    // Such a prop stays on the hand and registered with the brain, but the shield's fields are
    // left as they were.
    if (!body) // It carries something else.
        return;
    propObject = &prop;
    rbShield = body;
    // Kinematic while held, so that physics doesn't pull it off the hand. PostAnimSetup reads this
    // same state to tell a held shield from a dropped one.
    rbShield->SetIsKinematic(true);
    if (Animator* animator = brain.OwnerAnim())
        animator->SetFlag(Names::animVAR_HasShield, true);
    tracker = prop.GetComponentInChildren<PropBoneTracker>(true);
    if (tracker) {
        // Follows what the prop hangs from, hand or brain, until DropShield stops it.
        tracker->trackerTransform = place.GetParent();
        tracker->track = true;
        Zub::SceneManager::AddToPartition(prop, PartitionID::Spawned);
    }
    shieldDestruction = prop.GetComponentInChildren<ShieldDestruction>(true);
    // An invulnerable shield simply gets the largest float as its health. Otherwise a holder with
    // 100 health and a multiplier of 1.5 has a shield of 150.
    if (shieldDestruction)
        shieldDestruction->InitialiseShield(
            shieldInvulnerable ? std::numeric_limits<float>::max() : brain.MaxHealth() * shieldHealthMultiplier, &brain, this, 0);
}

void AIAction_AimAndFireShield::PostAnimSetup()
{
    AIAction_AimAndFire::PostAnimSetup();
    if (rbShield && rbShield->GetIsKinematic()) // It is still in his hand.
        OwnerBrain().OwnerAnim()->SetFlag(Names::animVAR_HasShield, true);
}

// ---- Its frame

int AIAction_AimAndFireShield::EvaluateWeight()
{
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead()) {
        const Animator* animator = brain.OwnerAnim();
        // A shield that was shot away earlier has its flag down already and stays where it lies.
        // Without an animator there is no flag to read, and the prop alone decides.
        if (propObject && (!animator || animator->GetFlag(Names::animVAR_HasShield))) {
            brain.DeRegisterPropObject(*propObject);
            DropShield();
            // Cleared after the drop, because DropShield gives up without a prop and would leave
            // the body kinematic. Once it is null, later evaluations of the dead man skip this
            // block.
            propObject = nullptr;
        }
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    }
    // Tested before the alert blend, so a calm man can hide too. With useHide off he is inactive
    // until he is alert, whatever is left of the delay.
    if (useHide && hideDelay > 0)
        return Evaluation(ActionWeights::BACKGROUND, "HIDES");
    if (!UpdateAlertBlend())
        return Evaluation(ActionWeights::INACTIVE, "CALM");
    return Evaluation(ActionWeights::BACKGROUND, "NOT Hiding");
}

void AIAction_AimAndFireShield::BrainAwakeUpdate()
{
    AIBrain& brain = OwnerBrain();
    if (brain.IsDead())
        return;
    constexpr float share = 0.3f, framesPerSecond = 60; // It comes nearer by that share in each frame.
    const bool isHiding = hideDelay > 0;
    // The last argument is the frame time in sixtieths of a second, so a frame at 30 per second
    // counts as two steps and the speed doesn't hang on the frame rate.
    hideBlend = Zub::Math::Interp(hideBlend, isHiding ? 1.f : 0.f, share, framesPerSecond * Time::delta);
    if (Animator* animator = brain.OwnerAnim()) {
        // The two weights add up to 1: at a blend of 0.3 he aims with 0.7. Coming up from 1 at 60
        // frames per second, the blend is near 0.04 after nine steps, and then he may fire.
        animator->SetNumber(Names::animVAR_AimWeight, 1 - hideBlend);
        animator->SetFlag(Names::animVAR_OKToFire, hideBlend < 0.05f);
        animator->SetNumber(Names::animVAR_AimHide, hideBlend);
    }
    const bool isEmpty = brain.GetShotsLeft() <= 0;
    // The clip is filled within this frame, and the return skips both the base update and the
    // countdown. If a clip range made DoReload draw a delay, hiding begins with the next frame.
    if (reloadOnHide && isEmpty) {
        DoReload();
        burstDelay = 0.1f;
        return;
    }
    if (isHiding && isEmpty && !IsReloading())
        BeginReload();
    // An empty clip holds the countdown still: he stays down while the base update sees to the
    // reload, and the seconds run on once there are shots again.
    if (!isHiding || isEmpty)
        return AIAction_AimAndFire::BrainAwakeUpdate();
    hideDelay -= Time::delta;
    if (IsReloading())
        DoReload();
    if (HasBrain())
        DoAttack();
}

// ---- It reloads

void AIAction_AimAndFireShield::FillClip()
{
    // A maximum below the minimum is raised to it, so 8 and 5 become 8 and 8. Without a range, -1
    // is passed in place of a count.
    OwnerBrain().ReloadWeapon(HasClipRange() ? Rand::RandomInt(clipMin, std::max(clipMin, clipMax)) : -1);
}

void AIAction_AimAndFireShield::DoReload()
{
    if (HasClipRange() || reloadOnHide) {
        FillClip();
        StopReloading();
        // With reloadOnHide alone the clip is filled and he stays up, as no delay is drawn.
        if (HasClipRange())
            GetNewDelay();
        return;
    }
    AIAction_AimAndFire::DoReload();
    // Asks for the brain again after the base call. A delay that still runs is not replaced, and a
    // clip that has shots sends nobody into hiding.
    if (HasBrain() && hideDelay <= 0 && OwnerBrain().GetShotsLeft() <= 0)
        GetNewDelay();
}

// ---- It loses the shield

bool AIAction_AimAndFireShield::DropShield()
{
    if (!rbShield)
        return false;
    const Transform& place = rbShield->GetTransform();
    // There is no shot to take the values from, so they are drawn: a point up to 0.25 off the
    // centre of mass along each of two axes, which makes the shield tumble, and a rough direction.
    // The other overload normalises that direction, so just the proportions of its parts count.
    const auto draw = [](float reach) { return Rand::RandomFastFloat(-reach, reach); };
    const Vector3 point = rbShield->GetWorldCenterOfMass() + place.GetForward() * draw(0.25f) + place.GetRight() * draw(0.25f);
    const Vector3 direction =
        Vector3::up * Rand::RandomFastFloat(0, 0.2f) + place.GetForward() * draw(0.1f) + place.GetRight() * draw(0.1f);
    return DropShield(point, direction, 0, false);
}

bool AIAction_AimAndFireShield::DropShield(Vector3 vHitPos, Vector3 vHitDir, float forwardThrust, bool dropByDestroyed)
{
    // Refused before anything has changed. A drop for another reason, such as his death, still
    // goes through with a multiplier of 0.
    if (dropByDestroyed && shieldHealthMultiplier <= 0)
        return false;
    if (shieldDestruction) {
        shieldDestruction->MeshColliderEnable(false);
        shieldDestruction->HandleDropped();
    }
    if (Animator* animator = HasBrain() ? OwnerBrain().OwnerAnim() : nullptr)
        animator->SetFlag(Names::animVAR_HasShield, false);
    if (!propObject)
        return false;
    Zub::SceneManager::AddToPartition(*propObject, PartitionID::Spawned);
    if (!rbShield)
        return false;
    constexpr float mass = 0.05f; // In kilograms.
    // Must come before the push, since a kinematic body ignores forces.
    rbShield->SetIsKinematic(false);
    rbShield->SetMass(mass);
    // An impulse of 0.1 to 0.3 on a mass of 0.05 gives 2 to 6 metres per second, before
    // forwardThrust is added.
    const Vector3 push = Normalize(vHitDir) * Rand::RandomFastFloat(0.1f, 0.3f) + rbShield->GetTransform().GetForward() * forwardThrust;
    rbShield->AddForceAtPosition(push, vHitPos, ForceMode::Impulse); // Which also turns it.
    if (tracker)
        tracker->StopTracking();
    return true;
}

std::string AIAction_AimAndFireShield::ActionStatus()
{
    return fmt::format("{}\nHides for {:.1f} s, {:.2f}\nClips from {} to {}\nShield: {}", AIAction_AimAndFire::ActionStatus(), hideDelay,
                       hideBlend, clipMin, clipMax, shieldDestruction ? fmt::format("{}", shieldDestruction->GetHealth()) : "none");
}

#include "ai/combat/AIAction_AimAndFireShield.described.h"
