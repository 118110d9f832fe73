/*
 * Lets a dead figure fall as a ragdoll, pushes it and notices when it has come to rest. A hit
 * first finds the limbs and sets the length of the push, then EnableRagdoll starts the fall, and
 * the forces are stored on the limbs. EachPhysicsStep spends these forces over time and sets
 * ragdollSleeping once no body moves. Limbs, brain and timers are shared by all of this, and
 * PoolObject_OnDestroy puts them back for the next life. The last two classes switch a puppet's
 * object on and off, and find the bones from which a ragdoll is built.
 */
#include "world/characters/death/RagdollDeath2.h"

#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Physics.h"
#include "timeline/GameTimeManager.h"
#include "tuning/MetaConsts.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/death/RagdollManager.h"

namespace
{

struct BodyPart {
    std::array<std::string_view, 2> names; ///< rigs have one or the other
    // Scales the push of an explosion, both outwards and upwards. A shot ignores it: a foot has 0
    // here and can still be pushed by a hit.
    float blastWeight;
};
// Bodies with other names fall along, but take no push of their own.
constexpr std::array bodyParts{
    BodyPart{{"Hips", "Root"}, 1},
    BodyPart{{"Spine", ""}, 0},
    BodyPart{{"Spine1", "Shoulders"}, 1},
    BodyPart{{"Head", ""}, 1.01f},
    BodyPart{{"LeftUpLeg", "L_Leg"}, 0.5f},
    BodyPart{{"LeftLeg", "L_Leg_Lower"}, 0.2f},
    BodyPart{{"LeftFoot", "L_Foot"}, 0},
    BodyPart{{"RightUpLeg", "R_Leg"}, 0.5f},
    BodyPart{{"RightLeg", "R_Leg_Lower"}, 0.2f},
    BodyPart{{"RightFoot", "R_Foot"}, 0},
    BodyPart{{"LeftArm", "L_Arm_Upper"}, 0.5f},
    BodyPart{{"LeftForeArm", "L_Arm_Lower"}, 0},
    BodyPart{{"LeftHand", "L_Wrist"}, 0},
    BodyPart{{"RightArm", "R_Arm_Upper"}, 0.5f},
    BodyPart{{"RightForeArm", "R_Arm_Lower"}, 0},
    BodyPart{{"RightHand", "R_Wrist"}, 0},
};

const BodyPart* FindBodyPart(std::string_view name)
{
    const auto found =
        std::ranges::find_if(bodyParts, [&](const BodyPart& part) { return std::ranges::find(part.names, name) != part.names.end(); });
    return found == bodyParts.end() ? nullptr : &*found;
}

bool IsSlowMotion()
{
    // One slowed context is enough.
    GameTimeManager& time = *GameTimeManager::Instance();
    return std::ranges::any_of(std::array{GameTimeManager::slowMoBreachTimeContextID, GameTimeManager::globalTimeContextID,
                                          GameTimeManager::slowMoPowerTimeContextID},
                               [&](std::string_view context) { return time.TimeScale(context) < 1; });
}

} // namespace

// ---- From one life to the next

void RagdollDeath2::WhenStarted()
{
    if (!isRagdolled) // It may have died before its first frame.
        ResetRagdollDeath();
}

void RagdollDeath2::FindLimbs()
{
    // The limbs are gathered once and kept from life to life. Callers may therefore call this
    // freely, and it tries again later if there was no ragwalker yet.
    if (!limbs.empty() || !ragwalker)
        return;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Limits how fast physics drives overlapping bodies apart. Without a limit, limbs that start
    // inside a wall or each other could shoot away.
    const float fastest =
        consts.physicsRagdollDPVelocityOverride ? consts.physicsRagdollDPVelocity : RagdollManager::Get().maxDeepPenetration;
    for (Rigidbody* body : ragwalker->GetSceneObject().GetComponentsInChildren<Rigidbody>(true)) {
        body->SetMaximumDepenetrationVelocity(fastest);
        const BodyPart* part = FindBodyPart(body->GetName());
        limbs.push_back({.body = body, .blastWeight = part ? part->blastWeight : 0, .canBePushed = part != nullptr});
    }
}

void RagdollDeath2::SetKinematic(bool kinematic)
{
    for (const Limb& limb : limbs) {
        if (!limb.body)
            continue;
        limb.body->SetIsKinematic(kinematic);
        // Falling limbs are fast and thin, and continuous detection keeps them from passing
        // through the floor between two steps. Limbs that follow the animation do with the cheaper
        // kind.
        limb.body->SetCollisionDetectionMode(kinematic ? CollisionDetectionMode::Discrete : CollisionDetectionMode::ContinuousDynamic);
    }
}

