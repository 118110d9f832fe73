// Where the player aims: by his own movements, the kick of his weapon, and the unrest of his arms.
#include "cards/CardServices.h"
#include "core/Helper.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "flow/LessonServices.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "platform/SettingsManager.h"
#include "timeline/EaseValue.h"
#include "tuning/MetaConsts.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/ik/IKController.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/PlatformInputManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"

namespace
{

/// What suits a weapon between the least and the best value, from 0 to 1, of one of its stats.
float Choose(const std::vector<float>& range, float stat)
{
    // A range with fewer than two values gives 0, which as a time makes BlendLinear finish in one
    // step. {2, 6} with a stat of 0.25 gives 3.
    return range.size() < 2 ? 0 : Lerp(range[0], range[1], std::clamp(stat, 0.f, 1.f));
}

// Returns stats only if they have type settings, so callers need one null check before they use
// both.
const WeaponStats* FindStats(const PlayerController& player)
{
    const WeaponController* weapon = player.GetWeapon();
    const WeaponStats* stats = weapon ? weapon->GetWeaponStats().get() : nullptr;
    return stats && stats->weaponTypeSettings ? stats : nullptr;
}

} // namespace

Transform* PlayerController::GetYawRotationObject()
{
    if (!yawRotationObject)
        if (SceneObject* found = Helper::FindInChildren(&GetSceneObject(), "AVTR_GenericMaleArms"))
            yawRotationObject = &found->GetTransform();
    return yawRotationObject;
}

// ---- By his own movements

bool PlayerController::CanUpdateAiming()
{
    const MissionInstance* mission = MissionManager::Current();
    return !aimOverride.IsActive() && !LessonServices::isLessonPausing() && (!mission || !mission->IsPVP() || MatchServices::isMatchOn());
}

bool PlayerController::IsAimingLocked()
{
    // Equal limits on both axes leave no room to aim. Yaw limits count only once they have been
    // switched on, and without an animator neither its flag nor the weight locks him.
    const bool isFixed = aim.hasYawLimits && aim.yawLimits.AreEqual() && aim.pitchLimits.AreEqual();
    return isFixed || !CanUpdateAiming() || (GetAnimator() && (!AllowsAimMovement() || GetAimWeight() == 0));
}

bool PlayerController::AllowsAimMovement()
{
    const Animator* animator = GetAnimator();
    return !animator || animator->GetFlag(AnimationConstants::animVAR_AllowAimMovement);
}

float PlayerController::GetAimWeight()
{
    const Animator* animator = GetAnimator();
    // The two weights multiply: half from the clip and half from the camera leave a quarter. At 0
    // his movements no longer turn him, since UpdateAiming scales them by it.
    const float ofAnimation = animator ? std::clamp(animator->GetNumber(AnimationConstants::animVAR_CurveAimWeight), 0.f, 1.f) : 1;
    return ofAnimation * CameraManager::Instance()->aimWeight;
}

float PlayerController::EaseWithinLimits(float from, float to)
{
    constexpr float rate = 0.2f;
    // While a clip holds the aim, a change is eased along the shorter way round: from 350 to 10 it
    // heads for 370, not back through 180.
    return AllowsAimMovement() ? to : BlendByRate(from, from + std::remainder(to - from, 360.f), rate);
}

void PlayerController::UpdateAiming(Vector2 movement)
{
    if (!CanUpdateAiming())
        return;
    // Only his own movement is dropped; the recoil's shift and the limits go on.
    if (zoom.isPinching || !AllowsAimMovement())
        movement = {};
    aim.yawLimits.Approach(Time::delta * timeScalar * 60);

    const float sensitivity = playerSettings->AimSensitivity(PlatformInputManager::Instance()->UsingTouchControls())
                                  .At(SettingsManager::Instance()->GetTouchSensitivity());
    // A narrower view makes a pixel turn him by fewer degrees, so the picture moves at much the
    // same pace on the screen however far he zooms.
    const float degreesPerPixel = sensitivity * GetWeaponZoomFOV() * screenInfo.ooSize.y * GetAimWeight();
    // UpdateWeaponRecoil hands out the shift in shares, so this has to run once for each of its
    // updates, or the aim moves too little or too far.
    const Vector2 shift = aim.recoil.aimShift * aim.recoil.shiftShare;
    const float down = shift.y - movement.y * degreesPerPixel;
    constexpr float wholeWeight = 1; // He comes back to his pitch after a film, which takes the weight off: see GetFinalPitchAngle.
    aim.pitch = EaseWithinLimits(aim.pitch + down, aim.pitchLimits.Clamp(aim.pitch, wholeWeight, down));
    if (Transform* turned = GetYawRotationObject()) {
        // Euler angles may come as 350, which has to read -10 to be compared with limits on both
        // sides of zero.
        const float yaw = std::remainder(turned->GetLocalRotation().GetEuler().y, 360.f);
        const float right = movement.x * degreesPerPixel + shift.x;
        const float wanted = aim.hasYawLimits ? aim.yawLimits.Clamp(yaw, GetAimWeight(), right) : yaw + right;
        turned->SetLocalRotation(Quaternion::Euler(0, EaseWithinLimits(yaw + right, wanted), 0));
    }
}

