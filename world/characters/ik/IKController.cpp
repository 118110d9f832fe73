/*
 * Places the player's weapon before the camera and bends the arms so that the wrists carry it
 * there; in other modes a callback says where the hands belong. In each frame
 * PostAnimatePropRecord first notes where the clips have the props, then Solve finds a target for
 * the right arm and moves it, and after it the left one, which may follow the right. Poses are
 * chained with operator* and compared with See. The rotation that Solve leaves in the right wrist
 * shows later whether the animation has written a new pose.
 */
#include "world/characters/ik/IKController.h"

#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "world/characters/CharController.h"
#include "world/characters/ik/IKManager.h"
#include "world/player/PlayerController.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// What the first pose sees there, in the world.
TransPosRot operator*(const TransPosRot& from, const TransPosRot& seen)
{
    // The order counts, as the second pose is given in the axes of the first. From (1, 0, 0),
    // turned by 180 degrees about y, a point seen at (0, 0, 2) is at (1, 0, -2).
    return {from.pos + from.rot * seen.pos, from.rot * seen.rot};
}

/// How the first pose sees the other.
TransPosRot See(const TransPosRot& from, const TransPosRot& other)
{
    // The way back from the operator above: from * See(from, other) is other again.
    const Quaternion turn = Inverse(from.rot);
    return {turn * (other.pos - from.pos), turn * other.rot};
}

/// How what it sees at its origin sees the pose.
TransPosRot Undo(const TransPosRot& pose)
{
    // If a child with the local pose L shall be at P, its parent belongs at P * Undo(L). That is
    // how a place for the prop becomes one for the wrist.
    return See(pose, {{}, Quaternion::identity});
}

TransPosRot LocalPose(const Transform& transform)
{
    return {transform.GetLocalPosition(), transform.GetLocalRotation()};
}

TransPosRot Blend(const TransPosRot& a, const TransPosRot& b, float share)
{
    return {Lerp(a.pos, b.pos, share), Slerp(a.rot, b.rot, share)};
}

TransPosRot TurnAbout(const TransPosRot& pose, Quaternion turn, Vector3 pivot)
{
    return {turn * (pose.pos - pivot) + pivot, turn * pose.rot};
}

bool IsPose(const TransPosRot& pose)
{
    // A pose that is still as constructed counts as not recorded.
    return !(pose == TransPosRot());
}

} // namespace

// ---- How it is set up

void IKController::SetCharController(CharController* figure)
{
    charController = figure;
    const auto find = [this](const char* bone) { return Helper::FindInChildren<Transform>(&GetSceneObject(), bone); };
    right.solver.SetChain(find("R_Arm_Upper"), find("R_Arm_Lower"), find("R_Wrist"));
    left.solver.SetChain(find("L_Arm_Upper"), find("L_Arm_Lower"), find("L_Wrist"));
}

void IKController::SetIKRefPose(std::string_view controller)
{
    refPose = IKManager::Instance()->GetIKRefPose(controller);
}

Transform* IKController::GetBone(AnimBoneID bone) const
{
    return charController ? charController->GetAnimBone(bone) : nullptr;
}

Transform* IKController::GetProp(Hand hand) const
{
    return GetBone(hand == Hand::Right ? AnimBoneID::RightProp : AnimBoneID::LeftProp);
}

PlayerController* IKController::GetPlayer() const
{
    return CastTo<PlayerController>(charController.Get());
}

void IKController::AnimEvent(const std::string& hand)
{
    if (charController && (hand == "LH" || hand == "RH"))
        charController->ReparentWeapon(GetProp(hand == "LH" ? Hand::Left : Hand::Right), nullptr);
}

// ---- In each frame

void IKController::WhenPosed(int /*layer*/)
{
    if (!manualSolve)
        PostAnimatePropRecord();
}

void IKController::EachFrameLate()
{
    if (!manualSolve)
        Solve();
}

bool IKController::HasFreshPose() const
{
    const Transform* hand = GetBone(AnimBoneID::RightHand);
    // Solve has noted this rotation after moving the arm, so finding exactly the same one means
    // that the animation hasn't written since. The note begins as four zeros, which no rotation
    // has, so the first pose counts as fresh.
    return !hand || hand->GetLocalRotation() != solvedHand;
}