void RagdollDeath2::ResetRagdollDeath()
{
    FindLimbs();
    // GetAnimator may fill in the brain, so it has to run before the brain is tested. An animator
    // on the brain's own object is left alone, since zeroing its transform would move the whole
    // character.
    if (Animator* animator = GetAnimator(); animator && (!brain || &animator->GetSceneObject() != &brain->GetSceneObject())) {
        animator->GetTransform().SetLocalPosition({});
        animator->GetTransform().SetLocalRotation({});
    }
    // Also clears the push timer and the sleeping flag, so the next death starts fresh.
    EnableRagdoll(false, normalDeathType);
    for (Limb& limb : limbs)
        limb.force = {};
}

void RagdollDeath2::PrepForNextSpawn()
{
    if (ragwalker)
        ragwalker->SetEnabled(false);
    SetKinematic(true);
}

void RagdollDeath2::PoolObject_OnDestroy()
{
    // Set before the reset, which stores it as deathTypeAtKillTime.
    normalDeathType = RagdollDeathType::Normal;
    ResetRagdollDeath();
    PrepForNextSpawn();
    if (ragwalker)
        Helper::SetLayer(ragwalker->GetSceneObject(), Layers::PuppetCollision, true); // The rest gets its layer from who takes it next.
    doCrouchCheck = true;
    // Comes last, because ResetRagdollDeath looks up the animator and so may fill in the brain
    // again.
    brain = nullptr;
}

void RagdollDeath2::SetPuppetCollisionLayer(Layers layer)
{
    if (!ragwalker)
        return;
    // The puppet and the figure that it moves are separate objects, so both need the layer.
    Helper::SetLayer(ragwalker->GetSceneObject(), layer, true);
    if (const Transform* figure = ragwalker->targetRoot)
        Helper::SetLayer(figure->GetSceneObject(), layer, true);
}

// ---- Falling

Animator* RagdollDeath2::GetAnimator()
{
    // Looks below this object first, then above it, and keeps what it finds. The brain's animator
    // is preferred; the one at or above the puppet's target is for figures without it. The result
    // may be null.
    if (!brain)
        brain = GetSceneObject().GetComponentInChildren<AIBrain>(true);
    if (!brain)
        brain = GetSceneObject().GetComponentInParent<AIBrain>();
    if (Animator* animator = brain ? brain->OwnerAnim() : nullptr)
        return animator;
    const Transform* figure = ragwalker ? ragwalker->targetRoot.Get() : nullptr;
    return figure ? figure->GetSceneObject().GetComponentInParent<Animator>() : nullptr;
}

void RagdollDeath2::EnableRagdoll(bool enable, RagdollDeathType deathType)
{
    // The limbs must be known before SetKinematic, which would otherwise have nothing to switch.
    FindLimbs();
    deathTypeAtKillTime = deathType;
    isRagdolled = enable;
    ragdollSleeping = false;
    // A push lasts from here, so a second hit during the fall gets its full time again.
    applyForceTimer = 0;
    Animator* animator = GetAnimator();
    if (animator)
        animator->SetEnabled(true);
    if (!enable) {
        SetKinematic(true);
        if (ragwalker) {
            ragwalker->SetMode(PuppetController::Mode::Kinematic);
            ragwalker->Resurrect();
        }
        return;
    }
    // The settings differ by the kind of death; the steps are the same for all that fall at once.
    const auto fall = [this](const PuppetStateSettings& settings) {
        if (!ragwalker)
            return;
        ragwalker->SetMode(PuppetController::Mode::Active);
        ragwalker->Freeze(settings);
    };
    const RagdollManager& manager = RagdollManager::Get();
    switch (deathType) {
    case RagdollDeathType::Explosion:
        fall(manager.stateSettingsExplosion);
        break;
    case RagdollDeathType::Melee:
        fall(manager.stateSettingsMelee);
        break;
    case RagdollDeathType::Exit:
        fall(manager.stateSettingsForceExit);
        break;
    case RagdollDeathType::AlienTransformShedSkin:
        fall(manager.stateSettingsTransform);
        break;
    // The puppet's mode isn't touched for these, but their limbs are still set free after the
    // switch.
    case RagdollDeathType::ZombieFallForward:
    case RagdollDeathType::ZombieStoodHeadshot:
        break;
    // Sinks down by an animation first. The puppet becomes active when EnableRagdoll without
    // arguments is called, which then picks the crouch settings by deathTypeAtKillTime.
    case RagdollDeathType::CrouchedSlowMo:
        if (animator) {
            animator->SetNumber(AnimationConstants::animVAR_DeathType, 0);
            animator->SetFlag(AnimationConstants::animTR_Death);
        }
        break;
    default:
        fall(manager.stateSettingsBullet);
        break;
    }
    SetKinematic(false);
}

