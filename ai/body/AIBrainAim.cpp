// How a brain aims, where it looks, and where others aim at it.
#include "ai/body/BrainBody.h"
#include "ai/brain/AIBrain.h"
#include "ai/brain/BrainTargetPositions.h"
#include "core/Layers.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/physics/Physics.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/ik/IKManager.h"
#include "world/weapons/WeaponController.h"

namespace
{

// Drops the height, so that turning towards a higher or lower target doesn't tilt the figure.
Vector3 OverGround(Vector3 way)
{
    return {way.x, 0, way.z};
}

} // namespace

// Turns a limited step per call: with a turnSpeed of 90 and a delta of 0.02 it is at most 1.8. A
// target straight above or below gives no direction, and the figure keeps its facing.
void AIBrain::AdjustFacingToTargetPoint(Vector3 target, float turnSpeed)
{
    Transform& place = GetTransform();
    const Vector3 way = OverGround(target - place.GetPosition());
    if (way != Vector3::zero)
        place.SetRotation(RotateTowards(place.GetRotation(), Quaternion::LookRotation(way), turnSpeed * Time::delta));
}

bool AIBrain::AdjustAimToTargetPoint(Vector3 target, float trackWeight, float rate, bool clampFacing, bool doRaycastCheck)
{
    // To the left it only turns its upper body as far as it can hold a weapon, in degrees.
    constexpr float leftmost = -20;
    constexpr float rightmost = 80;
    // Set before the weapon is checked, so that CorrectPose makes its look pass for an unarmed
    // brain too, with the weight that SetLookAt left, or 0 if there was no call since the last
    // pass.
    body->lookAtSet = true;
    const WeaponController* weapon = GetWeapon();
    if (!weapon)
        return false;
    const Transform& place = GetTransform();
    const Vector3 way = OverGround(target - place.GetPosition());
    bool isInReach = true;
    if (clampFacing && way != Vector3::zero) {
        float yaw = SignedAngleBetween(OverGround(place.GetForward()), way, Vector3::up);
        // Without this, a yaw of -179.95 would be clamped to -20 instead of 80.
        if (yaw < -179.9f)
            yaw = 180; // To what is straight behind it, it turns as far as it can.
        isInReach = yaw > leftmost && yaw < rightmost;
        // A target at a yaw of 120 is moved to 80, at the same distance over the ground and at its
        // own height, and isInReach is false. A yaw of exactly 80 doesn't count as in reach
        // either.
        const Quaternion facing = Quaternion::Euler(0, std::clamp(yaw, leftmost, rightmost), 0);
        const Vector3 reached = place.GetPosition() + facing * place.GetRotation() * (Vector3::forward * Length(way));
        target = {reached.x, target.y, reached.z};
    }
    const Vector3 muzzle = weapon->GetTransform().GetPosition();
    const float distance = Distance(muzzle, target);
    // How far the weapon's line misses the target at the target's distance; zero if it points
    // right at it.
    const Vector3 error = target - (muzzle + weapon->GetTransform().GetForward() * distance);
    // The head looks ahead of itself, shifted by a share of the error. A rate of 0.25 corrects a
    // quarter of it, and the clamp keeps a rate above 1 from overshooting.
    if (const Transform* head = OwnerChar()->GetHead())
        SetLookAt(head->GetPosition() + head->GetForward() * distance + error * std::clamp(rate, 0.f, 1.f), trackWeight);
    // The ray goes to the target as clamped above. With it, the result tells whether walls leave
    // that line free; without it, whether the turn was within the limits.
    return doRaycastCheck ? DoRaycastFireCheck(muzzle, target - muzzle, distance) : isInReach;
}

// Holds until the next CorrectPose, which uses up both the flag and the weight. To keep looking,
// call it again before each pass.
void AIBrain::SetLookAt(Vector3 position, float weight)
{
    body->lookAtPosition = position;
    body->lookAtWeight = weight;
    body->lookAtSet = true;
}

Vector3 AIBrain::GetLookAtPosition() const
{
    return body->lookAtPosition;
}

bool AIBrain::DoRaycastFireCheck(Vector3 source, Vector3 direction, float distance)
{
    // Just these layers block a shot. Figures on other layers, such as CharHitZone, don't.
    constexpr std::uint32_t walls = 1u << static_cast<int>(Layers::Default) | 1u << static_cast<int>(Layers::User_Obstacles) |
                                    1u << static_cast<int>(Layers::VehicleCollision);
    if (Physics::Cast({source, Normalize(direction)}, distance, walls))
        return false;
    if (ScenarioManager* scenario = ScenarioManager::Instance())
        scenario->doneRayCastFireCheckThisFrame = true;
    return true;
}

