/*
 * Shows three short-lived effects: a beam with a glow before the camera, a glint on a scope and a
 * tracer. Each counts its own time in its frame method and ends by itself. The beam is only
 * switched off and can be shown again, while glint and tracer are destroyed through
 * ObjectPoolManager. The beam runs on unscaled time, so slow motion doesn't stretch it; the other
 * two follow game time.
 */
#include "pvp/level/MatchEffects.h"

#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"

// ---- The beam

void PVPPerkLaser::Show(Camera& camera, Vector3 source, Vector3 target, Vector3 distance, float seconds)
{
    if (!targetGlow)
        if (SceneObject* found = Helper::FindInChildren(&GetSceneObject(), "Target"))
            targetGlow = &found->GetTransform();
    seenBy = &camera;
    GetTransform().SetPosition(source);
    GetTransform().SetRotation(Quaternion::LookRotation(target - source));
    if (beam)
        beam->SetLocalScale({1, 1, Distance(source, target)});
    progress = 0;
    // Starts from the offset last shown, not from the old goal, so a new Show in mid-slide doesn't
    // make the glow jump.
    fromDistance = shownDistance;
    toDistance = distance;
    lifetime = seconds;
    GetSceneObject().SetActive(true);
    EachFrame();
}

void PVPPerkLaser::EachFrame()
{
    constexpr float farthest = 4, pace = 2; // In metres, and in parts of the way in a second.
    if (seenBy && targetGlow) {
        const Transform& eye = seenBy->GetTransform();
        // A miss of 0 gives a share of 0.5 and no shift; 1 m gives 0.75, which with
        // planarOffsetMax at 0.2 is 0.05 m; from 2 m on it stays at 0.1 m.
        const float share = (std::min(Length(shownDistance), farthest / 2) + farthest / 2) / farthest;
        const float aside = planarOffsetMax * share - planarOffsetMax / 2;
        targetGlow->SetPosition(eye.GetPosition() + eye.GetForward() * forwardOffset + Normalize(shownDistance) * aside);
    }
    shownDistance = Lerp(fromDistance, toDistance, progress);
    progress += pace * Time::unscaledDelta;
    lifetime -= Time::unscaledDelta;
    if (lifetime <= 0)
        Hide();
}

// ---- The glint

void PVPScopeGlint::EachFrameLate()
{
    const Camera* camera = PlayerController::GetMainCamera();
    if (camera && root) {
        const Transform& eye = camera->GetTransform();
        GetTransform().SetRotation(Quaternion::LookRotation(eye.GetForward(), eye.GetRotation() * Vector3::up));
        float distance = Distance(GetTransform().GetPosition(), eye.GetPosition()), base = baseScale;
        const HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider();
        if (PlayerController* player = PlayerController::GetActivePlayer(); player && slider && slider->IsZoomed()) {
            const float view = player->GetWeaponZoomFOVNormalised();
            // With view at 0.5 the distance counts in full and the base is baseScale; at 0.25 it
            // counts half and the base lies midway, 2.5 by default.
            distance *= std::clamp(2 * view, 0.f, 1.f);
            base = Lerp(baseScale, baseScaleZoomed, 1 - 2 * view);
        }
        // Shrinks slowly at first: at half time, three quarters of the size are left.
        const float done = duration > 0 ? time / duration : 1;
        root->SetLocalScale(Vector3::one * ((base + distance * scalePerMeter) * (1 - done * done)));
    }
    time += Time::delta;
    if (time >= duration || CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile)) // That one comes close.
        ObjectPoolManager::Destroy(&GetSceneObject());
}

// ---- The tracer

void PVPTracer::Initialise(Vector3 from, Vector3 to, float seconds)
{
    source = from;
    target = to;
    duration = seconds;
    time = 0;
    GetTransform().SetPosition(source);
    GetTransform().SetRotation(Quaternion::LookRotation(target - source));
}

void PVPTracer::EachFrame()
{
    GetTransform().SetPosition(duration > 0 ? Lerp(source, target, time / duration) : target);
    if (time >= duration)
        ObjectPoolManager::Destroy(&GetSceneObject());
    // Held at duration, so the last step sets it exactly on the target, in the frame that removes
    // it.
    time = std::min(time + Time::delta, duration);
}

#include "pvp/level/MatchEffects.described.h"
