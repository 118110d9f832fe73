// How the player stands while the kill camera shows him: as he stood when he fired.
#include "ai/brain/AIBrain.h"
#include "content/GameAssetManager.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "world/characters/ik/IKController.h"
#include "world/characters/ik/IKManager.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerWeapon.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/killcamera/KillShotCameraCreator.h"
#include "world/weapons/killcamera/KillShotPoseLocator.h"

using namespace AttackerAnimation;

namespace
{

/// Notes his pose with each shot, and puts him back into that of the last one. Nothing else that he does goes on meanwhile.
class AIAction_AttackerKillShot final : public AIAction_AttackerWeapon
{
    // The list of poses fills while he plays. ActivateAction picks one of them, BrainActiveUpdate
    // holds him in it, and DeactivateAction or OnRemove lets him go.
    REFLECTED_OBJECT(AIAction_AttackerKillShot)

public:
    // A static flag of PlayerController alone decides, so his turn may begin without a figure or a
    // weapon, and ActivateAction has to bear that.
    int EvaluateWeight() override
    {
        return PlayerController::finalKillShotActive ? Evaluation(ActionWeights::FORCE_ACTIVE_NO_OTHERS, "Kill Shot")
                                                     : Evaluation(ActionWeights::INACTIVE, "No Kill Shot");
    }
    // A shot is known by a change of numShots, which AIAction_AttackerWeaponFire::FireShot raises.
    // Poses are kept for a while, as ActivateAction later picks the one nearest to the
    // projectile's first frame.
    void BrainLateUpdate() override
    {
        constexpr int memory = 100; // in frames
        // While he is posed, his figure tells nothing of a new shot, so the list stays as it is.
        if (inProgress)
            return;
        // At frame 500 a pose of frame 400 stays and one of frame 399 goes.
        std::erase_if(poses, [](const KillShotPoseLocator& pose) { return pose.frameNo < Time::frameCount - memory; });
        const MissionInstance* mission = MissionManager::Current();
        const int shots = mission ? mission->numShots : 0;
        PlayerController* player = GetPlayerController();
        // The exchange comes first, so the new count is kept even without a player, and that shot
        // isn't noted later with another pose.
        if (std::exchange(lastShotsFired, shots) == shots || !player)
            return;
        const Transform& place = player->GetTransform();
        poses.push_back({.frameNo = Time::frameCount,
                         .basePos = place.GetPosition(),
                         .baseRot = place.GetRotation(),
                         .pitchAngle = player->GetFinalPitchAngle(),
                         .accuracyRot = player->GetAccuracyRotation(),
                         .ikEffectorPropR = GetProp(*player, AnimBoneID::RightProp),
                         .ikEffectorPropL = GetProp(*player, AnimBoneID::LeftProp)});
    }
    // The noted place is put on the figure first, basePos is read from it after that, and
    // inProgress must be set before BrainActiveUpdate, which does nothing otherwise. Without a
    // player or a weapon only the animator is changed, and inProgress stays as it was.
    void ActivateAction() override
    {
        SetKillShotAnim();
        PlayerController* player = GetPlayerController();
        const WeaponController* weapon = GetWeapon();
        if (!player || !weapon)
            return;
        player->SetUpperbodyEnabled(false, true);
        if (IKController* hands = GetHands()) {
            // Kept for ReleaseHands, which puts it back. The callback is bound to this object, so
            // it has to be taken off before the object goes.
            ikMode = hands->ikMode;
            hands->ikMode = weapon->IsDualWield() ? IKMode::PropEffectorCallback : IKMode::PropEffectorRelCallback;
            hands->effectorCallback = Bind<&AIAction_AttackerKillShot::GetIKEffector>(this);
        }
        // With no pose noted he stays where he is, and GetIKEffector returns false.
        shown = FindBestPose(KillShotCameraCreator::Instance()->GetProjectileInitialFrameNo());
        if (shown) {
            player->GetTransform().SetPosition(shown->basePos);
            player->GetTransform().SetRotation(shown->baseRot);
            player->SetOverrideSpineRot(true, shown->pitchAngle, shown->accuracyRot);
        }
        // BrainActiveUpdate adds the offset to this fixed place and not to his present one, or
        // else he would drift further with each frame.
        basePos = player->GetTransform().GetPosition();
        poseOffset.reset();
        inProgress = true;
        BrainActiveUpdate(); // Or else the first frame shows him elsewhere.
    }
    void BrainActiveUpdate() override
    {
        PlayerController* player = GetPlayerController();
        if (!player || !inProgress)
            return;
        // Chosen at the first call, while he still stands at basePos, and kept until
        // ActivateAction resets it.
        if (!poseOffset) {
            const Vector3 hip = CalculatePoseOffset(*player, false);
            const Vector3 sights = CalculatePoseOffset(*player, true);
            // The pose that needs the shorter shift is taken for the one he fired in. With 0.3 for
            // the hip and 0.1 for the sights it's the sights, and a tie goes to them too. Height
            // counts here, as y is dropped only afterwards.
            isThroughSights = Length(hip) >= Length(sights);
            poseOffset = isThroughSights ? sights : hip;
            poseOffset->y = 0; // He stays on the floor: his arms reach a little higher or lower.
        }
        player->GetTransform().SetPosition(basePos + *poseOffset);
        if (Animator* animator = GetAnimator())
            animator->SetNumber(animVAR_BlendADS, isThroughSights ? 1.f : 0.f);
    }
    // The animator is put back even if inProgress is false, since SetKillShotAnim ran before that
    // was known. Setting basePos takes off the offset, so he ends where the noted pose had put
    // him, not where he was before it.
    void DeactivateAction() override
    {
        ClearKillShotAnim();
        PlayerController* player = GetPlayerController();
        if (!std::exchange(inProgress, false) || !player)
            return;
        player->SetOverrideSpineRot(false, 0, Quaternion::identity);
        player->SetUpperbodyEnabled(true, true);
        ReleaseHands();
        player->GetTransform().SetPosition(basePos);
    }
    /// The mission may end meanwhile, and his figure has another life.
    void OnRemove() override
    {
        // The hands can't wait, as their callback points to this object. With inProgress false, a
        // later DeactivateAction leaves his place and spine alone.
        if (std::exchange(inProgress, false))
            ReleaseHands();
    }

private:
    static TransPosRot GetProp(PlayerController& player, AnimBoneID id)
    {
        const Transform* bone = player.GetAnimBone(id);
        TransPosRot prop = bone ? TransPosRot::Of(*bone) : TransPosRot{{}, Quaternion::identity};
        // FireShot sets this offset. It leads from the muzzle to where the shot began, and is zero
        // unless the target was too close.
        prop.pos += player.firePosOffset;
        return prop;
    }
    /// Of the frame nearest to that one, the earlier one of two.
    std::optional<KillShotPoseLocator> FindBestPose(int frame) const
    {
        // With poses of frames 90 and 110 and frame 100 wanted, both are 10 away, and min_element
        // returns the first, 90. This relies on the order of the list.
        const auto found =
            std::ranges::min_element(poses, {}, [frame](const KillShotPoseLocator& pose) { return std::abs(pose.frameNo - frame); });
        return found == poses.end() ? std::nullopt : std::optional(*found);
    }