bool AIBrain::DoRaycastFireCheck(Vector3 target, int spreadWorkIndex)
{
    const ScenarioManager* scenario = ScenarioManager::Instance();
    const WeaponController* weapon = GetWeapon();
    // Casts are spread out by index, and this brain casts when the scenario has reached its own.
    // So false may also mean that it wasn't its turn, or that it has no weapon.
    if (!scenario || spreadWorkIndex != scenario->rcSpreadIndex || !weapon)
        return false;
    const Vector3 muzzle = weapon->GetTransform().GetPosition();
    return DoRaycastFireCheck(muzzle, target - muzzle, Distance(muzzle, target));
}

// ---- Its pose

void AIBrain::AddIKPassBoneRotation(Transform* bone, Quaternion localRotation)
{
    if (!bone)
        return;
    // Each bone has one entry, so a later rotation replaces the earlier one. CorrectPose doesn't
    // clear the list: a rotation is applied in every pass from then on.
    const auto found = std::ranges::find(body->ikPassBoneRotations, bone, [](const auto& each) { return each.bone.Get(); });
    if (found == body->ikPassBoneRotations.end())
        body->ikPassBoneRotations.push_back({bone, localRotation});
    else
        found->rotation = localRotation;
}

// Sets the fixed bone rotations first, then the look, then the left hand. The hand comes last
// because the weapon's grip may have moved with the bones before it.
void AIBrain::CorrectPose()
{
    const Animator* animator = OwnerAnim();
    // Taken before the animator is checked, so that a request doesn't linger until there is one.
    const bool looks = std::exchange(body->lookAtSet, false);
    if (!animator)
        return;
    for (const BrainBody::BoneRotation& each : body->ikPassBoneRotations)
        if (each.bone)
            each.bone->SetLocalRotation(each.rotation);
    if (looks)
        animator->bones.LookAt(body->lookAtPosition, std::exchange(body->lookAtWeight, 0), 1, 0);
    if (!animator->GetFlag(AnimationConstants::animVAR_AnimUI_IK))
        return;
    const WeaponController* weapon = GetWeapon();
    if (const Transform* grip = weapon ? weapon->leftHandLocator_UI.Get() : nullptr) {
        // Takes the offset off the grip's rotation: the hand's rotation times the offset gives the
        // grip's again.
        const Quaternion hand = grip->GetRotation() * Inverse(Quaternion::Euler(IKManager::Instance()->weaponIKAvatarBodgeL));
        animator->bones.ReachLeft(grip->GetPosition(), hand, animator->GetNumber(AnimationConstants::animVAR_AnimIKWeight));
    }
}

// ---- Where others aim

Transform* AIBrain::GetTargetPosition(int index)
{
    constexpr int nextInTurn = -2;
    constexpr int any = -1;
    const BrainTargetPositions* positions = body->targetPositions;
    if (positions && !positions->targetTransforms.empty()) {
        const auto& places = positions->targetTransforms;
        const int count = static_cast<int>(places.size());
        // Yields the current index and moves on to the next: with three places it goes 0, 1, 2, 0.
        if (index == nextInTurn)
            index = std::exchange(body->targetPositionIndex, (body->targetPositionIndex + 1) % count);
        else if (index == any)
            index = Rand::RandomInt(count);
        // Catches indices out of range as well as places that are gone. After the error the head
        // serves instead, or the brain's own transform, so the result isn't null.
        if (index >= 0 && index < count && places[static_cast<std::size_t>(index)])
            return places[static_cast<std::size_t>(index)];
        Log::Error(fmt::format("{} has no place {} to aim at.", GetName(), index));
    }
    CharController* figure = OwnerChar();
    Transform* head = figure ? figure->GetAnimBone(AnimBoneID::Head) : nullptr;
    return head ? head : &GetTransform();
}

Transform* AIBrain::GetAttackTargetTransform()
{
    Transform* target = nullptr;
    // The first action that has a target wins. The later ones are still visited, but no longer
    // asked.
    ForEachAction([&](AIAction& action) {
        if (!target)
            target = action.GetTargetTrans(false);
    });
    return target;
}
