// RewardStage.h: the 3D scene of a dialog that fills the screen, shown by a camera of its own in place of the world and the menus.
#pragma once

#include "engine/Math.h"
#include "ui/shell/dialogs/DialogCameraHelper.h"

class Camera;

class RewardStage
{
public:
    /// What it hides, but not what may come above it. For HideWorld.
    static constexpr int hiddenLayers =
        DialogCameraHelper::Only({Layers::Default, Layers::Weapon, Layers::ZubUI, Layers::ZubUI_Background, Layers::ZubUI_Overlay,
                                  Layers::ZubUI_OverlayShop, Layers::ZubUI_3D, Layers::ZubUI_Character});
    static constexpr Layers layer = Layers::ZubUI_3D;

    /// The object, all below it and the interfaces there. Else the dialog's other camera would show them, too.
    static void Add(SceneObject& object);

    /// Behind what is new turn rays, which are gaps in the back of the booth (`templates/rewards/Booth.json`). Without a colour nobody
    /// sees them.
    static void ShowRays(Camera& camera, std::optional<Color> colour);
    static constexpr Color warmRays{1, 0.647f, 0.122f, 1}; ///< behind packs and weapons
};