    void SetKillShotAnim()
    {
        Animator* animator = GetAnimator();
        if (!animator)
            return;
        // Stashed even if no other controller takes its place, so ClearKillShotAnim compares the
        // two before it puts this one back.
        stashedController = animator->GetController();
        const WeaponController* weapon = GetWeapon();
        const std::string name = weapon ? weapon->GetAnimSetName(WeaponOwner::Player, "") : "";
        AnimatorController* controller = name.empty() ? nullptr : GameAssetManager::Instance()->AnimController(name);
        if (controller && controller != stashedController)
            animator->SetController(controller);
        animator->SetFlag(animTR_KillShot);
        animator->SetLayerWeight(layerID_upperbody, 0);
    }
    void ClearKillShotAnim()
    {
        Animator* animator = GetAnimator();
        if (!animator)
            return;
        AnimatorController* before = std::exchange(stashedController, nullptr);
        if (before && before != animator->GetController())
            animator->SetController(before);
        animator->SetFlag(animTR_Aim);
        animator->SetLayerWeight(layerID_upperbody, 1);
    }

    IKController* GetHands() const
    {
        const Animator* animator = GetAnimator();
        return animator ? animator->GetSceneObject().GetComponent<IKController>() : nullptr;
    }
    void ReleaseHands() const
    {
        IKController* hands = GetHands();
        if (!hands)
            return;
        hands->ikMode = ikMode;
        hands->effectorCallback = {};
    }
    bool GetIKEffector(IKController::Hand hand, TransPosRot& effector, float& blend)
    {
        // Without a noted pose, effector and blend stay untouched.
        if (!shown)
            return false;
        effector = hand == IKController::Hand::Right ? shown->ikEffectorPropR : shown->ikEffectorPropL;
        blend = 1;
        return true;
    }

