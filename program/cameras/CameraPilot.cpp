/*
 * Turns mouse and keys into calls to the MouseController and the CameraManager. It starts with the
 * main camera and the weapon's, then EachFrame handles steering, choice of camera, shaking and
 * heat in turn. The lock state and the summed mouse movement last from frame to frame, as does the
 * heat switch.
 */
#include "program/cameras/CameraPilot.h"

#include "engine/SceneObject.h"
#include "engine/input/Input.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/cameras/MouseController.h"

void CameraPilot::WhenStarted()
{
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMainGame, false);
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMainGameWeapon, true);
}

void CameraPilot::WhenDisabled()
{
    // Frees the pointer whatever the lock state is, since Escape isn't read any more once
    // EachFrame stops.
    Input::SetPointer(true, false);
}

void CameraPilot::EachFrame()
{
    Steer();
    ChooseCamera();
    Shake();
    SwitchHeat();
}

void CameraPilot::Steer()
{
    // Remembered so that SetPointer is called on a change and not in each frame. If click and
    // Escape come in the same frame, Escape wins, as it is read last.
    const bool wasLocked = isLocked;
    if (Input::WentDown(KeyCode::Mouse0))
        isLocked = true;
    if (Input::WentDown(KeyCode::Escape))
        isLocked = false;
    if (isLocked != wasLocked)
        Input::SetPointer(!isLocked, isLocked);
    // A movement of 0.5 on an axis adds 5 pixels to the sum.
    constexpr float pixels = 10; // in a unit of the axes
    // Up on the table is up in the picture.
    pointer += Vector3{Input::GetAxis("Mouse X"), -Input::GetAxis("Mouse Y"), 0} * pixels;
    GetSceneObject().RequireComponent<MouseController>().UpdateMouseExternal(pointer, isLocked);
}

void CameraPilot::ChooseCamera()
{
    CameraManager& cameras = *CameraManager::Instance();
    if (Input::WentDown(KeyCode::Alpha1)) {
        // The same two calls as in WhenStarted, so key 1 brings back the first view.
        cameras.ShowCamera(CameraManager::cameraMainGame, false);
        cameras.ShowCamera(CameraManager::cameraMainGameWeapon, true);
    }
    if (Input::WentDown(KeyCode::Alpha2))
        cameras.ShowCamera(CameraManager::cameraMainGameWeapon, false);
    if (Input::WentDown(KeyCode::Alpha3))
        cameras.ShowCamera(CameraManager::cameraMissionIntro, false);
}

void CameraPilot::Shake()
{
    constexpr std::pair<KeyCode, const char*> presets[] = {
        {KeyCode::Alpha4, "EXPLOSION_LARGE"}, {KeyCode::Alpha5, "EXPLOSION_MEDIUM"}, {KeyCode::Alpha6, "HIT"}};
    for (const auto& [key, preset] : presets)
        if (Input::WentDown(key))
            CameraManager::Instance()->ShakePreset(CameraManager::cameraMainGame, preset);
}

void CameraPilot::SwitchHeat()
{
    if (!Input::WentDown(KeyCode::T))
        return;
    showsHeat = !showsHeat;
    // Both calls below get the same type and flag, so the two effects go on and off together.
    const auto type = showsHeat ? PostProcess::PostProcessType::Thermal : PostProcess::PostProcessType::None;
    CameraManager::Instance()->PrePostProcessCamera(CameraManager::cameraMainGame, type, showsHeat, showsHeat);
    CameraManager::Instance()->PostProcessCamera(CameraManager::cameraMainGame, type, showsHeat);
}

#include "program/cameras/CameraPilot.described.h"
