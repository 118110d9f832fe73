// How the player's body, his arms and his camera go together.
#include "ai/brain/AIBrain.h"
#include "core/Layers.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/cutscenes/CutsceneSettings.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"

using namespace AttackerAnimation;

namespace
{

const std::vector<std::string> partsOfArms{"BodyFP"};
const std::vector<std::string> partsOfLegs{"Legs"};

float GetFraction(float runs)
{
    // floor and not truncation, so -0.4 gives 0.6 and the result never falls below 0.
    return runs - std::floor(runs);
}

} // namespace

// ---- What shows

void PlayerController::ShowSkinParts(const std::vector<std::string>& parts, bool showParts, bool showOthers)
{
    AIBrain* brain = GetAIBrain();
    if (CharacterSkinInstance* skin = brain ? brain->GetSkin() : nullptr) {
        // The order matters: the whole skin is set first, then the named parts are set over it.
        skin->Show(showOthers);
        skin->Show(showParts, parts);
    }
}

void PlayerController::ShowFPArms(bool show)
{
    ShowSkinParts(partsOfArms, show, !show);
}

bool PlayerController::IsThirdPersonVisible()
{
    // UpdateLook asks this to choose the bone it turns: the spine when he is seen from outside,
    // the root otherwise.
    return IsFullbodyKillShot(GetStateID(GetAnimator(), layerID_fullbody));
}

bool PlayerController::CanFullbodyAnimUseWeapon(int upperbodyAnim)
{
    const AnimatorStateInfo state = GetState(GetAnimator(), layerID_fullbody);
    // While he enters a breach and in the first half of the advance, only a reload may use the
    // arms. After that any state will do; where this says no, UpdateBodyLayers lowers the arms.
    if (state.name == animID_Fullbody_BreachEnter || (state.name == animID_Fullbody_BreachAdvance && state.normalizedTime < 0.5f))
        return upperbodyAnim == animID_Upperbody_Reload;
    return state.name != 0;
}

// ---- Layers

void PlayerController::SetUpperbodyEnabled(bool enabled, bool immediate)
{
    // Without immediate this is only a wish, and UpdateBodyLayers fades towards it. With it the
    // weights jump and reach the animator at once.
    body.upperbodyEnabled = enabled;
    if (!immediate)
        return;
    const WeaponController* weapon = GetWeapon();
    body.upperbodyBlend = enabled ? 1.f : 0.f;
    body.leftArmBlend = weapon && weapon->IsDualWield() ? body.upperbodyBlend : 0;
    if (Animator* animator = GetAnimator())
        WriteLayerWeights(*animator);
}

void PlayerController::WriteLayerWeights(Animator& animator) const
{
    // A layer that this animator doesn't have is passed over.
    for (const auto [layer, weight] : {std::pair(layerID_upperbody, body.upperbodyBlend), std::pair(layerID_leftArm, body.leftArmBlend)})
        if (layer < animator.GetLayerCount())
            animator.SetLayerWeight(layer, weight);
}

void PlayerController::UpdateWeaponIKBlend()
{
    const AnimatorStateInfo state = GetState(GetAnimator(), layerID_upperbody);
    const float time = state.normalizedTime;
    // Besides the states with valid sights, he counts as aiming from the first moment of a draw,
    // through the first quarter of a holster and in the last fifth of a reload.
    const bool isAiming = IsUpperbodySightsValid(state.name) || (state.name == animID_Upperbody_Draw && time > 0) ||
                          (state.name == animID_Upperbody_Holster && time < 0.25f) ||
                          (state.name == animID_Upperbody_Reload && time > 0.8f);
    ikAimBlend = BlendLinear(ikAimBlend, isAiming ? 1.f : 0.f, playerSettings->ikAimBlendTime);
}

void PlayerController::UpdateBodyLayers()
{
    Animator* animator = GetAnimator();
    if (!animator)
        return;
    // First, as it may change upperbodyEnabled and the blends that are read below.
    UpdateCutscene(*animator);
    const std::int32_t upperbody = GetStateID(animator, layerID_upperbody);
    const bool lowersArms = !CanFullbodyAnimUseWeapon(upperbody);
    const WeaponController* weapon = GetWeapon();
    body.upperbodyBlend = BlendByRate(body.upperbodyBlend, body.upperbodyEnabled ? 1.f : 0.f, 0.3f);
    // They sink at half the rate at which they come up again.
    body.armsDownBlend = BlendByRate(body.armsDownBlend, lowersArms ? 1.f : 0.f, lowersArms ? 0.1f : 0.2f);
    body.leftArmBlend = weapon && weapon->IsDualWield() ? body.upperbodyBlend : 0;
    WriteLayerWeights(*animator);
    animator->SetNumber(AnimationConstants::animVAR_BlendArmsDown, body.armsDownBlend);
    animator->SetFlag(animVAR_Supercharge, weapon && weapon->IsSupercharged());
    animator->SetNumber(animVAR_BlendADS, sightsZoomBlend);
    UpdateWalkSync(*animator);

    constexpr float pause = 0.5f; // in seconds
    const bool isBusy = IsFullbodyBreach(GetStateID(animator, layerID_fullbody)) || !IsUpperbodyInterruptible(upperbody);
    // Held at half a second while he is busy, then counted down by one per second, so it reaches 0
    // half a second after he is done.
    body.actionTimer = isBusy ? pause : BlendLinear(body.actionTimer, 0, 1);
}