void RagdollDeath2::EnableRagdoll()
{
    // A puppet that is already active keeps the settings with which it fell.
    if (!ragwalker || ragwalker->GetMode() == PuppetController::Mode::Active)
        return;
    FindLimbs();
    // isRagdolled isn't set here; EachPhysicsStep goes by the puppet's active mode as well.
    ragdollSleeping = false;
    const RagdollManager& manager = RagdollManager::Get();
    ragwalker->SetMode(PuppetController::Mode::Active);
    ragwalker->Freeze(deathTypeAtKillTime == RagdollDeathType::CrouchedSlowMo ? manager.stateSettingsCrouchSlowMo
                                                                              : manager.stateSettingsBullet);
    SetKinematic(false);
}

// ---- Pushes

bool RagdollDeath2::SinksDown()
{
    // Outside slow motion the figure falls as usual, even if it crouches.
    if (!doCrouchCheck || !IsSlowMotion())
        return false;
    constexpr float standing = 1.25f; // In metres from the ground to the head.
    if (brain && brain->GetAnimFloat(AnimationConstants::animVAR_Standing, 1) < 0.5f)
        return true;
    // Catches poses that the animator's value doesn't show: a head 1.1 m from the figure's
    // position sinks down, one at 1.7 m doesn't.
    CharController* figure = brain ? brain->OwnerChar() : nullptr;
    return figure && figure->GetHead() && Distance(figure->GetHeadPos(), figure->GetTransform().GetPosition()) < standing;
}

void RagdollDeath2::BeginPush(float seconds)
{
    applyForceDuration = seconds;
    // Forces of an earlier hit would otherwise be applied again with the new one.
    for (Limb& limb : limbs)
        limb.force = {};
}

void RagdollDeath2::Push(std::string_view rigidBodyName, Vector3 force)
{
    const RagdollManager& manager = RagdollManager::Get();
    // For debugging: keeps only the direction along the ground and gives all pushes the same
    // strength.
    if (manager.dbgForceXZ)
        force = Normalize(Vector3{force.x, 0, force.z}) * manager.forceMagnitude;
    // Turns the push round but not upside down: (3, 1, -2) becomes (-3, 1, 2).
    if (invertDirection)
        force = {-force.x, force.y, -force.z};
    // The force is only stored; EachPhysicsStep applies it. If no limb has this name the figure
    // falls without a push.
    const auto hit = std::ranges::find_if(limbs, [&](const Limb& limb) { return limb.body && limb.body->GetName() == rigidBodyName; });
    if (hit != limbs.end() && hit->canBePushed)
        hit->force = force;
}

void RagdollDeath2::ApplyHitToRagdoll(std::string_view rigidBodyName, Vector3 force, AIBrain* owner)
{
    FindLimbs();
    if (owner)
        brain = owner;
    const RagdollManager& manager = RagdollManager::Get();
    BeginPush(Rand::RandomFastFloat(manager.applyForceDurationMin, manager.applyForceDurationMax));
    // Returns before Push. BeginPush has cleared the forces, so a figure that sinks down isn't
    // thrown.
    if (SinksDown())
        return EnableRagdoll(true, RagdollDeathType::CrouchedSlowMo);
    EnableRagdoll(true, normalDeathType);
    Push(rigidBodyName, force);
}

void RagdollDeath2::ApplyExitHitToRagdoll(std::string_view rigidBodyName, Vector3 force, AIBrain* owner)
{
    FindLimbs();
    if (owner)
        brain = owner;
    // Unlike a usual hit, this has a fixed length and makes no slow-motion check.
    BeginPush(RagdollManager::Get().applyForceDuration_Exit);
    EnableRagdoll(true, RagdollDeathType::Exit);
    Push(rigidBodyName, force);
}

void RagdollDeath2::ApplyExplosiveHitToRagdoll(Vector3 position, float radius, float flyUpBoost)
{
    constexpr float usualRadius = 10;
    FindLimbs();
    const RagdollManager& manager = RagdollManager::Get();
    BeginPush(manager.applyForceDuration_Explosive);
    EnableRagdoll(true, RagdollDeathType::Explosion);
    // The share of the way from the centre to the edge: 5 m in a radius of 10 gives 0.5, halfway
    // between the inner and outer forces. Beyond the edge it stays at 1, so the outer force still
    // applies there.
    const float way = std::min(Distance(GetTransform().GetPosition(), position) / (radius > 0 ? radius : usualRadius), 1.f);
    const float outwards = std::lerp(manager.forcExplosiveInner, manager.forcExplosiveOuter, way);
    const float upwards = std::lerp(manager.forceExplosive_UpBoostInner, manager.forceExplosive_UpBoostOuter, way) + flyUpBoost;
    if (Animator* animator = GetAnimator())
        animator->SetFlag(Animator::HashOf(deathExplodeAnim));
    // Each limb is pushed away from the blast along its own line, which makes the body spin and
    // spread. An upper leg gets half of the force, a foot none.
    for (Limb& limb : limbs)
        if (limb.body)
            limb.force = (Normalize(limb.body->GetPosition() - position) * outwards + Vector3::up * upwards) * limb.blastWeight;
}

