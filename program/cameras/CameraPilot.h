// CameraPilot.h: lets a developer try the cameras of a level.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

/// Beside a MouseController, on what moves the player's camera: mouse and WASD fly it. A click locks the pointer, Escape frees it.
///
/// The keys 1 to 3 show the player's camera, what draws his weapon, and the camera of a mission's beginning; 4 to 6 shake the first by each
/// preset, and T shows it as heat.
class CameraPilot final : public Component
{
    REFLECTED_OBJECT(CameraPilot)

public:
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDisabled() override;

private:
    void Steer();
    static void ChooseCamera();
    static void Shake();
    void SwitchHeat();

    bool isLocked = false;
    bool showsHeat = false;
    Vector3 pointer; ///< in pixels, as far as the mouse has moved in all
};
