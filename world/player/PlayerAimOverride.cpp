// How the player's aim follows what the level wants him to see: see AimOverride.
#include <numbers>

#include "ai/brain/AIBrain.h"
#include "core/SceneManager.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/ArmatureAim.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"

void PlayerController::UpdateAimOverride(const Transform& turned)
{
    CameraManager& cameras = *CameraManager::Instance();
    const bool isDead = IsDead(); // Then it lets go of him.
    SceneObject* target = isDead ? nullptr : cameras.GetCameraFocusTarget();
    const AimBlend blend = isDead ? AimBlend() : cameras.GetCameraFocusTargetBlendInfo();
    const bool takesBlend = !isDead && cameras.GetCameraFocusTargetUseBlendInfo();
    HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider();
    const float opticalZoom = slider ? slider->GetValue() : 0;

    const bool wasActive = aimOverride.IsActive();
    // Three changes matter: a target while nothing is followed starts the override, another target
    // takes over only if it brings its own blend, and a target that is gone but leaves a blend
    // sets how it ends. Otherwise what is under way goes on.
    if (target && !wasActive)
        aimOverride.StartupNew(turned.GetLocalRotation(), aim.pitch, opticalZoom, target, blend);
    else if (target && takesBlend && target != aimOverride.GetTargetObj())
        aimOverride.StartupExisting(turned.GetLocalRotation(), aim.pitch, opticalZoom, target, blend);
    else if (!target && takesBlend && aimOverride.GetTargetObj())
        aimOverride.SetBlendInfo(blend);
    aimOverride.Update(target);
    // Told only when the state changes, and asked after Update, which has the last word on it.
    if (slider && aimOverride.IsActive() != wasActive)
        slider->SetIgnoreInput(HUD_ZoomSlider::IgnoreSource::AimOverride, aimOverride.IsActive());
    if (AIBrain* brain = target ? target->GetComponentInChildren<AIBrain>() : nullptr)
        brain->OnScopeOver(Time::frameCount, slider && slider->IsZoomed(), false);
}

void PlayerController::FollowAimOverride(Transform& turned, const Transform& pitchBone, const Transform& eye)
{
    const Vector3 inSight = eye.GetPosition() + eye.GetForward() * 0.25f; // The eye itself may be right above the joint.
    const auto find = [&](const Transform& joint, Vector3 target, Vector3 first, Vector3 second) {
        const auto project = [&](Vector3 way) { return Vector2{Dot(way, first), Dot(way, second)}; };
        const std::optional<float> turn =
            FindArmatureTurn({project(inSight - joint.GetPosition()), project(eye.GetForward())}, project(target - joint.GetPosition()));
        // Where no turn brings the target in sight, the joint stays as it is. Positive turns go
        // from the first axis to the second.
        return turn.value_or(0) * 180 / std::numbers::pi_v<float>;
    };
    const Vector3 target = aimOverride.GetAimTargetPos();
    const float yaw = find(turned, target, turned.GetForward(), turned.GetRight());
    // The pitch is found as if the target had turned instead of the body.
    const Quaternion back = Quaternion::AngleAxis(-yaw, turned.GetUp());
    // For a target that needs a yaw of 30 degrees, this is where it lies once swung back by 30, in
    // the plane in which the pitch bone turns.
    const Vector3 inFront = turned.GetPosition() + back * (target - turned.GetPosition());
    // Down is the second axis because pitch grows downwards. UpdateLook has put the bone back into
    // its clip's pose by now, so this is the whole pitch and not an addition to the last.
    const float pitch = find(pitchBone, inFront, turned.GetForward(), -turned.GetUp());

    const Quaternion atTarget = turned.GetLocalRotation() * Quaternion::AngleAxis(yaw, Vector3::up);
    // Blended from the rotation he started with and not from the last frame's: at 0 he looks as he
    // did then, at 1 straight at the target, even if it moves.
    turned.SetLocalRotation(Slerp(aimOverride.GetStartRotY(), atTarget, aimOverride.GetAimBlend()));
    aim.pitch = Lerp(aimOverride.GetStartRotX(), pitch, aimOverride.GetAimBlend());
}

// ---- After a cutscene he looks for a moment where its camera did

void PlayerController::MarkCutsceneView(const Transform& camera)
{
    constexpr float away = 5; // in metres
    if (!AttackerAnimation::IsFullbodyCutscene(AttackerAnimation::GetStateID(GetAnimator(), AttackerAnimation::layerID_fullbody)))
        return;
    // Made once and then moved in each frame of the cutscene, so it is left where the camera last
    // looked.
    if (!cutsceneView.marker) {
        cutsceneView.marker = &SceneObject::Create("PlayerCutsceneTargetObj");
        Zub::SceneManager::AddToPartition(*cutsceneView.marker, PartitionID::Spawned);
    }
    cutsceneView.marker->GetTransform().SetPosition(camera.GetPosition() + camera.GetForward() * away);
}

void PlayerController::UpdateCutsceneView()
{
    if (!cutsceneView.marker)
        return;
    if (AttackerAnimation::IsFullbodyCutscene(AttackerAnimation::GetStateID(GetAnimator(), AttackerAnimation::layerID_fullbody))) {
        cutsceneView.isOver = false;
        return;
    }
    constexpr float seconds = 0.25f; // for which he looks there
    const HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider();
    const AimBlend blend{.targetLag = 0, .catchBeforeFinish = false, .opticalZoom = slider ? slider->GetValue() : 0};
    // True only in the first frame after the cutscene, so the focus is set and the time started
    // once.
    if (!std::exchange(cutsceneView.isOver, true)) {
        CameraManager::Instance()->SetCameraFocus(cutsceneView.marker, blend);
        cutsceneView.timeLeft = seconds;
    }
    cutsceneView.timeLeft -= Time::delta;
    if (cutsceneView.timeLeft > 0)
        return;
    // Released before the marker is destroyed, or the camera would be left with a target that is
    // gone. Clearing the pointer lets the next cutscene make a new one.
    CameraManager::Instance()->SetCameraFocus(nullptr, blend);
    World::Destroy(cutsceneView.marker);
    cutsceneView.marker = nullptr;
}
