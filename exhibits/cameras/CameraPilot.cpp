/*
 * Lets a visitor try the game's cameras with mouse and keys. At the start it shows the main
 * cameras and lists the keys; then each frame steers, chooses a camera, shakes, zooms and switches
 * the thermal view, in this order. The managers and the zoom slider do the work, while the
 * pointer's position and its lock are kept here.
 */
#include "exhibits/cameras/CameraPilot.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/cameras/MouseController.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/PlatformInputManager.h"

void CameraPilot::WhenStarted()
{
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMainGame, false);
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMainGameWeapon, true);
    NameKeys();
}

void CameraPilot::WhenDisabled()
{
    // The same call as Steer makes for an unlocked pointer, so that the mouse isn't left captured.
    Input::SetPointer(true, false);
}

void CameraPilot::EachFrame()
{
    Steer();
    ChooseCamera();
    Shake();
    Zoom();
    SwitchHeat();
}

void CameraPilot::Steer()
{
    const bool wasLocked = isLocked;
    if (Input::WentDown(KeyCode::Mouse0))
        isLocked = true;
    // Checked last, so Escape wins if both go down in one frame.
    if (Input::WentDown(KeyCode::Escape))
        isLocked = false;
    // The pointer is set only when the lock changes, not each frame.
    if (isLocked != wasLocked)
        Input::SetPointer(!isLocked, isLocked);
    constexpr float pixels = 10; // in a unit of the axes
    // Up on the table is up in the picture.
    pointer += Vector3{Input::GetAxis("Mouse X"), -Input::GetAxis("Mouse Y"), 0} * pixels;
    GetSceneObject().RequireComponent<MouseController>().UpdateMouseExternal(pointer, isLocked);
}

void CameraPilot::ChooseCamera()
{
    CameraManager& cameras = *CameraManager::Instance();
    // The same two calls in the same order as at the start, so this key leads back to the first
    // view.
    if (Input::WentDown(KeyCode::Alpha1)) {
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

void CameraPilot::Zoom()
{
    const auto [in, out] = PlatformInputManager::Instance()->GetWeaponZoomInOut(false);
    constexpr float step = 1;
    // Steps start from the raw value, while the angle below comes from GetValue.
    if (in)
        zoomSlider->SetValue(zoomSlider->GetValueRaw() + step);
    if (out)
        zoomSlider->SetValue(zoomSlider->GetValueRaw() - step);
    constexpr float widest = 60; // degrees
    // A zoom of 4 gives 15 degrees. Values below 1 count as 1, so the angle never exceeds 60 and
    // nothing is divided by 0.
    CameraManager::Instance()->GetCamera(CameraManager::cameraMainGame)->fieldOfView = widest / std::max(zoomSlider->GetValue(), 1.f);
}

void CameraPilot::SwitchHeat()
{
    if (!PlatformInputManager::Instance()->GetWeaponThermal(nullptr).pressed)
        return;
    // The slider is asked instead of a flag kept here, so the two can't disagree.
    if (zoomSlider->GetIsThermalVisible())
        zoomSlider->DisableThermalPostProcess();
    else
        zoomSlider->EnableThermalPostProcess();
}

void CameraPilot::NameKeys()
{
    // Built once, at the start, so keys assigned later don't show. Controls without an assignment
    // are left out.
    std::string lines;
    for (const ControlDefinition& control : PlatformInputManager::Instance()->GetControlDefinitions())
        if (const ControlAssignment* assignment = PlatformInputManager::Instance()->GetControl(control.GetControlEnum()))
            lines += fmt::format("{}: {}\n", TextManager::Msg(control.controlName), assignment->GetDisplayNameFull());
    keys->SetText(lines);
}

#include "exhibits/cameras/CameraPilot.described.h"