void PlayerController::UpdateWalkSync(Animator& animator) const
{
    const AnimatorStateInfo legs = GetState(&animator, layerID_fullbody);
    if (legs.name != animID_Fullbody_Move)
        return;
    const auto getDelay = [&](int layer, float weight) {
        const AnimatorStateInfo arms = GetState(&animator, layer);
        const bool isAiming = weight > 0 && arms.name == animID_Upperbody_Aim;
        // How far the legs' cycle is ahead of the arms': legs at 2.3 and arms at 5.7 give 0.3 -
        // 0.7 = -0.4, wrapped to 0.6. Arms that don't aim count as 0.
        return GetFraction(GetFraction(legs.normalizedTime) - (isAiming ? GetFraction(arms.normalizedTime) : 0));
    };
    animator.SetNumber(animVAR_MoveSync, getDelay(layerID_upperbody, body.upperbodyBlend));
    animator.SetNumber(animVAR_MoveSyncAlt, getDelay(layerID_leftArm, body.leftArmBlend));
}

void PlayerController::UpdateCutscene(Animator& animator)
{
    // Acts only when the flag changes; exchange stores the new value for the next frame's
    // comparison.
    if (const bool shows = animator.GetFlag(AnimationConstants::animVAR_AnimShowLegs); shows != std::exchange(body.showsLegs, shows)) {
        AIBrain* brain = GetAIBrain();
        if (CharacterSkinInstance* skin = brain ? brain->GetSkin() : nullptr)
            skin->Show(shows, partsOfLegs);
    }
    if (const bool uses = animator.GetFlag(AnimationConstants::animVAR_AnimMainCamera); uses != std::exchange(body.usesMainCamera, uses)) {
        constexpr int weaponLayer = 1 << static_cast<int>(Layers::Weapon);
        CameraManager& cameras = *CameraManager::Instance();
        const auto show = [=](Camera* camera, bool shows) {
            // Only the weapon's bit changes. The two calls below pass opposite values, so the
            // weapon moves from one camera to the other and isn't drawn by both.
            if (camera)
                camera->cullingMask = shows ? camera->cullingMask | weaponLayer : camera->cullingMask & ~weaponLayer;
        };
        show(cameras.GetCamera(CameraManager::cameraMainGame), uses);
        show(cameras.GetCamera(CameraManager::cameraMainGameWeapon), !uses);
    }

    if (!CutsceneManager::IsPlaying()) {
        // Done once when the cutscene has ended; later frames leave his arms alone.
        if (std::exchange(body.cutscenePlaying, false)) {
            body.upperbodyEnabled = !IsDead();
            animator.SetFlag(animVAR_ArmsDown, false);
            animator.SetFlag(AnimationConstants::animVAR_PreventUpperBody, false);
        }
        return;
    }
    const bool allowsArms = CutsceneManager::Instance()->CutsceneBehaviour().allowUpperBodyAnim;
    animator.SetFlag(AnimationConstants::animVAR_PreventUpperBody, !allowsArms);
    // In the first frame the arms go at once and not by a fade; the lines below may then raise
    // them again.
    if (!std::exchange(body.cutscenePlaying, true))
        SetUpperbodyEnabled(false, true);
    const bool isAiming = CameraManager::Instance()->aimWeight > 0;
    if (allowsArms && isAiming) {
        body.upperbodyEnabled = true;
        animator.SetFlag(animVAR_ArmsDown, false);
    } else if (!allowsArms || IsFullbodyCutscene(GetStateID(&animator, layerID_fullbody))) {
        body.upperbodyEnabled = false;
        // The flag waits until the layer has faded out entirely. BlendByRate ends on exactly 0, so
        // the comparison does come true.
        if (body.upperbodyBlend == 0)
            animator.SetFlag(animVAR_ArmsDown);
    }
}

// ---- His camera

void PlayerController::UpdateCamera()
{
    Camera* camera = GetMainCamera();
    const Transform* eye = GetAnimBone(AnimBoneID::CameraProp);
    Transform* holder = CameraManager::Instance()->GetCameraTransform(CameraManager::cameraMainGame);
    if (!camera || !holder || !eye)
        return;
    // UpdateLook has turned the bones by now, so the camera gets this frame's aim and the marker
    // this frame's view.
    holder->SetPosition(eye->GetPosition());
    holder->SetRotation(eye->GetRotation());
    camera->fieldOfView = GetWeaponZoomFOV();
    camera->nearClip = 0.09f; // in metres
    MarkCutsceneView(*holder);
}