std::pair<float, float> PlayerController::GetAimAngles()
{
    const Transform* turned = GetYawRotationObject();
    return turned ? std::pair(turned->GetRotation().GetEuler().y, aim.pitch) : std::pair(0.f, 0.f);
}

void PlayerController::SetInitialAimPitch(float pitch)
{
    aim.pitch = pitch > 180 ? pitch - 360 : pitch;
    if (hands)
        hands->ResetLag();
}

// ---- Limits

void PlayerController::SetAimAngleLimits(float minimum, float maximum, float rate)
{
    aim.hasYawLimits = true;
    aim.yawLimits.Set(minimum, maximum, rate);
}

void PlayerController::ClearAimAngleLimits(float rate)
{
    const float limit = MetaConstsManager::metaConsts->playerSettings_aimDirAngleLimit;
    // A rate above zero switches the limits on even where there were none, as UpdateAiming clamps
    // yaw only then. Other rates leave the switch as it was.
    aim.hasYawLimits |= rate > 0;
    aim.yawLimits.Set(-limit, limit, rate);
}

void PlayerController::SetPitchAngleLimits(float minimum, float maximum, float rate)
{
    aim.pitchLimits.Set(minimum, maximum, rate);
}

void PlayerController::ClearPitchAngleLimits(float rate)
{
    const float limit = MetaConstsManager::metaConsts->playerSettings_aimPitchAngleLimit;
    aim.pitchLimits.Set(-limit, limit, rate);
}

void PlayerController::CentreYawAngle()
{
    if (Transform* turned = GetYawRotationObject())
        turned->SetLocalRotation(Quaternion::Euler(0, aim.yawLimits.GetMiddle(), 0));
}

void PlayerController::CentrePitchAngle()
{
    aim.pitch = aim.pitchLimits.GetTargetMiddle();
}

// ---- Recoil

void PlayerController::ApplyWeaponRecoil()
{
    const WeaponStats* stats = FindStats(*this);
    if (!stats || !stats->hasRecoil)
        return;
    // The ratios are shares of the view: 0.05 of a 60 degree view kicks by 3 degrees, of a 10
    // degree view by half a degree, which looks alike on the screen.
    const float view = GetWeaponZoomFOV();
    const float kick = view * Choose(stats->weaponTypeSettings->recoilScreenRatio, stats->shotRecoil);
    const float shift = view * Choose(stats->weaponTypeSettings->recoilAimAdjustScreenRatio, stats->shotRecoil);
    const float direction = Rand::RandomFloat(Zub::Math::TWOPI);
    // It rises from wherever the last kick has got to, so quick shots add up: at 2 degrees a kick
    // of 3 aims for 5. Members not named here start afresh, and what was left of the last shift is
    // dropped.
    aim.recoil = {.angle = aim.recoil.angle,
                  .source = aim.recoil.angle,
                  .target = aim.recoil.angle + kick,
                  .rises = true,
                  .aimShift = Vector2{std::cos(direction), std::sin(direction)} * shift};
}

void PlayerController::UpdateWeaponRecoil()
{
    Recoil& recoil = aim.recoil;
    // Cleared first, so that neither a rise nor a missing weapon leaves an old share for
    // UpdateAiming to add again.
    recoil.shiftShare = 0;
    const WeaponStats* stats = FindStats(*this);
    if (!stats) {
        recoil.angle = BlendByRate(recoil.angle, 0, 0.1f);
        return;
    }
    const WeaponTypeSettings& settings = *stats->weaponTypeSettings;
    if (recoil.rises) {
        recoil.timer = BlendLinear(recoil.timer, 1, Choose(settings.recoilInTime, stats->shotRecoil));
        recoil.blend = 1 + std::pow(recoil.timer - 1, 3.f);
        recoil.angle = Lerp(recoil.source, recoil.target, recoil.blend);
        if (recoil.timer == 1) {
            recoil.rises = false;
            // The timer stays at 1 and now runs back, so the same Lerp leads from the target down
            // to 0.
            recoil.source = 0;
        }
        return;
    }
    recoil.timer = BlendLinear(recoil.timer, 0, Choose(settings.recoilOutTime, stats->shotRecoil));
    // Slow at both ends: a timer of 0.75 gives 0.9375, and 0.25 gives 0.0625.
    const float eased = recoil.timer < 0.5f ? 4 * std::pow(recoil.timer, 3.f) : 1 + std::pow(2 * recoil.timer - 2, 3.f) / 2;
    // The blend falls from 1 to 0, so the shares of a whole fall add up to 1 and the aim ends up
    // moved by aimShift.
    recoil.shiftShare = std::abs(eased - recoil.blend);
    recoil.blend = eased;
    recoil.angle = Lerp(recoil.source, recoil.target, recoil.blend);
}

