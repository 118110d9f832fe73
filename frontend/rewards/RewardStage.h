// RewardStage.h: the 3D scene of a dialog that fills the screen, shown by a camera of its own in place of the world and the menus.
#pragma once

#include "ui/shell/dialogs/DialogCameraHelper.h"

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
};
