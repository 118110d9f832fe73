// CameraPilot.h: lets a developer try the cameras of a level, and the controls of its player.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class HUD_ZoomSlider;
class UITextBlock;

/// Beside a MouseController, on what moves the player's camera: mouse and WASD fly it. A click locks the pointer, Escape frees it. The
/// wheel zooms, until the scope shows, and T shows it all as heat.
///
/// The keys 1 to 3 show the player's camera, what draws his weapon, and the camera of a mission's beginning; 4 to 6 shake the first by each
/// preset.
class CameraPilot final : public Component
{
    REFLECTED_OBJECT(CameraPilot)

public:
    Ref<HUD_ZoomSlider> zoomSlider;
    Ref<UITextBlock> keys; ///< names those of each control

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDisabled() override;

private:
    void Steer();
    static void ChooseCamera();
    static void Shake();
    void Zoom();
    void SwitchHeat();
    void NameKeys();

    bool isLocked = false;
    Vector3 pointer; ///< in pixels, as far as the mouse has moved in all
};