// ---- Drift, along a Lissajous curve

void PlayerController::UpdateAimDrift()
{
    const WeaponStats* stats = FindStats(*this);
    if (!stats)
        return;
    const float step =
        Choose(stats->weaponTypeSettings->accuracyAimDriftSpeed, stats->shotAccuracy) * Time::delta * timeScalar * stats->aimDriftTimeScale;
    aim.driftTime = std::fmod(aim.driftTime + step, Zub::Math::TWOPI);
    aim.driftDelta = std::fmod(aim.driftDelta + step * playerSettings->lissDeltaScalar, Zub::Math::TWOPI);
}

Quaternion PlayerController::GetAccuracyRotation() const
{
    const WeaponStats* stats = FindStats(*this);
    if (!stats || !stats->hasAimDrift)
        return Quaternion::identity;
    // With sightsZoomBlend at 0 there is no drift. The reach is the furthest it goes to either
    // side on each axis, in degrees.
    const float reach = Choose(stats->weaponTypeSettings->accuracyAimDriftAngle, stats->shotAccuracy) * sightsZoomBlend;
    return Quaternion::Euler(std::sin(aim.driftDelta + playerSettings->lissAngleA * aim.driftTime) * reach,
                             std::sin(playerSettings->lissAngleB * aim.driftTime) * reach, 0);
}

// ---- How his body takes it up

float PlayerController::GetFinalPitchAngle()
{
    // Subtracted, as a kick goes up and pitch grows downwards. pitchCentre is added after the
    // clamp, so the limits are relative to it.
    const float pitch = aim.pitch - aim.recoil.angle;
    return EaseWithinLimits(pitch, aim.pitchLimits.Clamp(pitch, GetAimWeight())) + CameraManager::Instance()->pitchCentre;
}

void PlayerController::SetOverrideSpineRot(bool active, float pitch, Quaternion accuracy)
{
    spinePose = active ? std::optional(SpinePose{pitch, accuracy}) : std::nullopt;
}

void PlayerController::UpdateLook()
{
    Transform* turned = GetYawRotationObject();
    Transform* bone = GetAnimBone(IsThirdPersonVisible() ? AnimBoneID::Spine : AnimBoneID::Root);
    const Transform* eye = GetAnimBone(AnimBoneID::CameraProp);
    if (!turned || !bone || !eye)
        return;
    // If no clip moves the bone, or the game's time stands still, the animator doesn't put it back, and what was written last is still
    // there.
    if (bone->GetLocalRotation() == aim.writtenPitchRotation)
        bone->SetLocalRotation(aim.foundPitchRotation);
    if (hands)
        hands->PostAnimatePropRecord(); // As the clips have them, or the weapon would be turned to the aim twice.
    // Before the bone is turned, since following a target rewrites the yaw and the pitch that
    // TurnPitchBone goes by.
    UpdateAimOverride(*turned);
    if (aimOverride.IsActiveThisFrame())
        FollowAimOverride(*turned, *bone, *eye);
    TurnPitchBone(*turned, *bone);
}

Quaternion PlayerController::CalcExtraSpineRot(const Transform& turned, Quaternion spine)
{
    const SpinePose pose = spinePose ? *spinePose : SpinePose{GetFinalPitchAngle(), GetAccuracyRotation()};
    // The turn is applied in the bone's own space, so the body's right axis is first brought there
    // from the world. The drift comes on top, about the bone's axes.
    return Quaternion::AngleAxis(pose.pitch, Inverse(spine) * turned.GetRight()) * pose.accuracy;
}

void PlayerController::TurnPitchBone(const Transform& turned, Transform& bone)
{
    aim.foundPitchRotation = bone.GetLocalRotation();
    bone.SetLocalRotation(bone.GetLocalRotation() * CalcExtraSpineRot(turned, bone.GetRotation()));
    // Read back rather than computed, so that UpdateLook can tell by plain equality whether the
    // bone has been moved since.
    aim.writtenPitchRotation = bone.GetLocalRotation();
}