    /// By which his weapon is where it was. He may have held it at the hip or before his eye.
    Vector3 CalculatePoseOffset(PlayerController& player, bool throughSights) const
    {
        const Transform* turned = player.GetYawRotationObject();
        const WeaponController* weapon = player.GetWeapon();
        const IKRefPose* reference =
            weapon ? IKManager::Instance()->GetIKRefPose(weapon->GetAnimSetName(WeaponOwner::Player, "")) : nullptr;
        // A zero offset leaves him at basePos. Both poses then tie, and BrainActiveUpdate takes
        // the sights.
        if (!shown || !turned || !reference)
            return {};
        const IKRefPose::Pose& pose = throughSights ? reference->killShotSights : reference->killShotHip;
        // He is imagined in the reference pose at his present place: the yaw object carries the
        // spine into the world, and the prop follows from the spine.
        const Quaternion spine = turned->GetRotation() * pose.spine.rot;
        const Vector3 spinePos = turned->GetPosition() + turned->GetRotation() * pose.spine.pos;
        // The prop as seen from the spine, so that it swings along when the spine bends. Without
        // rotations, a spine at (0, 1, 0) and a prop at (0.2, 1.4, 0.5) give (0.2, 0.4, 0.5).
        const Vector3 fromSpine = Inverse(pose.spine.rot) * (pose.rightProp.pos - pose.spine.pos);
        // Where the prop was, less where it would be now. With the yaw object at (5, 0, 5) the
        // example above comes to (5.2, 1.4, 5.5). A noted prop at (5.3, 1.5, 5.5) then gives (0.1,
        // 0.1, 0), of which BrainActiveUpdate keeps (0.1, 0, 0).
        return shown->ikEffectorPropR.pos - (spinePos + spine * player.CalcExtraSpineRot(*turned, spine) * fromSpine);
    }

    TRANSIENT bool inProgress = false;
    TRANSIENT std::vector<KillShotPoseLocator> poses; ///< of the last shots, the earliest first
    TRANSIENT int lastShotsFired = 0;
    TRANSIENT std::optional<KillShotPoseLocator> shown; ///< nothing if no shot was seen
    TRANSIENT Vector3 basePos;
    TRANSIENT std::optional<Vector3> poseOffset; ///< nothing before it was chosen
    TRANSIENT bool isThroughSights = false;
    TRANSIENT IKMode ikMode{}; ///< from before, like the next one
    TRANSIENT Ref<AnimatorController> stashedController;
};
DESCRIBE(AIAction_AttackerKillShot, AIAction_AttackerWeapon){
    .fields = {TRANSIENT_FIELD(inProgress, .isPublic = false), TRANSIENT_FIELD(poses, .isPublic = false),
               TRANSIENT_FIELD(lastShotsFired, .isPublic = false), TRANSIENT_FIELD(shown, .isPublic = false),
               TRANSIENT_FIELD(basePos, .isPublic = false), TRANSIENT_FIELD(poseOffset, .isPublic = false),
               TRANSIENT_FIELD(isThroughSights, .isPublic = false), TRANSIENT_FIELD(ikMode, .isPublic = false),
               TRANSIENT_FIELD(stashedController, .isPublic = false)}};

const AIActionRegistration<AIAction_AttackerKillShot> killShot("attackerkillshot");

} // namespace