void RagdollDeath2::EachPhysicsStep()
{
    const bool falls = ragwalker && ragwalker->GetMode() == PuppetController::Mode::Active;
    // Does nothing while time stands still, after the body has come to rest, or before it falls.
    if (Time::delta <= 0 || ragdollSleeping || (!isRagdolled && !falls))
        return;
    // The push fades evenly: after 0.1 s of 0.4 s, 0.75 of it is left. A duration of 0 never gets
    // in here, so nothing is divided by it.
    if (applyForceTimer < applyForceDuration) {
        const float left = 1 - applyForceTimer / applyForceDuration;
        const ForceMode mode = RagdollManager::Get().forceMode;
        for (const Limb& limb : limbs)
            if (limb.body && limb.force != Vector3())
                limb.body->AddForce(limb.force * left, mode);
        applyForceTimer += Time::delta;
    }
    // Lost bodies count as sleeping, or the ragdoll could never come to rest. The flag then holds
    // until one of the EnableRagdoll methods clears it.
    ragdollSleeping = std::ranges::all_of(limbs, [](const Limb& limb) { return !limb.body || limb.body->IsSleeping(); });
    isRagdolled &= !ragdollSleeping;
}

// ---- The floor

Rigidbody* RagdollDeath2::GetRigidbodyByName(std::string_view rigidBodyName) const
{
    // Finds nothing until FindLimbs has run.
    const auto found = std::ranges::find_if(limbs, [&](const Limb& limb) { return limb.body && limb.body->GetName() == rigidBodyName; });
    return found == limbs.end() ? nullptr : found->body.Get();
}

float RagdollDeath2::YSpeed() const
{
    // The first muscle stands for the whole body, as in GetGroundHeight. Without one the speed is
    // 0.
    const Rigidbody* root = ragwalker && !ragwalker->muscles.empty() ? ragwalker->muscles[0].body.Get() : nullptr;
    return root ? root->GetVelocity().y : 0;
}

float RagdollDeath2::GetGroundHeight()
{
    constexpr float reach = 100;
    const Rigidbody* root = ragwalker && !ragwalker->muscles.empty() ? ragwalker->muscles[0].body.Get() : nullptr;
    // Casts at most one ray a frame; further calls get the stored height. Without a root the frame
    // isn't marked, and the last height is returned.
    if (!root || std::exchange(lastHeightAssesFrame, Time::frameCount) == Time::frameCount)
        return heightAboveGround;
    const Vector3 down = ragwalker->targetRoot ? -ragwalker->targetRoot->GetUp() : -Vector3::up;
    const auto ground = Physics::Cast({root->GetPosition(), down}, reach, groundLayers);
    // Infinity when there is no ground within reach, so a test for a small height fails.
    heightAboveGround = ground ? ground->distance : std::numeric_limits<float>::infinity();
    return heightAboveGround;
}

// ---- The bodies

void Ragwalker_Game::ActivatePuppet(bool active)
{
    if (!ownerObject)
        return;
    ownerObject->SetActive(active);
    // The mode is Disabled after switching on too; the puppet moves again when somebody sets
    // another mode.
    SetMode(Mode::Disabled);
}

// These are the names of one kind of rig only, the second ones in bodyParts wherever an entry has
// two. A bone that isn't found becomes null.
void ZubBipedRagdollCreator::SetupBoneReferences()
{
    const auto find = [this](const char* name) {
        SceneObject* bone = Helper::FindInChildren(&GetSceneObject(), name);
        return bone ? &bone->GetTransform() : nullptr;
    };
    root = find("GameRoot");
    pelvis = find("Root");
    spine = find("Spine");
    chest = find("Shoulders");
    head = find("Head");
    leftUpperLeg = find("L_Leg");
    leftLowerLeg = find("L_Leg_Lower");
    leftFoot = find("L_Foot");
    rightUpperLeg = find("R_Leg");
    rightLowerLeg = find("R_Leg_Lower");
    rightFoot = find("R_Foot");
    leftUpperArm = find("L_Arm_Upper");
    leftLowerArm = find("L_Arm_Lower");
    leftHand = find("L_Wrist");
    rightUpperArm = find("R_Arm_Upper");
    rightLowerArm = find("R_Arm_Lower");
    rightHand = find("R_Wrist");
}

void ZubBipedRagdollCreator::OnWillSaveScene()
{
    SetupBoneReferences();
    // A pelvis with a Rigidbody counts as built, so saving again doesn't create a second set of
    // bodies.
    if (pelvis && !pelvis->GetSceneObject().GetComponent<Rigidbody>())
        Create();
}

#include "world/characters/death/RagdollDeath2.described.h"
