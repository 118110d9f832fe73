// IKController.h: brings the player's hands to his weapon, and his weapon before his eyes.
//
//     ik.SetCharController(player);
//     ik.SetIKRefPose("ARMS_rifle");
//     ...
//     ik.PostAnimatePropRecord(); // In each frame after the animation,
//     PlaceCamera();
//     ik.Solve();                 // and with it the arms.
#pragma once

#include <optional>

#include "core/Geometry.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/animation/IKSolver.h"
#include "flow/sessions/MissionOrder.h"
#include "world/characters/IKMode.h"

class CharController;
class PlayerController;
class WeaponController;
enum class AnimBoneID : std::int32_t;
struct IKRefPose;

/// Beside the animator. An arm without a target stays as its clips have it. Only the player aims; others can have a callback.
class IKController final : public Component
{
    REFLECTED_OBJECT(IKController)

public:
    static constexpr int frameOrder = MissionOrder::player;

    enum class Hand { Left = 2, Right = 3 };
    /// Changes where the hand belongs, or what it holds, and the weight of that, from 0 to 1. False if it has no wish.
    using EffectorCallback = Callback<bool(Hand hand, TransPosRot& effector, float& blend)>;

    // ---- How it is set up

    TRANSIENT IKMode ikMode{};
    float targetDist = 5;     ///< in metres: how far before the camera the weapon's line meets that of the eye
    float aimDeltaLag = 0.9f; ///< from the hip, the weapon swings with each turn: the share of that which is left after a 60th of a second
    float aimDeltaMaxAngle = 5;       ///< in degrees: a quicker turn within a 60th of a second makes it swing no further
    float maxBoneStretchScale = 1.5f; ///< see IKSolver
    TRANSIENT bool aimDeltaLagActive = true;
    TRANSIENT bool preserveAnims = true; ///< the weapon moves as in the clips, in its new place
    TRANSIENT bool manualSolve = false;  ///< the owner makes the two calls of each frame
    TRANSIENT EffectorCallback effectorCallback;

    // For trying out a rig: both wrists go there, whatever the mode. In the world, and in degrees.
    bool ikSolverOverrideEffector = false;
    Vector3 ikSolverOverrideEffectorPos;
    Vector3 ikSolverOverrideEffectorRot;
    float ikSolverOverrideEffectorWeight = 1;

    /// Whose hands these are. Null for nobody's.
    void SetCharController(CharController* figure);
    /// Of the controller that he has now: see IKManager.
    void SetIKRefPose(std::string_view controller);
    /// The next turn begins at the aim of now.
    void ResetLag() { lastAim.reset(); }

    // ---- In each frame

    void PostAnimatePropRecord();
    void Solve();

    /// Gives the weapon to the left hand by "LH", to the right one by "RH".
    CALLABLE void AnimEvent(const std::string& hand);

    void WhenPosed(int layer) override;
    void EachFrameLate() override;

private:
    struct Arm {
        IKSolver solver;
        // What it holds things by, this frame in the world.
        TransPosRot prop;
        TransPosRot hipProp; ///< where that would be if nothing happened
        TransPosRot sightsProp;
        float weight = 0; ///< of its target in this frame; 0 without one
    };
    struct Target {
        TransPosRot place; ///< of the wrist
        float weight = 1;
    };

    Transform* GetBone(AnimBoneID bone) const;
    /// False while time stands still: the arms are as Solve has left them, and nothing puts them back.
    bool HasFreshPose() const;
    Transform* GetProp(Hand hand) const;
    PlayerController* GetPlayer() const;
    Arm& GetArm(Hand hand) { return hand == Hand::Right ? right : left; }
    void Solve(Hand hand, float weight);
    std::optional<Target> FindTarget(Hand hand);

    std::optional<Target> AskCallback(Hand hand) const;
    std::optional<Target> Aim(Hand hand);
    void UpdateAimDeltas(PlayerController& player);
    /// And with it the wrist that holds it.
    std::optional<TransPosRot> PlaceWeapon(Hand hand, const PlayerController& player) const;
    TransPosRot PlaceAtHip(const WeaponController& weapon, Vector3 offset, const TransPosRot& camera) const;
    TransPosRot PlaceBeforeEye(const WeaponController& weapon, Vector3 offset, const TransPosRot& camera) const;

    /// While the right arm is as the clips have it.
    void RecordLeftHand();
    /// 0 for where the clips have it beside the right one, 1 for the weapon's grip. Nothing while that has no target.
    std::optional<Target> FollowRightHand(float gripBlend) const;

    Ref<CharController> charController;
    const IKRefPose* refPose = nullptr; ///< belongs to the IKManager, which keeps it
    Arm right;
    Arm left;

    std::optional<Vector2> lastAim; ///< pitch and yaw in degrees, as the next one
    Vector2 aimDeltas;              ///< how far the weapon swings now

    // As the right hand sees them.
    TransPosRot leftHand;
    TransPosRot leftGrip;
    Quaternion solvedHand{0, 0, 0, 0}; ///< as the last frame has left the right wrist
};