void IKController::PostAnimatePropRecord()
{
    // Recorded again after Solve, the moved prop would pass for that of the clips, and its shift
    // would be added to the weapon's place a second time.
    if (!HasFreshPose())
        return;
    for (const Hand hand : {Hand::Right, Hand::Left}) {
        const Transform* prop = GetProp(hand);
        GetArm(hand).prop = prop ? TransPosRot::Of(*prop) : TransPosRot();
    }
    PlayerController* player = GetPlayer();
    const Transform* root = player ? player->GetYawRotationObject() : nullptr;
    if (!root || !refPose)
        return;
    // The reference poses are seen from the arms' root. This brings them into the world, where the
    // props recorded above are too, so that PlaceWeapon can compare them.
    const TransPosRot arms = TransPosRot::Of(*root);
    right.hipProp = arms * refPose->hip.rightProp;
    right.sightsProp = arms * refPose->sights.rightProp;
    left.hipProp = arms * refPose->hip.leftProp;
    left.sightsProp = arms * refPose->sights.leftProp;
}

void IKController::Solve()
{
    const IKManager* manager = IKManager::Instance();
    if (!manager->ikEnabled || manager->ikBlend == 0) {
        for (const Hand hand : {Hand::Right, Hand::Left})
            GetArm(hand).solver.Solve(); // It only takes back how far it has stretched the arm.
        return;
    }
    // The right arm goes first, because FollowRightHand reads its bone and its weight as this call
    // leaves them.
    Solve(Hand::Right, manager->ikBlend);
    Solve(Hand::Left, manager->ikBlend); // It may follow the other.
}

void IKController::Solve(Hand hand, float weight)
{
    Arm& arm = GetArm(hand);
    // Called even if the override below wins, as it also records the left hand and keeps the swing
    // up to date.
    const std::optional<Target> target = FindTarget(hand);
    // Without the manager's weight: a left hand that takes this over is multiplied by that itself,
    // and it would count twice.
    arm.weight = target ? target->weight : 0;
    const auto reach = [&arm](const TransPosRot& place, float share) {
        arm.solver.SetIKPosition(place.pos);
        arm.solver.SetIKRotation(place.rot);
        arm.solver.SetIKPositionWeight(share);
        arm.solver.SetIKRotationWeight(share);
    };
    if (ikSolverOverrideEffector)
        reach({ikSolverOverrideEffectorPos, Quaternion::Euler(ikSolverOverrideEffectorRot)}, ikSolverOverrideEffectorWeight);
    else if (target)
        reach(target->place, weight * target->weight);
    arm.solver.maxBoneStretchScale = maxBoneStretchScale;
    arm.solver.Solve();
    // Read after the solver has turned the bone, for HasFreshPose. The call for the left hand
    // leaves the note alone.
    if (const Transform* bone = hand == Hand::Right ? GetBone(AnimBoneID::RightHand) : nullptr)
        solvedHand = bone->GetLocalRotation();
}

std::optional<IKController::Target> IKController::FindTarget(Hand hand)
{
    switch (ikMode) {
    case IKMode::WeaponAiming:
    case IKMode::WeaponAimingDual:
        return Aim(hand);
    case IKMode::EffectorCallback:
    case IKMode::PropEffectorCallback:
        return AskCallback(hand);
    case IKMode::PropEffectorRelCallback:
        if (hand == Hand::Left)
            return FollowRightHand(0);
        // Must come before the right arm is moved, while both hands are still beside each other as
        // in the clips. The left one then keeps that place beside the right.
        RecordLeftHand();
        return AskCallback(hand);
    default:
        return {};
    }
}

std::optional<IKController::Target> IKController::AskCallback(Hand hand) const
{
    // A callback that doesn't touch the weight gets the full one, 1.
    Target target;
    const Transform* prop = GetProp(hand);
    const bool isForProp = ikMode != IKMode::EffectorCallback;
    if (!effectorCallback || (isForProp && !prop) || !effectorCallback(hand, target.place, target.weight))
        return {};
    if (isForProp)
        target.place = target.place * Undo(LocalPose(*prop));
    return target;
}

// ---- Aiming

std::optional<IKController::Target> IKController::Aim(Hand hand)
{
    PlayerController* player = GetPlayer();
    if (!player || !refPose || player->ikBlend == 0)
        return {};
    if (hand == Hand::Left && ikMode == IKMode::WeaponAiming)
        return FollowRightHand(player->ikAimBlend);
    // Once in a frame, with the first hand. A second update would find no turn since the first and
    // draw the swing back towards 0.
    if (hand == Hand::Right) {
        UpdateAimDeltas(*player);
        RecordLeftHand();
    }
    const std::optional<TransPosRot> wrist = PlaceWeapon(hand, *player);
    return wrist ? std::optional(Target{*wrist, player->ikBlend}) : std::nullopt;
}

void IKController::UpdateAimDeltas(PlayerController& player)
{
    if (!aimDeltaLagActive) {
        aimDeltas = {};
        lastAim.reset();
        return;
    }
    // Counted in 60ths of a second, so that the swing depends on the speed of the turn: 3 degrees
    // in a 30th of a second are 3 / 2 = 1.5 degrees for each 60th.
    const float length = 60 * Time::unscaledDelta; // Of this frame. He turns as fast in slow motion.
    if (length <= 0)
        return;
    const auto [yaw, pitch] = player.GetAimAngles();
    // After a reset the aim is compared with itself, which gives no turn instead of a jump from an
    // old angle.
    const Vector2 last = std::exchange(lastAim, Vector2{pitch, yaw}).value_or(Vector2{pitch, yaw});
    // Makes the lag independent of the frame rate: with 0.9, one frame of a 30th covers 1 - 0.9 *
    // 0.9 = 0.19 of the way, as much as two of a 60th. While time stands still the share is 0 and
    // the swing stays.
    const float share = 1 - std::pow(aimDeltaLag, 60 * Time::delta);
    const auto follow = [&](float& delta, float from, float to) {
        delta = Lerp(delta, std::clamp(DeltaAngle(from, to) / length, -aimDeltaMaxAngle, aimDeltaMaxAngle), share);
    };
    follow(aimDeltas.x, last.x, pitch);
    follow(aimDeltas.y, last.y, yaw);
}

std::optional<TransPosRot> IKController::PlaceWeapon(Hand hand, const PlayerController& player) const
{
    const bool isRight = hand == Hand::Right;
    const WeaponController* first = player.GetWeapon();
    const WeaponController* weapon = isRight || !first ? first : first->GetAltWeapon();
    const Transform* prop = GetProp(hand);
    const Camera* eye = PlayerController::GetMainCamera();
    if (!weapon || !prop || !eye)
        return {};
    const TransPosRot camera = TransPosRot::Of(eye->GetTransform());
    // The height is at least 1 here, so the division holds even for a window without any.
    const float aspect = static_cast<float>(Screen::width) / static_cast<float>(std::max(Screen::height, 1));
    const Vector3 side{isRight ? 1.f : -1.f, 1, 1};
    const Arm& arm = isRight ? right : left;

    // Elsewhere it is only for a moment, as while it is loaded.
    const bool isHeld = weapon->GetTransform().GetParent() == prop;
    // Leads from the weapon's root to the prop that carries it. A weapon that is elsewhere is
    // treated as if it lay exactly in the prop.
    const TransPosRot hold = isHeld ? Undo(LocalPose(weapon->GetTransform())) : TransPosRot{{}, Quaternion::identity};
    const auto finish = [&](const TransPosRot& place, const TransPosRot& usualProp) {
        const TransPosRot held = place * hold;
        // What the clips do beyond the usual pose is added in the new place. If no usual pose was
        // recorded, there is nothing to measure that against.
        return preserveAnims && IsPose(usualProp) ? held * See(usualProp, arm.prop) : held;
    };
    const auto hip = [&] { return finish(PlaceAtHip(*weapon, Scale(weapon->GetIKNormalOffset(aspect), side), camera), arm.hipProp); };
    const auto sights = [&] { return finish(PlaceBeforeEye(*weapon, Scale(first->GetIKADSOffset(aspect), side), camera), arm.sightsProp); };
    const float zoom = player.sightsZoomBlend;
    // At 0 and 1 only the one place that counts is worked out. The last factor leads from the prop
    // to the wrist.
    return (zoom <= 0 ? hip() : zoom >= 1 ? sights() : Blend(hip(), sights(), zoom)) * Undo(LocalPose(*prop));
}

TransPosRot IKController::PlaceAtHip(const WeaponController& weapon, Vector3 offset, const TransPosRot& camera) const
{
    const Transform& root = weapon.GetTransform();
    const Transform& tip = weapon.weaponTipLocator ? *weapon.weaponTipLocator : root;
    const Transform& sights = weapon.sightsLocator ? *weapon.sightsLocator : tip;
    const TransPosRot place{camera.pos + camera.rot * offset, camera.rot};
    // Tip and sights are fixed to the root, so their poses as the root sees them hold in the new
    // place too, wherever the weapon is now.
    const TransPosRot muzzle = place * See(TransPosRot::Of(root), TransPosRot::Of(tip));
    const TransPosRot eye = place * See(TransPosRot::Of(root), TransPosRot::Of(sights));

    // It turns about the point of the barrel's line that is next to the sights.
    const Vector3 barrel = muzzle.rot * Vector3::forward;
    // With the muzzle at (0, 0, 1), the barrel along z and the sights at (0, 0.1, 0.2), the
    // product is -0.8 and the pivot (0, 0, 0.2).
    const Vector3 pivot = muzzle.pos + barrel * Dot(eye.pos - muzzle.pos, barrel);
    const Vector3 target = camera.pos + camera.rot * Vector3::forward * targetDist;
    // The pivot is on the barrel's line and stays there as the weapon turns, so the line then runs
    // through the target. About a point beside it, the line would miss.
    const Quaternion aim = Quaternion::FromTo(barrel, Normalize(target - pivot));
    const Quaternion swing =
        Quaternion::AngleAxis(aimDeltas.y, camera.rot * Vector3::up) * Quaternion::AngleAxis(aimDeltas.x, camera.rot * Vector3::right);
    return TurnAbout(place, swing * aim, pivot);
}

TransPosRot IKController::PlaceBeforeEye(const WeaponController& weapon, Vector3 offset, const TransPosRot& camera) const
{
    const Transform& root = weapon.GetTransform();
    const Transform* tip = weapon.weaponTipLocator;
    const Transform* sights = weapon.sightsLocator ? weapon.sightsLocator.Get() : tip;
    // Lays the sights, or else the tip or the root, exactly onto the camera, and the root where it
    // belongs beside them.
    const TransPosRot place = camera * See(TransPosRot::Of(sights ? *sights : root), TransPosRot::Of(root));
    const Quaternion aim = Quaternion::FromTo(place.rot * Vector3::forward, camera.rot * Vector3::forward);
    const Quaternion pitch = Quaternion::AngleAxis(weapon.GetIKADSPitch(), camera.rot * Vector3::right);
    const TransPosRot aimed = TurnAbout(place, pitch * aim, camera.pos);
    // Added after the turns and in the camera's axes, so neither of them changes which way the
    // offset goes.
    return {aimed.pos + camera.rot * offset, aimed.rot};
}

// ---- The left hand beside the right one

void IKController::RecordLeftHand()
{
    const Transform* hand = GetBone(AnimBoneID::RightHand);
    const Transform* other = GetBone(AnimBoneID::LeftHand);
    if (!hand || !other || !HasFreshPose())
        return;
    const WeaponController* weapon = charController->GetWeapon();
    const Transform* grip = weapon ? weapon->leftHandLocator.Get() : nullptr;
    const TransPosRot from = TransPosRot::Of(*hand);
    leftHand = See(from, TransPosRot::Of(*other));
    // Without a grip this equals leftHand, and the blend between the two changes nothing.
    leftGrip = See(from, TransPosRot::Of(grip ? *grip : *other));
}

std::optional<IKController::Target> IKController::FollowRightHand(float gripBlend) const
{
    const Transform* hand = GetBone(AnimBoneID::RightHand);
    if (!hand || right.weight == 0)
        return {};
    return Target{TransPosRot::Of(*hand) * Blend(leftHand, leftGrip, gripBlend), right.weight};
}

#include "world/characters/ik/IKController.described.h"
